// Passes that run for some days.
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/progression/gifts/GiftBoxViewController.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelViewController.h"
#include "game/tools/gifts/RedeemCodeUploadManager.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

namespace {
void ShowDungeonPlays(const PeriodPass& pass) {
    if (pass.DailyDungeonCountBonus > 0 && SpecialLevelViewController::instance)
        SpecialLevelViewController::instance->RefreshAllRemainCountText();
}

void KeepEnd(const PeriodPass& pass) {
    const std::int64_t end = pass.isActivated ? pass.EndDate.Milliseconds() : 0;
    if (Save().iap_passEnds.Get(pass.PassKey) == end) return;
    Save().iap_passEnds[pass.PassKey] = end;
    SaveEntryChanged(Save().iap_passEnds, pass.PassKey);
}

// The gift's code names the pass and the date, so that a day has one however often this runs.
std::string GiftCode(const std::string& pass, const DateTime& day) {
    return Format("Self-{0}--{1}-{2}-{3}", pass, day.Day(), day.Month(), day.Year());
}
constexpr std::int64_t MS_PER_DAY = 86'400'000;

int DayOf(const DateTime& time) { return static_cast<int>(time.Milliseconds() / MS_PER_DAY); }
}  // namespace

int PeriodPass::EndOf(int first, const std::vector<int>& others, int today) const {
    int start = std::max(first, today), left = DayLong;
    for (const int other : others) start = std::max(start, other + DayLong);
    for (int day = first; day < std::min(first + DayLong, today); ++day)
        if (std::ranges::none_of(others, [&](int other) { return other <= day && day < other + DayLong; })) --left;
    return start + left;
}

void PeriodPass::DayGiven(const std::string& gift) {
    for (auto& [pass, owed] : Save().iap_passDaysOwed) {
        const auto isOfGift = [&](int day) { return GiftCode(pass, DateTime::FromMilliseconds(day * MS_PER_DAY)) == gift; };
        if (std::erase_if(owed, isOfGift) == 0) continue;
        if (gift == GiftCode(pass, FirebaseUtility::GetDateTime())) Save().iap_lastPassGifts[pass] = gift;  // not a day that was made up
        SaveEntryChanged(Save().iap_lastPassGifts, pass);
        SaveEntryChanged(Save().iap_passDaysOwed, pass);
    }
}

void PeriodPass::Describe(Fields& f) {
    FIELDS(PassKey, PassType, SkipAds, IsEventMPBonus, DayLong, GetGems, DailyDungeonCountBonus, GemPerDay);
}

void IAPManager::CheckPeriodPass() {
    const auto answered = [this](const services::Answer& answer, const Passes& read) {
        const auto take = [&] { answer ? PassesLoaded(read) : PassesUnread(); };
        FirebaseLoginManager::instance->CatchUp(take);
    };
    UntilKnown<Passes>(&FirebaseUtility::GetAllPeriodPass, {this, answered});
}

// What those that aren't read give today is due all the same.
void IAPManager::PassesUnread() {
    if (!FirebaseUtility::IsClockSet()) return;
    const std::int64_t now = FirebaseUtility::GetDateTime().Milliseconds();
    const auto isRead = [read = instance->passes](const std::string& key) {
        return read && std::ranges::any_of(*read, [&](const auto& entry) { return entry.second->PassKey == key; });
    };
    for (const auto& [pass, end] : Save().iap_passEnds)
        if (now < end && !isRead(pass)) OweToday(pass);
}

void IAPManager::PassesLoaded(const Passes& read) {
    passes = std::make_shared<Passes>(read);
    for (const auto& [key, pass] : read) KeepEnd(*pass);
    CheckPassPermission();
    if (GameManager::instance->IsTimeInited()) CheckPeriodPassResourcePerDay(nullptr, /*isActivating=*/false);
    SetUpLimitSale();  // tokens may wait for the pass's bonus
    if (ExpeditionViewController::instance) ExpeditionViewController::instance->RefreshRemainingTeams();
}

void IAPManager::CheckPassPermission() {
    const auto anyGives = [this](bool PeriodPass::* permission) {
        return passes &&
               std::ranges::any_of(*passes, [&](const auto& entry) { return entry.second->isActivated && (*entry.second).*permission; });
    };
    PlayerSaveDataManager& save = *PlayerSaveDataManager::instance;
    const bool skipped = std::exchange(save.isSkipAds, anyGives(&PeriodPass::SkipAds));
    save.isEventMPBonus = anyGives(&PeriodPass::IsEventMPBonus);
    if (skipped != save.isSkipAds && TitleViewMenuManager::instance) TitleViewMenuManager::instance->UpdateSkipAdText();
}

