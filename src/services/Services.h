#pragma once

#include <memory>
#include <string>

#include "services/Accounts.h"
#include "services/Adverts.h"
#include "services/Analytics.h"
#include "services/Database.h"
#include "services/FileStore.h"
#include "services/Functions.h"
#include "services/Notifications.h"
#include "services/PurchaseStore.h"
#include "services/Sharing.h"
#include "services/SocialNetwork.h"
#include "services/WebPages.h"

namespace services {

// The services that the game uses. It reaches them here and knows no implementation.
struct Services {
    std::unique_ptr<Database> database;
    std::unique_ptr<Accounts> accounts;
    std::unique_ptr<Functions> functions;
    std::unique_ptr<FileStore> files;
    std::unique_ptr<Analytics> analytics;
    std::unique_ptr<SocialNetwork> social;
    std::unique_ptr<Notifications> notifications;
    std::unique_ptr<WebPages> web;
    std::unique_ptr<Sharing> sharing;
    std::unique_ptr<PurchaseStore> store;
    std::unique_ptr<Adverts> adverts;
};

// Those in use: the embedded ones, unless others were put in their place.
//     services::Get().database->Read("NoticeVersion", {this, [this](const Answer& answer, const Snapshot& found) { … }});
Services& Get();

// The folder where the embedded services keep what several games may share.
// To be set before the first use; without it everything lives as long as the process, so that tests leave nothing.
void SetServerFolder(std::string folder);
// Instead, what is online lies with a server program: "https://HOST:PORT/#…". To be set before the first use.
void SetServerAddress(std::string address);

// Who answers at that address isn't the server that it names, and was told nothing. Else it looks like a lost connection.
bool IsServerAnother();

// Which of the services' files, or what address of a server, can't be used, and why; empty: all can. Later it would look like a lost
// connection.
std::string FileProblem();

}  // namespace services
