// Which tutorial is due, and its start and end. TitleViewTutorialManager plays it.
#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/content/Content.h"
#include "engine/motion/ClipPlayer.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/rules/Items.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/tutorial/TitleViewTutorialManager.h"

namespace game {

static void TrackTrigger(const char* step) { FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {step}); }

static bool AreExpeditionsDue() {
    constexpr int MINIONS_NEEDED = 12;
    return ExpeditionViewController::instance && !Save().ex_tutored && OwnMinionCount() >= MINIONS_NEEDED;
}

void TitleViewMenuManager::StoreTutorialPhase(int phase) {
    if (phase <= Save().t_tutorialPhase) return;
    Save().t_tutorialPhase = phase;
    SaveCaughtUp(Save().t_tutorialPhase);
}

// The save's phase is 0 before the first run is won, then 1 to 4 before the tutorials 0 to 3, 5 after them, 6 with Hell
// open and 8 with World End.
void TitleViewMenuManager::CheckTutorial() {
    if (isTutorialRunning) return;
    currTutorialPhase = NO_TUTORIAL;
    if (Save().t_tutorialPhase == 0) return;
    CheckSavedPhase();
    CheckMilestones();
}

void TitleViewMenuManager::CheckSavedPhase() {
    constexpr int FIRST_UPGRADE_PRICE = 110;  // coins
    const PlayerSaveData& save = Save();
    const auto announce = [&](Tutorial notice, int unlockLevel, int playedDifficulty) {
        if (save.notRedeemLevel < unlockLevel || MapLevelSetting::instance->displayingModeIndex != playedDifficulty) return;
        currTutorialPhase = notice;
        StoreTutorialPhase(notice);
    };
    switch (save.t_tutorialPhase) {
        case 1: currTutorialPhase = ADD_MINION; return TrackTrigger("09_Trigger Add Minion");
        case 2:
            if (save.iap_coin < FIRST_UPGRADE_PRICE || save.pl_playerLevel < 1 || save.h_heroLevels.Get(save.h_leader) != 0) return;
            currTutorialPhase = UPGRADE_HERO;
            return TrackTrigger("Trigger Upgrade Hero");
        case 3:
            if (save.t_haveUpgradeMinion) return StoreTutorialPhase(4);
            PartyViewController::instance->Reload(/*showDetail=*/true);  // the coins may have been spent since
            if (PartyViewController::instance->hasUpgradableItem) currTutorialPhase = UPGRADE_MINION;
            return;
        case 4:
            if (AreExpeditionsDue()) currTutorialPhase = EXPEDITIONS;
            return;
        case 5: return announce(HELL_NOTICE, MapLevelSetting::HELL_UNLOCK_LEVEL, MainDifficulty::NIGHTMARE);
        case 6: return announce(WORLD_END_NOTICE, MapLevelSetting::WORLDEND_UNLOCK_LEVEL, MainDifficulty::HELL);
        default: return;
    }
}

// The first that holds ends the check.
void TitleViewMenuManager::CheckMilestones() {
    const PlayerSaveData& save = Save();
    const int phase = save.t_tutorialPhase;
    if (phase <= 4 && save.notRedeemLevel == MapLevelSetting::NIGHTMARE_UNLOCK_LEVEL) currTutorialPhase = NIGHTMARE;
    else if (phase <= 4 && save.normal_level >= MapLevelSetting::NIGHTMARE_UNLOCK_LEVEL) StoreTutorialPhase(5);
    else if (phase <= 5 && save.nightmare_level >= MapLevelSetting::HELL_UNLOCK_LEVEL) StoreTutorialPhase(HELL_NOTICE);
    else if (phase <= 7 && save.hell_level >= MapLevelSetting::WORLDEND_UNLOCK_LEVEL) StoreTutorialPhase(WORLD_END_NOTICE);
    else if (AreExpeditionsDue()) currTutorialPhase = EXPEDITIONS;
    else if (!save.t_haveBreakthrough) CheckBreakthrough();
}

