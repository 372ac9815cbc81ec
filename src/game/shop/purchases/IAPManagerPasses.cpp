// Passes that run for some days.
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/gifts/GiftBoxViewController.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelViewController.h"
#include "game/tools/gifts/RedeemCodeUploadManager.h"

namespace game {

namespace {
void ShowDungeonPlays(const PeriodPass& pass) {
    if (pass.DailyDungeonCountBonus > 0 && SpecialLevelViewController::instance)
        SpecialLevelViewController::instance->RefreshAllRemainCountText();
}

// The end date is stored apart from the save. A purchase that is delivered again, since the game was killed between the
// two, must come to the same date.
DateTime EndAfterPurchase(const PeriodPass& pass, const std::string& transaction) {
    const std::string key = pass.PassKey + "_LastPurchase";
    const Value last = Value::Parse(NewPlayerPrefs::GetString(key).value_or("{}"));
    if (last[transaction].IsWhole()) return std::max(DateTime::FromMilliseconds(last[transaction].Whole()), pass.EndDate);
    const DateTime now = FirebaseUtility::GetDateTime();
    const DateTime end = (pass.isActivated ? std::max(pass.EndDate, now) : now).Date().AddDays(pass.DayLong);
    NewPlayerPrefs::SetString(key, Value(Value::Members{{transaction, end.Milliseconds()}}).ToJson());
    return end;
}
}  // namespace

void PeriodPass::Describe(Fields& f) {
    FIELDS(PassKey, PassType, SkipAds, IsEventMPBonus, DayLong, GetGems, DailyDungeonCountBonus, GemPerDay);
}

void IAPManager::CheckPeriodPass() { Load(&FirebaseUtility::GetAllPeriodPass, &IAPManager::PassesLoaded); }

void IAPManager::PassesLoaded(const Passes& read) {
    passes = std::make_shared<Passes>(read);
    CheckPassPermission();
    if (GameManager::instance->isTimeInited) CheckPeriodPassResourcePerDay(nullptr, /*isActivating=*/false);
}

void IAPManager::CheckPassPermission() {
    const auto anyGives = [this](bool PeriodPass::*permission) {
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
    for (const auto& [key, pass] : *passes) {
        if ((only && pass != only) || !(pass->isActivated || isActivating)) continue;
        if (now >= pass->EndDate) {
            pass->isActivated = false;
            ShowDungeonPlays(*pass);
            CheckPassPermission();
        } else if (pass->GemPerDay > 0) {
            GenerateDailyResourceCode(*pass);
        }
    }
    if (!only) lastPassCalculatedDate = now.Date();  // one pass's purchase doesn't use up the other's day
    if (!TitleViewMenuManager::instance) return;
    TitleViewMenuManager::instance->UpdateGiftCount();
    if (GiftBoxViewController::instance) GiftBoxViewController::instance->Refresh();
}

// Its code names the pass and the date, so that a day has one gift however often this runs. Each start tries it until the
// server has it; after that the player may have taken it and cleared the box.
void IAPManager::GenerateDailyResourceCode(const PeriodPass& pass) {
    using Reason = RedeemCodeData::RedeemReasonType;
    constexpr int YEAR = 31'536'000;  // seconds
    const DateTime today = FirebaseUtility::GetDateTime().Date();
    const auto gift = std::make_shared<RedeemCodeData>();
    gift->Gem = pass.GemPerDay;
    gift->StartDate = today;
    gift->ExpireDate = today.AddMonths(12);
    if (pass.PassKey == "MonthlyPassA") gift->RedeemType = Reason::MonthlyPassResource;
    if (pass.PassKey == "MonthlyPassGems") gift->RedeemType = Reason::MonthlyPassGemsResource;
    gift->MsgKey = Format("{0}|{1}", pass.PassKey + "_DailyGemMsg", (pass.EndDate - today).Days() - 1);
    gift->remainSecond = YEAR;

    const std::string code = Format("Self-{0}--{1}-{2}-{3}", pass.PassKey, today.Day(), today.Month(), today.Year());
    if (std::ranges::count(Save().r_redeemedCodes, code) > 0 || Save().iap_lastPassGifts.Get(pass.PassKey) == code) return;
    const auto remember = [owner = PlayerSaveDataManager::data, key = pass.PassKey, code] {
        if (owner != PlayerSaveDataManager::data) return;
        Save().iap_lastPassGifts[key] = code;
        SaveEntryChanged(Save().iap_lastPassGifts, key);
    };
    RedeemCodeUploadManager::UploadCode(Format("RedeemCode/{0}/{1}", FirebaseLoginManager::userID, code), *gift, remember);
    const auto& gifts = PlayerSaveDataManager::instance->GiftDatas;
    if (gifts && !gifts->contains(code)) (*gifts)[code] = gift;
}

void IAPManager::PurchasePass(ProductKey key, const std::string& transaction) {
    const std::shared_ptr<PeriodPass> pass = passes->at(key);
    NewPlayerPrefs::DeleteKey(NameOf(key) + "_Reminder");
    if (pass->DayLong > 0) pass->EndDate = EndAfterPurchase(*pass, transaction);
    CheckPeriodPassResourcePerDay(pass, /*isActivating=*/true);
    pass->isActivated = true;
    FirebaseUtility::UploadPeriodPass(*pass);
    PlayerSaveDataManager::instance->UpdateGem(pass->GetGems);
    CheckPassPermission();
    ShowDungeonPlays(*pass);
}

}  // namespace game
