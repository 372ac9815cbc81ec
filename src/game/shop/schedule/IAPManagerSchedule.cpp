// Reads the season's events and turns each into its effects, for as long as it runs.
#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/events/records/RankingEvent.h"
#include "game/progression/login/LoginEvent.h"
#include "game/progression/missions/MissionManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/EventMPStoreView.h"
#include "game/title/map/TitleViewLevelProgressBar.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

namespace {
using EventRef = std::shared_ptr<LimitEventBase>;

// An event's display mode.
constexpr int RUNNING = 0, ONLY_REDEEMING = 1;

bool IsLoginEvent(const EventRef& event) { return std::dynamic_pointer_cast<LoginEvent>(event) != nullptr; }

// An event whose key is taken stays out.
template <class T> void AddFurther(const std::vector<std::shared_ptr<T>>& events, std::vector<EventRef>& to) {
    for (const std::shared_ptr<T>& event : events)
        if (!std::ranges::count(to, event->EventKey, &LimitEventBase::EventKey)) to.push_back(event);
}

// Answers whether the list has changed.
template <class T> bool SetListed(std::vector<T>& list, const T& entry, bool isListed) {
    if (!isListed) return std::erase(list, entry) > 0;
    if (std::ranges::count(list, entry) > 0) return false;
    list.push_back(entry);
    return true;
}

void ShowEventBonus() {
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->progressBar->UpdateEventBonus();
}

// What a record names may be missing from this build: that leaves the event without it.
bool IsInContent(const std::string& key, bool exists) {
    if (!exists) Log::Error("An event names " + key + ", which this build lacks");
    return exists;
}

void LoadEventMissions(const LimitEventBase& event) {
    if (event.MissionListKey.empty() || MissionManager::instance->eventMissionDictionary.contains(event.EventKey)) return;
    const auto missions = Content::Get<EventMissionList>(event.MissionListKey);
    if (IsInContent(event.MissionListKey, missions != nullptr)) MissionManager::instance->eventMissionDictionary[event.EventKey] = missions;
}
}  // namespace

// --- Loading ---

void IAPManager::Init() {
    if (isEventInited == 0) {
        isEventInited = 1;
        CheckEvent();
    }
    CheckPeriodPass();
    Load(&FirebaseUtility::GetGemsFirstChargeIndex, &IAPManager::FirstChargeLoaded);
}

// An index of 0 would read as "not known yet", and keep the store shut.
void IAPManager::FirstChargeLoaded(const int& index) { gemsFirstChargeIndex = index == 0 ? -1 : index; }

void IAPManager::CheckEvent() {
    eventBases.clear();
    Load(&FirebaseUtility::CheckEvent, &IAPManager::EventsLoaded);
    SetUpMPStore();
}

void IAPManager::CheckForNewEvents() {
    if (!eventInited) return;  // the first reading is under way
    const auto take = [this](const services::Answer& answer, const LiveEvents& events) {
        if (!answer) return;
        scheduleReadAt = FirebaseUtility::GetDateTime();
        for (const EventRef& event : std::vector(eventBases)) {
            if (IsLoginEvent(event) || !events.isWhole || std::ranges::count(events.running, event->EventKey, &LimitEventBase::EventKey))
                continue;
            std::erase(eventBases, event);
            ClearLimitCell(event);  // over, or withdrawn
        }
        AddNewEvents(events.running);
    };
    UntilKnown<LiveEvents>(&FirebaseUtility::CheckEvent, {this, take});
    const auto add = [this](const services::Answer& answer, const std::vector<std::shared_ptr<LoginEvent>>& events) {
        if (answer) AddNewEvents({events.begin(), events.end()});
    };
    UntilKnown<std::vector<std::shared_ptr<LoginEvent>>>(&FirebaseUtility::CheckLoginEvent, {this, add});
}

