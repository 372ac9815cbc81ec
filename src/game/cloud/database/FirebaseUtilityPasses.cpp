// Passes that run for some days, on every device of the account.
#include "engine/text/Numbers.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/shop/purchases/PeriodPass.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
constexpr float RETRY_AFTER = 10;  // seconds

std::string PathOf(const std::string& pass) { return "PeriodPass/" + pass + "/Users/" + FirebaseLoginManager::userID; }

std::int64_t EndIn(const Value& stored) { return stored.IsWhole() ? stored.Whole() : 0; }

// End dates in ms since 1970, by "account/pass".
Value WaitingPasses() { return Value::Parse(NewPlayerPrefs::GetString(FirebaseUtility::WAITING_PASSES_KEY).value_or("{}")); }

std::int64_t Pending(const std::string& user, const std::string& pass) { return EndIn(WaitingPasses()[user + "/" + pass]); }

// 0: nothing waits.
void SetPending(const std::string& user, const std::string& pass, std::int64_t end) {
    Value all = WaitingPasses();
    if (end == 0) all.Remove(user + "/" + pass);
    else all.Set(user + "/" + pass, end);
    NewPlayerPrefs::SetString(FirebaseUtility::WAITING_PASSES_KEY, all.ToJson(), /*forceUpdate=*/true);
}

void SendPending(const std::string& pass) {
    const std::string user = FirebaseLoginManager::userID;
    const std::int64_t end = Pending(user, pass);
    if (end == 0) return;
    // Another device may have bought more days meanwhile.
    auto later = [end](const Value& stored) { return std::optional<Value>(std::max(end, EndIn(stored))); };
    services::Get().database->Transact(PathOf(pass), later, [user, pass, end](const Answer& answer, const Snapshot&) {
        if (Pending(user, pass) != end) return;
        if (answer) SetPending(user, pass, 0);
        else FirebaseLoginManager::instance->CallLater(RETRY_AFTER, [pass] { SendPending(pass); });
    });
}

// One that couldn't be stored yet counts as well.
void TakeEnd(PeriodPass& pass, const Snapshot& stored) {
    const std::int64_t end = std::max(EndIn(stored.Get()), Pending(FirebaseLoginManager::userID, pass.PassKey));
    pass.isActivated = false;
    if (end == 0) return;
    pass.EndDate = DateTime::FromMilliseconds(end);
    pass.isActivated = FirebaseUtility::GetDateTime() < pass.EndDate;
}
}  // namespace

void FirebaseUtility::GetPeriodPass(const std::string& key, std::function<void(std::shared_ptr<PeriodPass>)> callback) {
    services::Get().database->Read(
        "PeriodPass/" + key + "/Data", [key, callback = std::move(callback)](const Answer& answer, const Snapshot& node) {
            auto pass = std::make_shared<PeriodPass>();
            if (!answer) ErrorMessageHandle("FirebaseLoginManager.GetPeriodPass Error Caught: " + answer.message);
            if (!node.Exists() || !World::Try("the pass " + key, [&] { FromValue(node.Get(), *pass); })) return callback(nullptr);
            if (FirebaseLoginManager::userID.empty()) return callback(pass);
            services::Get().database->Read(PathOf(key), [key, pass, callback](const Answer& answer, const Snapshot& end) {
                if (!answer && Pending(FirebaseLoginManager::userID, key) == 0)
                    return callback(nullptr);  // a purchase would count from today and cost the days that are left
                TakeEnd(*pass, end);
                SendPending(key);
                callback(pass);
            });
        });
}

void FirebaseUtility::GetAllPeriodPass(std::function<void(IAPManager::Passes)> callback) {
    struct Gathering {
        IAPManager::Passes passes;
        std::size_t open = IAPManager::PeriodPassKey.size();
    };
    const auto gathering = std::make_shared<Gathering>();
    for (const IAPManager::ProductKey key : IAPManager::PeriodPassKey) {
        GetPeriodPass(IAPManager::NameOf(key), [key, gathering, callback](std::shared_ptr<PeriodPass> pass) {
            if (pass) gathering->passes[key] = std::move(pass);
            if (--gathering->open == 0) callback(gathering->passes);
        });
    }
}

void FirebaseUtility::UploadPeriodPass(const PeriodPass& pass) {
    SetPending(FirebaseLoginManager::userID, pass.PassKey, pass.EndDate.Milliseconds());
    SendPending(pass.PassKey);
}

void FirebaseUtility::MoveWaitingPasses(const std::string& fromUser, const std::string& toUser) {
    for (const ProductKey key : IAPManager::PeriodPassKey) {
        const std::string& pass = IAPManager::NameOf(key);
        SetPending(toUser, pass, Pending(fromUser, pass));
        SetPending(fromUser, pass, 0);
    }
}

}  // namespace game
