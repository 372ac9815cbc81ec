// What happens when the game's clock enters a new day.
#include <unordered_set>

#include "engine/text/Numbers.h"
#include "engine/text/SteadyClock.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/progression/missions/MissionManager.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

constexpr const char* CLOCK_FORM = "yyyy-MM-dd HH:mm:ss";

// --- The timer ---

bool GameManager::IsTimeInited() const { return timedSave && timedSave == PlayerSaveDataManager::data; }

void GameManager::InitTimer() {
    timedSave = PlayerSaveDataManager::data;
    const std::int64_t last = timedSave->lastMissionUpdate;
    cachedDay = DateTime::FromMilliseconds(last).Date();
    isClockBehind = FirebaseUtility::IsClockSet() && FirebaseUtility::GetDateTime().Date() < cachedDay;
    Log::Info("InitTimer - lastMissionUpdate: " + ToText(last));
    SetUpChangeDayTimer();
}

void GameManager::SetUpChangeDayTimer() {
    if (FirebaseUtility::IsClockSet()) CheckDay(FirebaseUtility::GetDateTime());
    isTimeReInited = true;
    StopRoutine(ChangeDayCoroutine);
    ChangeDayCoroutine = StartRoutine(ChangeDayIEnumerator());
}

void GameManager::CheckDay(const DateTime& now) {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    const bool isNewDay = cachedDay.Date() != now.Date();
    if (save.isDailyMissionChecking) {
        StartRoutine(UploadDailyMissionLog());
        FirebaseUtility::UploadDailyMissionInfo(isNewDay, cachedDay.Format(CLOCK_FORM));
    }
    Log::Info(Format("SetUpChangeDayTimer - cachedDay: {0}, now: {1}", cachedDay.Format(CLOCK_FORM), now.Format(CLOCK_FORM)));
    if (isNewDay) ChangeDayUpdate();
    World::Try(object, [] {
        if (IAPManager::instance->passes) IAPManager::instance->CheckPeriodPassResourcePerDay(nullptr, /*isActivating=*/false);
        if (ShopViewController::instance) ShopViewController::instance->UpdatePeriodPassCellRemainDay();
    });
    cachedDay = now;

    const std::int64_t before = std::exchange(save.lastMissionUpdate, now.Milliseconds());
    SaveChanged(save.lastMissionUpdate);
    if (save.isDailyMissionChecking) {
        save.lastMissionUpdateRecordList.push_back(ToText(before) + " > " + ToText(save.lastMissionUpdate) + "|" + ToText(isNewDay));
        SaveChanged(save.lastMissionUpdateRecordList);
    }
}

// Until the next day, or until the device has slept with the game in front, which it doesn't always tell.
Routine GameManager::ChangeDayIEnumerator() {
    constexpr double NAP = 60;  // seconds
    const DateTime now = FirebaseUtility::GetDateTime(), tomorrow = now.Date().AddDays(1);
    bool hasSlept = false;
    while (!FirebaseUtility::IsClockSet() || (FirebaseUtility::GetDateTime() < tomorrow && !hasSlept)) {
        const DateTime before = SteadyClock::Now();
        co_await NextFrame();
        hasSlept = SteadyClock::Now() > before.AddSeconds(NAP);
    }
    ChangeDayCoroutine = {};
    if (!IsTimeInited()) co_return;
    Log::Info("ChangeDayIEnumerator - count from: " + now.Format(CLOCK_FORM));
    const auto catchUp = [this] {
        SetUpChangeDayTimer();
        if (TitleViewMenuManager::instance) RefreshTitleTimers();
    };
    FirebaseLoginManager::instance->CatchUp(catchUp, /*isServerThere=*/!hasSlept);
}