void IAPManager::AddNewEvents(const std::vector<EventRef>& read) {
    bool hasChanged = false;
    for (const EventRef& event : read) {
        const auto known = std::ranges::find(eventBases, event->EventKey, &LimitEventBase::EventKey);
        if (known != eventBases.end() && ToValue(**known) == ToValue(*event)) continue;
        if (known != eventBases.end() && IsLoginEvent(event) && !IsLoginEvent(*known)) continue;  // its key is another event's
        hasChanged = true;
        if (known == eventBases.end()) {
            eventBases.push_back(event);
        } else {
            ClearLimitCell(std::exchange(*known, event));
        }
    }
    if (!hasChanged) return;
    SortEvents();
    SetUpBundleContent();
    RaidBossEventEarlyHandle();
    SetUpLimitSale();
    UpdateLoginEvent();
}

void IAPManager::EventsLoaded(const LiveEvents& events) {
    Log::Info("IAPManager Event loaded");
    const std::vector<EventRef> begunMeanwhile = std::exchange(eventBases, events.running);
    AddFurther(begunMeanwhile, eventBases);
    isScheduleWhole = events.isWhole;
    scheduleReadAt = FirebaseUtility::GetDateTime();
    World::Try("the raid's level", [this] { RaidBossEventEarlyHandle(); });
    SetUpBundleContent();
    Load(&FirebaseUtility::CheckLoginEvent, &IAPManager::LoginEventsLoaded);
}

void IAPManager::LoginEventsLoaded(const std::vector<std::shared_ptr<LoginEvent>>& loginEvents) {
    Log::Info("IAPManager Login Event loaded");
    AddFurther(loginEvents, eventBases);
    SortEvents();
    specialTreasureEnemyAvailableKeys.clear();
    openAllDailyDungeonKeys.clear();
    eventInited = true;
    Load(&FirebaseUtility::CheckShopAvailableSetting, &IAPManager::ShopSettingLoaded);
    SetUpLimitSale();  // the title may be there already
}

void IAPManager::ShopSettingLoaded(const std::shared_ptr<ShopAvailableSetting>& setting) {
    shopAvailableSetting = setting;
    Load(&FirebaseUtility::GetPickUpData, &IAPManager::PickUpsLoaded);
}

void IAPManager::PickUpsLoaded(const PickUpPools& pools) {
    Log::Info("IAPManager PickUpData loaded");
    pickUpDrawDatas = pools;
    if (std::exchange(isEventInited, 2) != 2) InitializeStorePurchase();
    StartRoutine(PickUpUpdate());
    BundleContent::OfferOwedDraws();
}

void IAPManager::SortEvents() { std::ranges::stable_sort(eventBases, {}, &LimitEventBase::StartDate); }

void IAPManager::RaidBossEventEarlyHandle() {
    const DateTime now = FirebaseUtility::GetDateTime();
    bool hasRaid = false;
    for (const EventRef& event : eventBases) {
        const auto raid = std::dynamic_pointer_cast<RaidBossEvent>(event);
        if (!raid || now < raid->StartDate || now >= raid->GetEventEndDate()) continue;
        MapLevelSetting::instance->InitRaidBossLevel(raid);
        hasRaid = true;
    }
    if (!hasRaid && RunState::IsRaid()) MapLevelSetting::instance->RestartWaitForRaidBossDataFinishHandle();
}

void IAPManager::AddPersonalEventRuntime(const EventRef& event) {
    eventBases.push_back(event);
    SortEvents();
    FirebaseUtility::UploadPersonalEvent(*event);
    SetUpLimitSale();
}

void IAPManager::ClearData() {
    StopAllRoutines();
    countDown = mpStoreRoutine = {};
    isEventInited = 0;
    eventInited = IsMPStoreAvailable = false;
    eventBases.clear();
    currDropEvents.clear();
    currDropEventMPSprites.clear();
    periodBonusEvents.clear();
    RankingEventKeys.clear();
    mpStoreDatas.clear();
    openAllDailyDungeonEvent = nullptr;
    passes = nullptr;
    beingChecked.clear();
    lastPassCalculatedDate = {};
    CheckPassPermission();
    if (isAsking || CurrentProcessingProduct) EndPurchase(nullptr);  // the store keeps it for the account that paid
}

