#include "game/events/raid/RaidBossViewController.h"

#include "engine/content/Content.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/LeaderboardPlayerIcon.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/leaderboards/Waiting.h"
#include "game/events/pass/BattlePassPlayerProgressBar.h"
#include "game/events/pass/PlayerScoreRewardViewController.h"
#include "game/events/raid/RaidBossModeIntroViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(RaidBossViewController);

// --- Opening ---

void RaidBossViewController::ShowDetailPopUp(const Ref<RaidBossEventButton>& button) {
    const std::string eventKey = (button ? button->cachedEvent : cachedEvent)->EventKey;
    const auto fill = [button, eventKey](RaidBossModeIntroViewController& view) {
        if (button) view.Init(button);
        else view.Init(eventKey);
    };
    OpenPopUp<RaidBossModeIntroViewController>("RaidBossModeIntroPopUp", TitleViewMenuManager::instance, fill);
}

void RaidBossViewController::GenerateInstance(const Ref<RaidBossEventButton>& button) {
    if (instance) return;
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    const auto fill = [button, event = button ? button->cachedEvent : cachedEvent](RaidBossViewController& view) {
        cachedEvent = event;
        view.InitView(button);
    };
    const auto failed = [title] {
        if (title->displayingRaidBossMode) LeaveRaidMode();
    };
    Open<RaidBossViewController>("RaidBossViewController", title->WorldViewCanvas->object->FindDeep("RaidPlace"), title, fill, failed);
}

void RaidBossViewController::InitView(const Ref<RaidBossEventButton>& button) {
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    MapLevelSetting& levels = *MapLevelSetting::instance;
    instance = this;
    RankingEventManager::ShowRankingOf(cachedEvent, Save().h_leader);
    TopIcon = title->PlayerIcon;
    TopIcon->RankText->text = "?";  // until it is known
    TopProgressBar->Init(*cachedEvent, RankingEventManager::myRecords.Get(cachedEvent->EventKey));
    RefreshData();
    if (levels.displayingModeIndex > MainDifficulty::HELL) title->SetUpNightmareMode(MainDifficulty::HELL);

    BossNameText->SetTerm("BossName_" + ToText(cachedEvent->BossID));
    EventNameText->SetTerm("Event_RaidBoss_Title");
    EventDifficultyUpdate(levels.displayingModeIndex);
    for (std::size_t i = 0; i < DifficultyScoreRateTexts.size(); ++i)
        DifficultyScoreRateTexts[i]->text = "x" + ToText(RaidBossEvent::DifficultyBonuses.at(i), "N0");
    levels.selectedDungeonLevelKey = cachedEvent->EventKey;
    levels.InitRaidBossLevel(cachedEvent);  // its load may have failed as the event was read
    StartRoutine(WaitForLandmarkInit(button, ReferenceAssets::instance->HoldUI(this)));
}

// An event without a scenery of its own gets the common one.
static std::string LandmarkOf(const RaidBossEvent& event) {
    const std::string own = "RaidBossLandmark_" + event.EventKey;
    return Content::Exists(own) ? own : "RaidLandmark";
}

Routine RaidBossViewController::WaitForLandmarkInit(Ref<RaidBossEventButton> button, std::shared_ptr<UIHold> hold) {
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    const std::shared_ptr<RaidBossEvent> event = cachedEvent;  // a log-out forgets it some frames before the scene goes
    const bool isAfterRun = !button.IsSet();
    while (title->currLandmarksIndex < 0) co_await NextFrame();  // the title's start-up has not come as far as its backdrop
    if (isAfterRun) World::Try(object, [] { HeroViewController::instance->Init(); });
    if (title->landmarkViewController) {
        title->landmarkViewController->MoveToLandmark(LandmarkOf(*event), WhileThere(this, [this] { hasArrived = true; }), isAfterRun);
        while (!hasArrived) co_await NextFrame();
    }
    hasArrived = true;
    GetComponent<ClipPlayer>()->Play("RaidBossViewController_fade");
    title->RaidBossModeSwitchHandle(true);
    if (button) button->SetUp(/*inTitleView=*/false);
    StartRoutine(WaitForCountdown(event));
    co_await Seconds(1.5);
    hold.reset();
}

// After a run the shop learns of the event later than this screen, or never, when it has ended meanwhile.
Routine RaidBossViewController::WaitForCountdown(std::shared_ptr<RaidBossEvent> event) {
    const Ref<ShopViewController> shop = ShopViewController::instance;
    while (!shop->LimitTimeEvents.contains(event)) {
        if (FirebaseUtility::HasCome(event->GetEventEndDate())) co_return CloseEventView();
        co_await NextFrame();
    }
    shop->AddEventTimerText(event, RemainTimeText);
}

