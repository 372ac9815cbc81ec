#include <limits>

#include "engine/text/SteadyClock.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/scenes/GameManager.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
constexpr double OFFLINE = std::numeric_limits<double>::lowest();

// A character that the player is not to see yet.
struct HideCharacter {
    bool isHero = false;
    int ID = 0;
    DateTime UnhideWhen;

    void Describe(Fields& f) { FIELDS(isHero, ID, UnhideWhen); }
};

void Hide(const HideCharacter& character) {
    const std::shared_ptr<PlayerSaveData> save = PlayerSaveDataManager::data;
    if (character.isHero) {
        FirebaseUtility::hideHeroes.push_back(character.ID);
        if (save && save->h_leader == character.ID) save->h_leader = 1;
        return;
    }
    FirebaseUtility::hideMinions.push_back(character.ID);
    if (!save) return;
    const auto slot = std::find(save->p_usingMinion.begin(), save->p_usingMinion.end(), character.ID);
    if (slot != save->p_usingMinion.end()) *slot = PlayerSaveData::EMPTY_MINION;
}

void ReadHidden(const Snapshot& node, const DateTime& now) {
    for (const Snapshot& child : node.Children()) {
        try {
            HideCharacter character;
            FromValue(child.Get(), character);
            if (now < character.UnhideWhen) Hide(character);
        } catch (const std::exception& error) {  // one bad record must not keep everybody out
            Log::Error(std::string("!!! loadHideCharacter - JsonConvert error: ") + error.what());
        }
    }
}

void Disconnected() {
    Log::Warning("Internet -- can't connect to internet.");
    FirebaseUtility::serverAdditionSecond = OFFLINE;
    GameManager::instance->InternetDisconnected();
}

// One synchronisation of the clock. Each step asks for the next one's answer.
struct Synchronisation {
    std::function<void()> done;
    std::function<void(float)> progress;
    std::string lastLine = "First";

    void Report(float percent) const {
        if (progress) progress(percent);
    }
    void ReportError(const Answer& answer) const {
        FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.GetDateTime Error Caught: " + answer.message + ", lastLine: " + lastLine +
                                            ", ErrorCode: " + services::NameOf(static_cast<services::Code>(answer.code)));
    }
    // A late answer begins it anew. After any other failure the player may try again.
    void Failed(const Answer& answer) const {
        if (answer.end == Answer::End::Cancelled) return;  // the game has ended
        if (answer.code == services::DEADLINE_EXCEEDED) return FirebaseUtility::SetDateTime(done);
        ReportError(answer);
        Disconnected();
    }
};
using Sync = std::shared_ptr<Synchronisation>;

void AskHidden(const Sync& sync, const DateTime& now) {
    services::Get().database->Read("HideCharacters", [sync, now](const Answer& answer, const Snapshot& node) {
        if (answer.code == services::DEADLINE_EXCEEDED) return sync->Failed(answer);
        if (!answer) sync->ReportError(answer);  // the clock is right all the same; nobody is hidden
        if (node.Exists()) sync->Report(15);
        ReadHidden(node, now);
        sync->Report(15.1f);
        if (sync->done) sync->done();
    });
}

void AskTime(const Sync& sync) {
    sync->Report(14.5f);
    sync->lastLine = "functions.GetHttpsCallable(\"GetServerTimestamp\").CallAsync()";
    services::Get().functions->Call("GetServerTimestamp", {}, [sync](const Answer& answer, const Value& milliseconds) {
        if (answer.NoConnection()) return FirebaseUtility::SetDateTime(sync->done);  // which finds out whether the server is there
        if (!answer) return sync->Failed(answer);
        sync->Report(14.8f);
        sync->lastLine = "dateTime AddMilliseconds";
        const DateTime now = DateTime::FromMilliseconds(milliseconds.Whole());
        FirebaseUtility::serverAdditionSecond = (now - SteadyClock::Now()).TotalSeconds();
        sync->Report(14.9f);
        Retries::Now();
        AskHidden(sync, now);
    });
}
}  // namespace

DateTime FirebaseUtility::GetDateTime() {
    if (IsClockSet()) return SteadyClock::Now().AddSeconds(serverAdditionSecond);
    Log::Warning("Datetime not init!");
    return serverAdditionSecond <= OFFLINE ? DateTime() : DateTime(1970, 1, 1);
}

std::string FirebaseUtility::GetDateTimeString(const DateTime& time) { return time.Format("yyyy-MM-dd HH:mm:ss"); }

void FirebaseUtility::SetDateTime(std::function<void()> done, std::function<void(float percent)> progress) {
    const auto sync = std::make_shared<Synchronisation>(Synchronisation{std::move(done), std::move(progress)});
    services::Get().functions->Call("CheckServerStatus", {}, [sync](const Answer& answer, const Value&) {
        if (answer.NoConnection()) Disconnected();
        else AskTime(sync);
    });
}

void FirebaseUtility::HasInternet(std::function<void(bool)> callback) {
    services::Get().functions->Call("CheckServerStatus", {}, [callback = std::move(callback)](const Answer& answer, const Value&) {
        if (answer.NoConnection()) Disconnected();
        if (callback) callback(static_cast<bool>(answer));
    });
}

void FirebaseUtility::CheckServerStatus(std::function<void(bool)> callback) {
    if (NewPlayerPrefs::HasKey("CheckServerStatus")) return callback(true);
    services::Get().functions->Call("CheckServerStatus", {}, [callback = std::move(callback)](const Answer& answer, const Value&) {
        NewPlayerPrefs::SetBool("CheckServerStatus", true);
        callback(static_cast<bool>(answer));
    });
}

void FirebaseUtility::CheckDataExists(const std::string& path, std::function<void(bool)> callback) {
    const auto read = [path, callback = std::move(callback)](const Answer& answer, const Snapshot& found) {
        if (answer.code == services::DEADLINE_EXCEEDED) return CheckDataExists(path, callback);
        if (!answer)
            ErrorMessageHandle("FirebaseLoginManager.CheckDataExists Error Caught: " + answer.message +
                               ", lastLine: await instance.myUserDB.Child(path).GetValueAsync()");
        callback(answer && found.Exists());
    };
    services::Get().database->Read(FirebaseLoginManager::myUserDB + "/" + path, read);
}

}  // namespace game
