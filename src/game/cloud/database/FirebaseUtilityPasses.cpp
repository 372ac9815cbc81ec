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
// Local preference: the end date of a paid pass until it is stored online.
std::string PendingKey(const std::string& pass) { return "passEnd_" + pass; }

std::int64_t Pending(const std::string& pass) { return ParseLong(NewPlayerPrefs::GetString(PendingKey(pass)).value_or("")).value_or(0); }

void SendPending(const std::string& pass) {
    const std::int64_t end = Pending(pass);
    if (end == 0 || FirebaseLoginManager::userID.empty()) return;
    services::Get().database->Write(PathOf(pass), end, [pass, end](const Answer& answer) {
        if (Pending(pass) != end) return;
        if (answer) {
            NewPlayerPrefs::DeleteKey(PendingKey(pass));
            NewPlayerPrefs::Flush();
        } else {
            FirebaseLoginManager::instance->CallLater(RETRY_AFTER, [pass] { SendPending(pass); });
        }
    });
}

// One that couldn't be stored yet counts as well.
void TakeEnd(PeriodPass& pass, const Snapshot& stored) {
    const std::int64_t end = std::max(stored.Get().IsNumber() ? stored.Get().Whole() : 0, Pending(pass.PassKey));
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
                if (!answer && Pending(key) == 0)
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
    NewPlayerPrefs::SetString(PendingKey(pass.PassKey), ToText(pass.EndDate.Milliseconds()), true);
    SendPending(pass.PassKey);
}

}  // namespace game