// --- Closing ---

void RaidBossViewController::CloseEventView() {
    if (!std::exchange(isClosing, true)) StartRoutine(Close());
}

Routine RaidBossViewController::Close() {
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    const std::shared_ptr<UIHold> hold = ReferenceAssets::instance->HoldUI(this);
    while (!hasArrived) co_await NextFrame();
    if (PlayerScoreRewardViewController::instance) PlayerScoreRewardViewController::instance->ClosePopUp();
    if (title->landmarkViewController) {
        GetComponent<ClipPlayer>()->PlayBackwards("RaidBossViewController_fade");
        title->landmarkViewController->RaidBossLandmarkToNormal(WhileThere(this, [this] { hasArrived = false; }));
        while (hasArrived) co_await NextFrame();
    }
    Content::ReleaseInstance(object);
    LeaveRaidMode();
    title->SetUpNightmareMode(-1);  // the acts' panel has not followed the difficulty meanwhile
    title->CheckTutorial();
    if (title->currTutorialPhase > 0) title->StartTutorial(title->currTutorialPhase, 0.2f);
}

void RaidBossViewController::LeaveRaidMode() {
    cachedEvent = nullptr;
    TitleViewMenuManager::instance->RaidBossModeSwitchHandle(false);
    for (const Ref<RaidBossEventButton>& button : ShopViewController::instance->raidBossCell)
        if (button) button->SetUp(/*inTitleView=*/true);
}

// --- What it shows ---

// A screen that opens later reads the difficulty itself.
void RaidBossViewController::EventDifficultyUpdate(int index) {
    if (instance) ShowOnly(instance->DifficultyScoreRateObjs, index);
}

void RaidBossViewController::OnUpdate() {
    if (cachedEvent && FirebaseUtility::IsClockSet()) EventEndObj->SetActive(cachedEvent->IsEventStopParticipating());
}

// Another hero's list is asked for by itself, and once the player has tapped on the mini-game that one's counts.
void RaidBossViewController::RefreshData() {
    const auto isShown = [hero = RankingEventManager::currRankHeroID] {
        return cachedEvent && cachedEvent == RankingEventManager::currLoadedEvent && hero == RankingEventManager::currRankHeroID;
    };
    const auto ask = [isShown](const RankingEventManager::ListReply& reply) {
        if (!isShown() || RankingEventManager::HasListOf(cachedEvent->EventKey)) return;
        RankingEventManager::GetLeaderboardList(reply);
        RankingEventManager::GetPreviousRecords(cachedEvent->EventKey, RankingEventManager::currRankHeroID);
    };
    const auto show = [this, isShown](const auto&, const RankingEventManager::Record& record) {
        if (isShown()) ShowStanding(record);
    };
    const auto readRecord = [this, isShown, show](const services::Answer& answer, const auto&) {
        if (!answer || !isShown()) return;
        RankingEventManager::GetMyRecord(cachedEvent->EventKey, RankingEvent::EventType::RaidBoss, {this, show}, /*forceRefresh=*/false);
    };
    UntilKnown<RankingEventManager::List>(ask, {this, readRecord});
}

void RaidBossViewController::ShowStanding(const RankingEventManager::Record& record) {
    UpdateMyRank(record ? RankingEventManager::myRanking : -1);
    TopProgressBar->Init(*cachedEvent, record);
    if (PlayerScoreRewardViewController::instance)
        PlayerScoreRewardViewController::instance->leaderboardView->UpdateLeaderboardFromCachedList();
}

void RaidBossViewController::UpdateMyRank(int rank) { TopIcon->UpdateRank(rank); }

void RaidBossViewController::RefreshRewardNoti() {
    if (!cachedEvent) return;  // the player has logged out
    const int level = std::min(TopProgressBar->currLevel, cachedEvent->RowCount() - 1) + cachedEvent->GetStartingLevel();
    cachedEvent->GetPersonalRedeemableRewardCount([this](int count) { RewardNotiObj->SetActive(count > 0); }, level);
}

// --- Buttons ---

void RaidBossViewController::EventInfoButtonOnClick() { ShowDetailPopUp(nullptr); }

void RaidBossViewController::ShowRewardView() { cachedEvent->ShowPersonalRewardView(/*toLeaderBoard=*/false); }

void RaidBossViewController::ShowLeaderBoardView() { cachedEvent->ShowPersonalRewardView(/*toLeaderBoard=*/true); }

void RaidBossViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TopProgressBar, RemainTimeText, EventNameText, BossNameText, DifficultyScoreRateObjs, DifficultyScoreRateTexts, EventEndObj,
           RewardNotiObj);
    CALLS(EventInfoButtonOnClick, ShowRewardView, ShowLeaderBoardView);
}

}  // namespace game
