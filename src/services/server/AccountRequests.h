#pragma once

#include <string>

namespace services {

class Server;
struct Asker;

// The account whose logins the asker may change. A stranger with a copy of somebody's data folder has his session, and may not.
std::string WhoseLogin(Server& server, const Asker& asker);

// Within a transaction; answers its id. Throws Refused.
std::string NewEmailAccount(Server& server, const Asker& asker, const std::string& email, const std::string& password);

// Gives the account with that address and password the right to write anywhere; it is made if there is none. Throws when it can't.
void MakeOperator(Server& server, const std::string& email, const std::string& password, const std::string& device);

}  // namespace services