// --- Applying ---

void IAPManager::SetUpLimitSale() {
    if (!eventInited) return;
    if (eventBases.empty()) ClearLimitCell(nullptr);
    else LoadEventSaleOneByOne();
    LimitEvent::PayOwedTokens();
}

void IAPManager::LoadEventSaleOneByOne() {
    if (!FirebaseUtility::IsClockSet()) return;  // no event would have begun; synchronising it calls again
    const DateTime now = FirebaseUtility::GetDateTime();
    Log::Info("Login event !!! SetUpLimitSale get datetime - eventBases count: " + ToText(eventBases.size()));
    std::vector<DateTime> changes;
    EventRef announced;  // the newest that has a pop-up
    for (const EventRef& event : std::vector(eventBases)) {
        const bool isApplied = World::Try("the event " + event->EventKey, [&] {
            if (now < event->StartDate) return changes.push_back(event->StartDate);
            if (now >= event->GetEventEndDate()) return ClearLimitCell(event);
            changes.push_back(ApplyRunningEvent(event, now));
            const auto rank = [](const EventRef& of) { return std::tie(of->StartDate, of->EventKey); };
            const bool isNews = event->ShowEventPopUp && now < event->EndDate;
            if (isNews && (!announced || rank(event) > rank(announced))) announced = event;
        });
        isScheduleWhole = isScheduleWhole && isApplied;
    }
    StopRoutine(countDown);
    if (!changes.empty()) countDown = StartRoutine(CheckLimitSaleTime(std::ranges::min(changes)));

    const bool hasTokens = !Save().mp_eventMPRecords.empty() || !Save().mp_eventPurchaseRecords.empty();
    const bool isKnown = isScheduleWhole && now < scheduleReadAt.AddDays(1);
    if (hasTokens && currDropEvents.empty() && isKnown) {
        Save().mp_eventMPRecords.clear();
        Save().mp_eventPurchaseRecords.clear();
        PlayerSaveDataManager::instance->SaveData();
    }
    if (announced && TitleViewMenuManager::instance) TitleViewMenuManager::instance->ShowEventPopUp(announced->EventKey);
    ShowEventBonus();
}

// Answers when it changes next.
DateTime IAPManager::ApplyRunningEvent(const EventRef& event, const DateTime& now) {
    const bool isOver = now >= event->EndDate;  // only sales with tokens and rankings go on after that
    const DateTime change = isOver ? event->GetEventEndDate() : std::min(event->EndDate, event->GetEventEndDate());
    if (const auto ranking = std::dynamic_pointer_cast<RankingEvent>(event)) {
        if (!isOver) SetListed(RankingEventKeys, event->EventKey, /*isListed=*/true);
        ranking->InitPersonalReward();
    }
    SetUpLimitCell(event, change, isOver ? ONLY_REDEEMING : RUNNING);
    return change;
}

void IAPManager::SetUpLimitCell(const EventRef& event, const DateTime& refreshTime, int displayMode) {
    const auto sale = std::dynamic_pointer_cast<LimitEvent>(event);
    if (sale && !sale->EventMPProducts.empty()) SetUpEventTokens(sale, displayMode == ONLY_REDEEMING);
    if (const auto bonus = std::dynamic_pointer_cast<PeriodBonusEvent>(event)) SetListed(periodBonusEvents, bonus, /*isListed=*/true);
    LoadEventMissions(*event);
    SetTreasureEnemy(*event, displayMode == RUNNING);
    SetAllDailyDungeonsOpen(event, displayMode == RUNNING);
    UpdateDungeonLocks(event->UnlockDungeonKey);

    const Ref<ShopViewController> shop = ShopViewController::instance;
    if (!shop || event->ShopUIs.empty()) return;
    ShopLimitEvent& shown = shop->LimitTimeEvents[event];
    shown.limitEvent = event;
    shown.timer = (refreshTime - FirebaseUtility::GetDateTime()).TotalSeconds();
    shown.eventIsEnd = displayMode == ONLY_REDEEMING;
    shop->SetUpEventUI(/*isShow=*/true, event, displayMode);
}

