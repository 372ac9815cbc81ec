// Passes that run for some days, on every device of the account.
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/Outbox.h"
#include "game/shop/purchases/PeriodPass.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
constexpr const char* KIND = "PassEnd";  // of the outbox: its key is the pass

std::string PathOf(const std::string& pass) { return "PeriodPass/" + pass + "/Users/" + FirebaseLoginManager::userID; }

std::int64_t EndIn(const Value& stored) { return stored.IsWhole() ? stored.Whole() : 0; }

// Another device may have bought more days meanwhile.
void SendEnd(const std::string& pass, const Value& end, services::Reply<> reply) {
    auto later = [end = EndIn(end)](const Value& stored) { return std::optional<Value>(std::max(end, EndIn(stored))); };
    services::Get().database->Transact(PathOf(pass), later, [reply](const Answer& answer, const Snapshot&) { reply(answer); });
}
const Outbox::Kind passEnds(KIND, &SendEnd);

// The record's own key may be misspelt, and then the end that is paid for would be stored elsewhere.
void ReadPass(const std::string& key, const Value& written, PeriodPass& pass) {
    FromValue(written, pass);
    pass.PassKey = key;
    if (pass.DayLong < 1 || pass.GetGems < 0) throw std::runtime_error("nobody would pay for it");
}

// One that couldn't be stored yet counts as well.
void TakeEnd(PeriodPass& pass, const Snapshot& stored) {
    const std::int64_t end = std::max(EndIn(stored.Get()), EndIn(Outbox::Waiting(KIND, pass.PassKey)));
    pass.isActivated = false;
    if (end == 0) return;
    pass.EndDate = DateTime::FromMilliseconds(end);
    pass.isActivated = FirebaseUtility::GetDateTime() < pass.EndDate;
}
}  // namespace

void FirebaseUtility::GetPeriodPass(const std::string& key, services::Reply<std::shared_ptr<PeriodPass>> reply) {
    auto read = [key, reply](const Answer& answer, const Snapshot& node) {
        auto pass = std::make_shared<PeriodPass>();
        if (!answer) ErrorMessageHandle("FirebaseLoginManager.GetPeriodPass Error Caught: " + answer.message);
        if (!node.Exists() || !World::Try("the pass " + key, [&] { ReadPass(key, node.Get(), *pass); })) return reply(answer, nullptr);
        if (FirebaseLoginManager::userID.empty()) return reply(answer, pass);
        services::Get().database->Read(PathOf(key), [pass, reply](const Answer& answer, const Snapshot& end) {
            // Without its end a purchase would count from today, and cost the days that are left.
            if (!answer && Outbox::Waiting(KIND, pass->PassKey).IsNull()) return reply(answer, nullptr);
            TakeEnd(*pass, end);
            reply({}, pass);
        });
    };
    services::Get().database->Read("PeriodPass/" + key + "/Data", read);
}

void FirebaseUtility::GetAllPeriodPass(services::Reply<IAPManager::Passes> reply) {
    struct Gathering {
        IAPManager::Passes passes;
        Answer answer;  // of the last one that failed
        std::size_t open = IAPManager::PeriodPassKey.size();
    };
    const auto gathering = std::make_shared<Gathering>();
    for (const IAPManager::ProductKey key : IAPManager::PeriodPassKey) {
        GetPeriodPass(IAPManager::NameOf(key), [key, gathering, reply](const Answer& answer, const std::shared_ptr<PeriodPass>& pass) {
            if (!answer) gathering->answer = answer;
            if (pass) gathering->passes[key] = pass;
            if (--gathering->open == 0) reply(gathering->answer, gathering->passes);
        });
    }
}

void FirebaseUtility::UploadPeriodPass(const PeriodPass& pass) { Outbox::Put(KIND, pass.PassKey, pass.EndDate.Milliseconds()); }

}  // namespace game