void TitleViewMenuManager::CheckBreakthrough() {
    bool hasMaterial = false, hasWeapon = false;
    for (const auto& [id, item] : Save().eq_equipments) {
        hasMaterial |= Items::IsMaterial(*item) && !Items::IsLent(*item);
        hasWeapon |= Items::CanBreakThrough(*item) && item->DataTree()->Part == Equipment::Part::Weapon;
    }
    if (!hasMaterial && !hasWeapon) return;
    currTutorialPhase = BREAKTHROUGH;
    triggerTutorialWithWeapon = !hasMaterial;
}

void TitleViewMenuManager::StartTutorial(int index, float waitTime) {
    if (std::exchange(isTutorialRunning, true)) return;
    Log::Info("StartTutorial -----");
    if (index == NIGHTMARE) {
        ShowDifficultyButton(MainDifficulty::NORMAL);
        PulseDifficultyButton(MainDifficulty::NORMAL, true);
        waitTime += 1.5f;
    }
    if (index == BREAKTHROUGH) CheckBreakthrough();  // which tells what it begins with
    currTutorialPhase = index;
    if (std::exchange(SceneController::instance->autoSelectHeroView, -1) >= 0)  // after a trial, too, it is about the leader
        HeroViewController::instance->ShowDetailView(Save().h_leader, /*isUnlocked=*/false, /*forceReload=*/false);
    if (popUpQueue == Queue::Idle) popUpQueue = Queue::Held;
    tutorialHold = ReferenceAssets::instance->HoldUI(this);
    const bool isNotice = index == HELL_NOTICE || index == WORLD_END_NOTICE;
    StartRoutine(isNotice ? ShowDifficultyNotice() : TutorialIEnumerator(waitTime));
}

Routine TitleViewMenuManager::ShowDifficultyNotice() {
    ReferenceAssets::instance->DisplayFailureMessage("Msg_UnlockNewDifficulty", /*isSuccess=*/true);
    if (currTutorialPhase == WORLD_END_NOTICE) PulseDifficultyButton(MainDifficulty::HELL, true);
    PulseDifficultyButton(MainDifficulty::NIGHTMARE, true);
    co_await Seconds(1);
    EndTutorial();
}

Routine TitleViewMenuManager::TutorialIEnumerator(float waitTime) {
    const double beginning = Time::now + waitTime;
    const ContentHandle world = Content::Instantiate("UIWorld_Tutorial", object, this);
    while (!world.IsDone()) co_await NextFrame();
    cachedTutorialUIWorld = world.GetObject();
    ContentHandle overlay = Content::Instantiate("TitleViewTutorial", ReferenceAssets::instance->SafetyArea, this);
    while (!overlay.IsDone()) co_await NextFrame();
    if (Time::now < beginning) co_await Seconds(beginning - Time::now);

    const auto begin = [&] {
        const Ref<TitleViewTutorialManager> tutorial = overlay.GetObject()->GetComponent<TitleViewTutorialManager>();
        tutorial->triggeredByWeapon = triggerTutorialWithWeapon;
        tutorial->StartTutorial(currTutorialPhase);
    };
    if (!overlay.Failed() && World::Try(object, begin)) co_return;
    overlay.Release();
    hasTutorialFailed = true;
    EndTutorial();
}

void TitleViewMenuManager::EndTutorial() {
    HalfBlackUIBlock->SetActive(false);
    ReferenceAssets::instance->ResetUIBlock();
    tutorialHold.reset();
    isTutorialRunning = false;
    Content::ReleaseInstance(cachedTutorialUIWorld);
    SetTitleViewAvailable(/*mustCheckRating=*/false);
}

void TitleViewMenuManager::PulseDifficultyButton(int index, bool on) {
    const Ref<ClipPlayer> motion = GameModeBtnGOs.at(index)->GetComponent<ClipPlayer>();
    if (on && motion->IsActive()) motion->Play("NewDifficulty");
    else motion->Freeze("NewDifficulty", 0);
}

}  // namespace game