void IAPManager::CheckPeriodPassResourcePerDay(const std::shared_ptr<PeriodPass>& only, bool isActivating) {
    if (!FirebaseUtility::IsClockSet()) return;  // synchronising it calls again
    const DateTime now = FirebaseUtility::GetDateTime();
    if ((!only || only->isActivated) && lastPassCalculatedDate.Date() == now.Date()) return;
    PassesUnread();  // an operator's record of one may be misspelt
    for (const auto& [key, pass] : *passes) {
        if (only && pass != only) continue;
        const bool runs = (pass->isActivated || isActivating) && now < pass->EndDate;
        if (runs && pass->GemPerDay > 0) OweToday(pass->PassKey);
        GenerateDailyResourceCode(*pass);
        if (runs || !pass->isActivated) continue;
        pass->isActivated = false;
        ShowDungeonPlays(*pass);
        CheckPassPermission();
    }
    if (!only) lastPassCalculatedDate = now.Date();  // one pass's purchase doesn't use up the other's day
    if (!TitleViewMenuManager::instance) return;
    TitleViewMenuManager::instance->UpdateGiftCount();
    if (GiftBoxViewController::instance) GiftBoxViewController::instance->Refresh();
}

// Until the server has the gift; after that the player may have taken it and cleared the box.
void IAPManager::OweToday(const std::string& pass) {
    const DateTime today = FirebaseUtility::GetDateTime().Date();
    const std::string code = GiftCode(pass, today);
    if (std::ranges::count(Save().r_redeemedCodes, code) > 0 || Save().iap_lastPassGifts.Get(pass) == code) return;
    std::vector<int>& owed = Save().iap_passDaysOwed[pass];
    const int day = DayOf(today);
    if (std::ranges::count(owed, day) > 0) return;
    owed.push_back(day);
    SaveEntryChanged(Save().iap_passDaysOwed, pass);
}

void IAPManager::GenerateDailyResourceCode(const PeriodPass& pass) {
    for (const int day : Save().iap_passDaysOwed.Get(pass.PassKey)) GiveDay(pass, DateTime::FromMilliseconds(day * MS_PER_DAY));
}

void IAPManager::GiveDay(const PeriodPass& pass, const DateTime& day) {
    using Reason = RedeemCodeData::RedeemReasonType;
    constexpr int YEAR = 31'536'000;  // seconds
    const auto gift = std::make_shared<RedeemCodeData>();
    gift->Gem = pass.GemPerDay;
    gift->StartDate = day;
    gift->ExpireDate = day.AddMonths(12);
    if (pass.PassKey == "MonthlyPassA") gift->RedeemType = Reason::MonthlyPassResource;
    if (pass.PassKey == "MonthlyPassGems") gift->RedeemType = Reason::MonthlyPassGemsResource;
    gift->MsgKey = Format("{0}|{1}", pass.PassKey + "_DailyGemMsg", (pass.EndDate - day).Days() - 1);
    gift->remainSecond = YEAR;

    const std::string code = GiftCode(pass.PassKey, day);
    const auto stored = [owner = PlayerSaveDataManager::data, code] {
        const auto note = [&code] { PeriodPass::DayGiven(code); };
        if (owner == PlayerSaveDataManager::data) FirebaseLoginManager::instance->CatchUp(note);
    };
    // A device that slept while another one went on would give what was taken there, and cleared, again. Here, too, the player may have
    // done so before the answer.
    const auto give = [user = FirebaseLoginManager::userID, key = pass.PassKey, day, code, gift, stored](const services::Answer& answer,
                                                                                                         const services::Snapshot& device) {
        const bool isOwed = std::ranges::count(Save().iap_passDaysOwed.Get(key), day.Milliseconds() / MS_PER_DAY) > 0;
        if (answer && isOwed && device.Text() == services::Device::Id())
            RedeemCodeUploadManager::UploadCode(Format("RedeemCode/{0}/{1}", user, code), *gift, stored);
    };
    services::Get().database->Read("DeviceID/" + FirebaseLoginManager::userID, give);
    const auto& gifts = PlayerSaveDataManager::instance->GiftDatas;
    if (gifts && !gifts->contains(code)) (*gifts)[code] = gift;
}

void IAPManager::PurchasePass(ProductKey key, const std::string& transaction) {
    const std::shared_ptr<PeriodPass> pass = passes->at(key);
    const DateTime now = FirebaseUtility::GetDateTime();
    NewPlayerPrefs::DeleteKey(NameOf(key) + "_Reminder");
    std::vector<PlayerSaveData::Paid>& purchases = Save().iap_purchases;
    PlayerSaveData::Paid& paid = *std::ranges::find(purchases, transaction, &PlayerSaveData::Paid::transaction);
    std::vector<int> others;
    for (const PlayerSaveData::Paid& other : purchases)
        if (&other != &paid && !other.isOwed && other.product == paid.product) others.push_back(other.firstDay);
    if (paid.firstDay == 0) paid.firstDay = DayOf(std::max(pass->EndDate, now));
    const int end = pass->EndOf(paid.firstDay, others, DayOf(now));
    paid.firstDay = end - pass->DayLong;
    pass->EndDate = std::max(pass->EndDate, DateTime::FromMilliseconds(end * MS_PER_DAY));
    CheckPeriodPassResourcePerDay(pass, /*isActivating=*/true);
    pass->isActivated = now < pass->EndDate;
    KeepEnd(*pass);
    FirebaseUtility::UploadPeriodPass(*pass);
    PlayerSaveDataManager::instance->UpdateGem(pass->GetGems);
    CheckPassPermission();
    ShowDungeonPlays(*pass);
}

}  // namespace game
