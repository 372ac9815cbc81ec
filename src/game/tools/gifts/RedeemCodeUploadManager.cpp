#include "game/tools/gifts/RedeemCodeUploadManager.h"

#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/tools/gifts/RankingRewardSceneManager.h"
#include "game/tools/gifts/RedeemUploadManager.h"
#include "game/tools/operator/Form.h"
#include "game/tools/operator/OperatorSettings.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

REGISTER(RedeemCodeUploadManager);

namespace {
void ReportFailure(const std::string& reason) {
    if (RedeemUploadManager::instance && !reason.empty()) RedeemUploadManager::instance->ShowFailure(reason);
}

// Tenths of a microsecond since 1601.
std::int64_t FileTime(const DateTime& time) { return (time - DateTime(1601, 1, 1)).milliseconds * 10'000; }

std::string OwnGiftPath(const std::string& userID, const std::string& giftID) {
    return Format("RedeemCode/{0}/{1}", userID, "Self-" + giftID);
}
}  // namespace

void RedeemCodeUploadManager::OnCreate() {
    instance = this;
    if (!OperatorSettings::current.gift.IsNull()) FromValue(OperatorSettings::current.gift, form);
    ExpireInput->text = ToText(form.itemExpireDayFromStart);
    Redraw();
}

// --- Sending ---

void RedeemCodeUploadManager::UploadCode(const std::string& targetPath, const RedeemCodeData& data, std::function<void()> stored,
                                         std::function<void(const std::string& reason)> failed) {
    const auto answered = [stored = std::move(stored), failed = std::move(failed)](const Answer& answer) {
        if (answer && stored) stored();
        if (!answer && failed) failed(Form::Reason(answer));
    };
    services::Get().database->Write(targetPath, ToValue(data), answered);
}

std::shared_ptr<const RedeemCodeUploadManager::Parcel> RedeemCodeUploadManager::SetUpRedeemCodeContent(const GiftTarget& target) {
    constexpr int TESTERS_DAYS = 7;
    const DateTime now = DateTime::UtcNow(), anyDay(2000, 1, 1);
    form.mail = MsgInput->text;
    form.RedeemCodeCoin = CoinInput->text.empty() ? 0 : Form::Whole(CoinInput->text, "Coins", 0);
    form.itemExpireDayFromStart = ExpireInput->text.empty() ? 0 : Form::Whole(ExpireInput->text, "Lent for days");
    const auto compose = [&](const DateTime& day) {
        RedeemCodeData gift = form.Compose(day);
        if (target.kind == GiftTarget::Kind::ToAllTester && gift.ItemExpiryDate.empty()) {
            ExpireInput->text = ToText(TESTERS_DAYS);
            gift.ItemExpiryDate = gift.StartDate.AddDays(TESTERS_DAYS).Format(GiftForm::ITEM_DATE_FORM);
        }
        return gift;
    };
    RedeemCodeData gift = compose(now);
    if (GiftForm::Contents(gift).empty() && gift.MsgMail.empty()) throw Form::Mistake("The gift is empty");
    std::vector<std::string> receivers = ListOf(target);
    if (receivers.empty()) throw Form::Mistake("There is nobody on that list");
    for (const std::string& id : receivers) Form::Key(id, "An id of the list");

    // A try again writes to the same nodes, in case that only an answer was lost, also when midnight lies between.
    const std::string ranking = target.kind == GiftTarget::Kind::ToRankPlayers ? RankingEventManager::cachedListPath : "";
    const std::string content = target.playerID + ranking + ToJson(compose(anyDay));
    if (const auto begun = unsent.find(content); begun != unsent.end()) {
        parcel = begun->second;
    } else {
        const std::string id = Form::Key(form.RedeemCodeID + target.playerID + ToText(FileTime(now)), "RedeemCodeID");
        parcel = std::make_shared<Parcel>(Parcel{.content = content, .id = id, .gift = std::move(gift), .kind = target.kind});
    }
    parcel->receivers = std::move(receivers);
    return parcel;
}

std::vector<std::string> RedeemCodeUploadManager::ListOf(const GiftTarget& target) const {
    switch (target.kind) {
        case GiftTarget::Kind::ToAllTester: return form.TESTER_IDS;
        case GiftTarget::Kind::ToAllTesterAccounts: return form.TESTING_ACCOUNTS;
        case GiftTarget::Kind::ToAllTesterRewardAccounts: return form.TESTER_REWARD_IDS;
        case GiftTarget::Kind::ToSomePlayers: return toPlayers;
        case GiftTarget::Kind::ToRankPlayers: return RankingRewardSceneManager::instance->UsersRanked(target);
        default: return {target.playerID};
    }
}

// One press on "Send". It ends when the last write is answered.
struct RedeemCodeUploadManager::Sending {
    std::shared_ptr<Parcel> parcel;
    int left = 0;
    std::string reason, missing;  // of those who didn't get it
};

void RedeemCodeUploadManager::Upload() {
    std::vector<std::string> ids = parcel->receivers;
    std::erase_if(ids, [this](const std::string& id) { return parcel->reached.contains(id); });
    unsent[parcel->content] = parcel;
    const auto sending = std::make_shared<Sending>(Sending{.parcel = parcel, .left = static_cast<int>(ids.size())});
    if (ids.empty()) return Finish(*sending);  // the list has lost those who lacked it
    for (const std::string& id : ids) {
        if (parcel->kind == GiftTarget::Kind::All) UploadTo("RedeemCode/Public/" + parcel->id, id, sending);
        else if (parcel->kind == GiftTarget::Kind::ToRankPlayers) UploadTo(OwnGiftPath(id, parcel->id), id, sending);
        else UploadCodeToUser(id, sending);
    }
}

void RedeemCodeUploadManager::UploadTo(const std::string& path, const std::string& id, const std::shared_ptr<Sending>& sending) {
    const auto answered = [self = Ref(this), id, sending](const std::string& reason) {
        if (self) self->Answered(id, reason, *sending);
    };
    UploadCode(path, sending->parcel->gift, [answered] { answered(""); }, answered);
}

void RedeemCodeUploadManager::UploadCodeToUser(const std::string& id, const std::shared_ptr<Sending>& sending) {
    const auto found = [=, this](const Answer& answer, const Snapshot& user) {
        if (!answer) return Answered(id, Form::Reason(answer), *sending);
        if (!Form::IsKey(user.Text()) || !user.Exists()) {
            Log::Error("PlayerID not found: " + id);
            return Answered(id, "ID not found", *sending);
        }
        const std::string path = OwnGiftPath(user.Text(), sending->parcel->id);
        Log::Info("Redeem Code upload: " + path);
        UploadTo(path, id, sending);
    };
    services::Get().database->Read("UserID/" + id, {this, found});
}

void RedeemCodeUploadManager::Answered(const std::string& id, const std::string& reason, Sending& sending) {
    if (reason.empty()) {
        sending.parcel->reached.insert(id);
    } else {
        sending.reason = reason;
        sending.missing += (sending.missing.empty() ? ": " : ", ") + id;
    }
    if (--sending.left == 0) Finish(sending);
}

void RedeemCodeUploadManager::Finish(const Sending& sending) {
    const bool isToMany = sending.parcel->receivers.size() > 1;
    if (!sending.reason.empty()) return RedeemUploadManager::instance->FailToUpload(sending.reason + (isToMany ? sending.missing : ""));
    unsent.erase(sending.parcel->content);  // the same once more is another gift
    RedeemUploadManager::instance->UploadFinishCallback();
}

// --- The player file ---

void RedeemCodeUploadManager::LoadPlayersFromJson() {
    constexpr double EXPIRED_UNTIL = 1655596799999;  // ms since 1970
    if (!Files::Exists(form.playersJsonPath)) {
        Log::Info("nothing found in 'playersJsonPath' (" + form.playersJsonPath + "). stopped function.");
        return ReportFailure("There is no file at playersJsonPath");
    }
    OrderedMap<std::string, double> passEnds;
    try {
        FromJson(Files::Read(form.playersJsonPath), passEnds);
    } catch (const std::runtime_error& error) {
        return ReportFailure(std::string("The player file can't be read: ") + error.what());
    }
    toPlayers.clear();
    for (const auto& [userID, end] : passEnds) {
        if (end > EXPIRED_UNTIL) AddPlayerOf(userID);
        else Log::Warning("Player's (" + userID + ") monthly pass is expired.");
    }
}

void RedeemCodeUploadManager::AddPlayerOf(const std::string& userID) {
    const auto add = [this, userID](const Answer& answer, const Snapshot& id) {
        if (!answer) return ReportFailure(Form::Reason(answer));
        if (!id.Exists()) return Log::Error("PlayerID not found: " + userID);
        if (std::ranges::count(toPlayers, id.Text()) == 0) toPlayers.push_back(id.Text());
    };
    if (Form::IsKey(userID)) services::Get().database->Read("User/" + userID + "/readable_id", {this, add});
    else add({}, {});
}

// --- Editing ---

void RedeemCodeUploadManager::ExpiryChanged(std::string text) {
    constexpr int MOST_DAYS = 998;
    const std::optional<int> days = text.empty() ? 0 : ParseInt(text);
    if (!days) return;  // sending names the mistake
    if (*days < 0 || *days > MOST_DAYS) ExpireInput->text = "0";
}

void RedeemCodeUploadManager::AddMinion() {
    ReportFailure(Form::MistakeOf([&] {
        const int id = Form::Whole(MinionIdInput->text, "The minion's id");
        form.AddMinion(id, Form::Whole(MinionAmountInput->text, "The number of cards"));
        MinionAmountInput->text = "--";
        Redraw();
    }));
}

void RedeemCodeUploadManager::AddEquipment() {
    ReportFailure(Form::MistakeOf([&] {
        const int id = Form::Whole(EquipIdInput->text, "The item's id");
        form.AddEquipment(id, Form::Whole(EquipRarityInput->text, "The rarity"));
        EquipRarityInput->text = "--";
        Redraw();
    }));
}

void RedeemCodeUploadManager::ClearMinions() {
    form.RedeemMinionIDs = form.RedeemMinionCardAmounts = {};
    Redraw();
}

void RedeemCodeUploadManager::ClearEquipment() {
    form.RedeemEquipmentDataTreeIDs = form.RedeemEquipmentRarityInts = {};
    Redraw();
}

void RedeemCodeUploadManager::Redraw() {
    const auto list = [](Dropdown& drop, auto nameOf, const std::vector<int>& ids, const std::vector<int>& values, const char* line) {
        drop.options.clear();
        for (std::size_t i = 0; i < std::min(ids.size(), values.size()); ++i)
            drop.options.push_back(Format(line, nameOf(ids[i]), values[i]));
        drop.SetText("none");
        drop.SelectQuietly(static_cast<int>(drop.options.size()) - 1);
    };
    list(*MinionDrop, &Form::MinionName, form.RedeemMinionIDs, form.RedeemMinionCardAmounts, "{0}: {1}");
    list(*EquipDrop, &Form::EquipmentName, form.RedeemEquipmentDataTreeIDs, form.RedeemEquipmentRarityInts, "{0}: {1}*");
}

void RedeemCodeUploadManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(MinionDrop, MinionIdInput, MinionAmountInput, EquipDrop, EquipIdInput, EquipRarityInput, MsgInput, CoinInput, ExpireInput, form);
    CALLS(ExpiryChanged, AddMinion, AddEquipment, ClearMinions, ClearEquipment, LoadPlayersFromJson);
}

}  // namespace game