void GameManager::SetUpAfterTimeChanged(std::function<void()> cbAfter) {
    if (!IsTimeInited()) return;
    FirebaseUtility::SetDateTime([self = Ref<GameManager>(this), cbAfter = std::move(cbAfter)] {
        if (!self) return;
        Log::Info("SetUpAfterTimeChanged");
        const auto catchUp = [self] {
            self->SetUpChangeDayTimer();
            Log::Info("GameManager -- unpause game.");
            if (TitleViewMenuManager::instance) World::Try(self->object, &RefreshTitleTimers);
        };
        if (self->IsTimeInited()) FirebaseLoginManager::instance->CatchUp(catchUp);
        if (cbAfter) cbAfter();
    });
}

void GameManager::RefreshTitleTimers() {
    TitleViewMenuManager::instance->SetUpStaminaBar();
    TitleViewMenuManager::instance->ReadServerAgain();
    IAPManager::instance->SetUpLimitSale();
    if (ShopViewController::instance) ShopViewController::instance->UpdateDrawCellTimer();
    if (SpecialLevelViewController::instance) SpecialLevelViewController::instance->UpdateRemainTimer();
    if (ExpeditionViewController::instance && PlayerSaveDataManager::data->ex_tutored) ExpeditionViewController::instance->UpdateView();
}

Routine GameManager::UploadDailyMissionLog() {
    co_await Seconds(10);
    const std::string path = Format("DailyMissionChecking/{0}/{1}/Log", FirebaseLoginManager::userID, FirebaseUtility::GetDateTimeString());
    DebugLogDisplayer::instance->UpdateLog(path, /*hide=*/true, /*completePath=*/true);
}

// --- A new day ---

// Each step is guarded: one that fails keeps no other from its reset.
void GameManager::ChangeDayUpdate() {
    Log::Info("===== Change Day Update");
    ResetDailyCounters();
    World::Try(object, [] { IAPManager::instance->UpdateLoginEvent(); });
    PlayerSaveDataManager::instance->SaveData();
    World::Try(object, [] {
        if (MissionManager::instance) MissionManager::instance->CheckChangeDay();
    });
    World::Try(object, [] {
        if (MissionViewController::instance) MissionViewController::instance->RefreshAllCell();
    });
    World::Try(object, [this] { RefreshExpeditions(); });
    World::Try(object, [] {
        if (GetStaminaView::instance) GetStaminaView::instance->UpdateUI();
    });
    World::Try(object, [] {
        if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->ReadServerAgain();
    });
    World::Try(object, [] {
        if (SpecialLevelViewController::instance) SpecialLevelViewController::instance->DateChangeUpdateDailyQuest();
    });
}

void GameManager::ResetDailyCounters() {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    for (int* count : {&save.m_openChestCount, &save.m_heroLevelUpCount, &save.m_getInStageCount, &save.m_equipmentLevelUpCount,
                       &save.m_dailyQuestClearCount}) {
        *count = 0;
        SaveChanged(*count);
    }
    for (int kind : MissionManager::DAILY_MISSION_ENUM_INDEXES)
        if (static_cast<std::size_t>(kind) < save.m_redeemRecords.size()) save.m_redeemRecords[static_cast<std::size_t>(kind)] = 0;
    SaveChanged(save.m_redeemRecords);

    save.sl_todayQuestCounts.clear();
    save.sl_todayRefreshQuestCounts.clear();
    SaveChanged(save.sl_todayQuestCounts, save.sl_todayRefreshQuestCounts);

    save.s_todayGetStaminaCount = GetStaminaView::MAX_COUNT_PER_DAY;
    save.tm_todayTreasureCount = TreasureEnemy::MAX_COUNT_PER_DAY;
    save.tm_todayEventTreasureCount = TreasureEnemy::EVENT_MAX_COUNT_PER_DAY;
    SaveChanged(save.s_todayGetStaminaCount, save.tm_todayTreasureCount, save.tm_todayEventTreasureCount);
}

void GameManager::RefreshExpeditions() {
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    if (save.ex_tutored) PlayerSaveDataManager::DeleteExpiredExpeditions(/*saveData=*/true);
    if (!TitleViewMenuManager::instance) return;  // the title menu makes up for it
    CheckResourceExpire();
    const Ref<ExpeditionViewController> expeditions = ExpeditionViewController::instance;
    if (expeditions && save.ex_tutored) expeditions->Init();
}

