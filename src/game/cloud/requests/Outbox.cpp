#include "game/cloud/requests/Outbox.h"

#include <map>
#include <set>

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

using services::Answer;

namespace {
using Entry = PlayerSaveData::Unsent;
using Name = std::pair<std::string, std::string>;  // kind and key

std::map<std::string, Outbox::Sender>& Senders() {  // filled before main
    static std::map<std::string, Outbox::Sender> senders;
    return senders;
}
std::set<Name> onTheirWay;
int failures = 0;     // one after another
int retryRound = -1;  // of Retries, in which all that wait are tried again; -1: no new try is due

const FrameHook forgetSent(Stage::Shutdown, 0, [] {
    onTheirWay.clear();
    failures = 0;
    retryRound = -1;
});

Name NameOf(const Entry& entry) { return {entry.kind, entry.key}; }

void Answered(const Entry& entry, const Answer& answer) {
    onTheirWay.erase(NameOf(entry));
    if (answer) {
        failures = 0;
        std::erase(Save().outbox, entry);  // one that has replaced it stays
        SaveCaughtUp(Save().outbox);
    } else if (std::exchange(retryRound, Retries::Round()) != Retries::Round()) {
        Retries::Later(failures++, [] {
            retryRound = -1;
            Outbox::Send();
        });
    }
}

void SendEntry(const Entry& entry) {
    const auto sender = Senders().find(entry.kind);
    if (sender == Senders().end() || !onTheirWay.insert(NameOf(entry)).second) return;
    const auto answered = [entry, owner = FirebaseLoginManager::myUserDB](const Answer& answer) {
        if (owner == FirebaseLoginManager::myUserDB) Answered(entry, answer);
        else onTheirWay.erase(NameOf(entry));  // the player has logged out or moved: it lies in the online save, and is sent again
    };
    if (!World::Try(entry.kind, [&] { sender->second(entry.key, Value::Parse(entry.what), answered); })) onTheirWay.erase(NameOf(entry));
}
}  // namespace

Outbox::Kind::Kind(std::string name, Sender sender) { Senders().emplace(std::move(name), std::move(sender)); }

void Outbox::Put(const std::string& kind, const std::string& key, const Value& what) {
    std::erase_if(Save().outbox, [&](const Entry& entry) { return entry.kind == kind && entry.key == key; });
    Save().outbox.push_back({kind, key, what.ToJson()});
    SaveChanged(Save().outbox);
}

Value Outbox::Waiting(const std::string& kind, const std::string& key) {
    for (const Entry& entry : Save().outbox)
        if (entry.kind == kind && entry.key == key) return Value::Parse(entry.what);
    return {};
}

void Outbox::Send() {
    if (!FirebaseLoginManager::instance->IsSaveOnline()) return;  // its price could still be lost; the next batch comes here again
    for (const Entry& entry : std::vector(Save().outbox)) SendEntry(entry);
}

}  // namespace game