void IAPManager::SetUpEventTokens(const std::shared_ptr<LimitEvent>& event, bool isOver) {
    if (SetListed(currDropEvents, event, /*isListed=*/true)) {
        const std::string key = Format("{0}_Token", event->TokenName());  // a star for those that have none of their own
        currDropEventMPSprites[event->EventKey] = Picture::Named(Picture::Exists(key) ? key : "Icon_Star");
        FirebaseLoginManager::instance->CatchUp([&event] { event->ActivateMPStore(); });
    }
    if (EventMPStoreView::instance) EventMPStoreView::instance->SetEventEnded(*event, isOver);
}

void IAPManager::SetTreasureEnemy(const LimitEventBase& event, bool isOn) {
    if (event.SpecialTreasureEnemy && SetListed(specialTreasureEnemyAvailableKeys, event.EventKey, isOn))
        MissionManager::UpdateMissionStatus(Mission::MissionType::DailyTreasureEnemy, 0);
}

void IAPManager::SetAllDailyDungeonsOpen(const EventRef& event, bool isOn) {
    if (!event->OpenAllDailyDungeon || !SetListed(openAllDailyDungeonKeys, event->EventKey, isOn)) return;
    openAllDailyDungeonEvent = isOn ? event : nullptr;
    if (!isOn && !openAllDailyDungeonKeys.empty())
        openAllDailyDungeonEvent = *std::ranges::find(eventBases, openAllDailyDungeonKeys.front(), &LimitEventBase::EventKey);
    if (SpecialLevelViewController::instance) SpecialLevelViewController::instance->DateChangeUpdateDailyQuest();
}

// Several events may unlock the same.
void IAPManager::UpdateDungeonLocks(const std::string& dungeon) {
    if (dungeon.empty()) return;
    MapLevelSetting::instance->LockDungeon(dungeon);
    for (const EventRef& event : eventBases) {
        const bool isRunning = FirebaseUtility::HasCome(event->StartDate) && !FirebaseUtility::HasCome(event->GetEventEndDate());
        if (isRunning && event->UnlockDungeonKey == dungeon) MapLevelSetting::instance->UnlockDungeon(event);
    }
    MissionManager::instance->DescendedMissionUpdate();
    if (SpecialLevelViewController::instance) SpecialLevelViewController::instance->UnlockDungeonDifficulty(dungeon);
}

// Without an event it only closes what may offer something that is gone.
void IAPManager::ClearLimitCell(const EventRef& event) {
    if (ShopViewController::instance) ShopViewController::instance->SetUpEventUI(/*isShow=*/false, event, RUNNING);
    if (!event) return;
    std::erase(currDropEvents, event);
    if (std::erase(periodBonusEvents, event) > 0) ShowEventBonus();
    MissionManager::instance->eventMissionDictionary.erase(event->EventKey);
    SetTreasureEnemy(*event, /*isOn=*/false);
    SetAllDailyDungeonsOpen(event, /*isOn=*/false);
    UpdateDungeonLocks(event->UnlockDungeonKey);
}

Routine IAPManager::CheckLimitSaleTime(DateTime moment) {
    co_await WaitForClock(moment);
    countDown = {};
    SetUpLimitSale();
}

// Until a second after that moment. It looks at the clock, which goes on while the device sleeps.
Routine IAPManager::WaitForClock(DateTime moment) {
    do co_await NextFrame();
    while (!FirebaseUtility::HasCome(moment.AddSeconds(1)));
}

}  // namespace game