// --- What is lent for some days ---

// An older version has stored a season's dates as they came.
std::optional<DateTime> GameManager::EndOfLoan(const std::string& day) {
    const std::optional<DateTime> end = DateTime::Parse(day, "MM-dd-yyyy");
    return end ? end : DateTime::Parse(day);
}

// A text that is no date never ends what it belongs to, and is reported once.
bool GameManager::HasLoanEnded(const std::string& day, const DateTime& now) {
    if (const std::optional<DateTime> end = EndOfLoan(day)) return *end <= now;
    static std::unordered_set<std::string> reported;
    if (reported.insert(day).second) FirebaseUtility::ErrorMessageHandle("GameManager.CheckResourceExpire: no date: " + day);
    return false;
}

static void TellOfEnd(const char* term, const std::string& name, int level = 0) {
    const std::string message = Format(Translations::Get(term), Translations::Get(name), level);
    ReferenceAssets::instance->DisplayFailureMessageNoTranslate(message, /*isSuccess=*/true);
}

void GameManager::CheckResourceExpire() {
    if (!FirebaseUtility::IsClockSet()) return;
    const DateTime today = FirebaseUtility::GetDateTime().Date();
    if (EquipmentViewController::instance) ExpireEquipment(today);
    if (PartyViewController::instance) ExpireMinions(today);
}

void GameManager::ExpireEquipment(const DateTime& today) {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    bool hasEnded = false;
    for (const auto& [id, lastDay] : OrderedMap<int, std::string>(save.eq_timeLimitEquipments)) {
        const std::shared_ptr<Equipment> item = save.eq_equipments.Get(id);
        if (!item || !HasLoanEnded(lastDay, today)) continue;
        if (!World::Try(object, [&] { EquipmentViewController::instance->RemoveEquipment(item, -1); })) continue;
        save.eq_timeLimitEquipments.erase(id);
        hasEnded = true;
        if (const auto& kind = item->DataTree()) TellOfEnd("Msg_LoanEnded", "EQ_" + kind->Name);
    }
    if (!hasEnded) return;
    SaveChanged(save.eq_timeLimitEquipments);
}

// The entry of a lent minion tells the level to return to; below 0 it was not owned before. Who has won it meanwhile keeps it: one of
// the cards becomes the minion itself.
static void ReturnMinion(PlayerSaveData& save, int id, int levelBefore) {
    const auto& row = Tables::Get<MinionDatabase>()->datas[id];
    const std::string name = row ? "C_" + row->Name : "";
    const bool isWon = levelBefore < 0 && save.p_minionCards.Get(id) > 0;
    if (levelBefore < 0 && !isWon) {
        save.p_minionLevels.erase(id);
        save.p_minionCards.erase(id);
        if (row) TellOfEnd("Msg_GuestHasLeft", name);
        return;
    }
    if (isWon) --save.p_minionCards[id];
    const int level = std::max(levelBefore, 0);
    const char* end = isWon ? "Msg_GuestJoins" : "Msg_GuestStays";
    if (std::exchange(save.p_minionLevels[id], level) != level && row) TellOfEnd(end, name, level + 1);
}

void GameManager::ExpireMinions(const DateTime& today) {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    bool hasEnded = false;
    for (const auto& [id, entry] : OrderedMap<int, std::string>(save.p_timeLimitMinions)) {
        const std::vector<std::string> parts = Split(entry, '|');
        const std::optional<int> levelBefore = ParseInt(parts.front());
        if (parts.size() < 2 || !levelBefore || !HasLoanEnded(parts[1], today)) continue;
        ReturnMinion(save, id, *levelBefore);
        save.p_timeLimitMinions.erase(id);
        hasEnded = true;
        World::Try(object, [id = id] { PartyViewController::instance->MinionCardUpdateLevel(id); });
    }
    if (!hasEnded) return;
    SaveChanged(save.p_timeLimitMinions, save.p_minionLevels, save.p_minionCards);
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    if (title && title->landmarkViewController) title->landmarkViewController->SetUpTitleViewHero();
}

}  // namespace game
