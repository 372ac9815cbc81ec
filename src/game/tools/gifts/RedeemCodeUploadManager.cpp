#include "game/tools/gifts/RedeemCodeUploadManager.h"

#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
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
    if (RedeemUploadManager::instance && !reason.empty()) RedeemUploadManager::instance->FailToUpload(reason);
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

void RedeemCodeUploadManager::UploadCode(const std::string& targetPath, const RedeemCodeData& data, std::function<void()> stored) {
    services::Get().database->Write(targetPath, ToValue(data), [stored = std::move(stored)](const Answer& answer) {
        if (answer && stored) stored();
        if (!RedeemUploadManager::instance) return;
        if (!answer) ReportFailure(Form::Reason(answer));
        else if (--uploadTargetCount == 0) RedeemUploadManager::instance->UploadFinishCallback();
    });
}

RedeemCodeData RedeemCodeUploadManager::SetUpRedeemCodeContent(const GiftTarget& target) {
    constexpr int TESTERS_DAYS = 7;
    const DateTime now = DateTime::UtcNow();
    giftID = Form::Key(form.RedeemCodeID + target.playerID + ToText(FileTime(now)), "RedeemCodeID");
    form.mail = MsgInput->text;
    form.RedeemCodeCoin = CoinInput->text.empty() ? 0 : Form::Whole(CoinInput->text, "Coins", 0);
    RedeemCodeData gift = form.Compose(now);
    if (target.kind == GiftTarget::Kind::ToAllTester && gift.ItemExpiryDate.empty()) {
        ExpiryChanged(ExpireInput->text = ToText(TESTERS_DAYS));
        gift.ItemExpiryDate = gift.StartDate.AddDays(TESTERS_DAYS).Format(GiftForm::ITEM_DATE_FORM);
    }
    return gift;
}

std::vector<std::string> RedeemCodeUploadManager::ListOf(const GiftTarget& target) const {
    switch (target.kind) {
        case GiftTarget::Kind::ToAllTester: return form.TESTER_IDS;
        case GiftTarget::Kind::ToAllTesterAccounts: return form.TESTING_ACCOUNTS;
        case GiftTarget::Kind::ToAllTesterRewardAccounts: return form.TESTER_REWARD_IDS;
        case GiftTarget::Kind::ToSomePlayers: return toPlayers;
        default: return {target.playerID};
    }
}

void RedeemCodeUploadManager::Upload(const GiftTarget& target) {
    const RedeemCodeData gift = SetUpRedeemCodeContent(target);
    if (target.kind == GiftTarget::Kind::All) {
        uploadTargetCount = 1;
        return UploadCode("RedeemCode/Public/" + giftID, gift);
    }
    const bool isByRank = target.kind == GiftTarget::Kind::ToRankPlayers;
    const std::vector<std::string> ids = isByRank ? RankingRewardSceneManager::instance->UsersRanked(target) : ListOf(target);
    if (ids.empty()) throw Form::Mistake("There is nobody on that list");
    for (const std::string& id : ids) Form::Key(id, "An id of the list");
    uploadTargetCount = static_cast<int>(ids.size());
    for (const std::string& id : ids) {
        if (isByRank) UploadCode(OwnGiftPath(id, giftID), gift);
        else UploadCodeToUser(id, gift);
    }
}

void RedeemCodeUploadManager::UploadCodeToUser(const std::string& id, const RedeemCodeData& data) {
    services::Get().database->Read("UserID/" + id, [id, data, giftID = giftID](const Answer& answer, const Snapshot& user) {
        if (!answer) return ReportFailure(Form::Reason(answer));
        if (!Form::IsKey(user.Text()) || !user.Exists()) {
            Log::Error("PlayerID not found: " + id);
            return ReportFailure("ID not found");
        }
        Log::Info("Redeem Code upload: " + OwnGiftPath(user.Text(), giftID));
        UploadCode(OwnGiftPath(user.Text(), giftID), data);
    });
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
    const std::optional<int> days = ParseInt(text);
    if (!days) return;
    const bool fits = *days >= 0 && *days <= MOST_DAYS;
    form.itemExpireDayFromStart = fits ? *days : 0;
    if (!fits) ExpireInput->text = "0";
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
