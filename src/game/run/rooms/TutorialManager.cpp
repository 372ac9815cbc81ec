#include "game/run/rooms/TutorialManager.h"

#include "engine/motion/Animator.h"
#include "engine/motion/BehaviourTree.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "engine/views/input/Input.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/combat/units/Character.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(TutorialManager);
REGISTER(TutorialModelAnimation);

static void TrackLesson(const char* step) { FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {step}); }

static float SquaredWay(const glm::vec3& from, const glm::vec3& to) { return glm::dot(to - from, to - from); }

void TutorialManager::OnStart() { StartRoutine(Begin()); }

Routine TutorialManager::Begin() {
    co_await Seconds(0.5);
    const Ref<HeroGroup> party = InputController::instance->players;
    while (party->characters.empty()) co_await NextFrame();
    hero = party->characters.front();

    tutorialContainer = Instantiate(TutorialUIPrefab, ReferenceAssets::instance->SafetyArea);
    const Ref<Button> skillButton = tutorialContainer->FindDeep("TutorialSkillButton")->GetComponent<Button>();
    skillButton->click.Add(this, [this] { TutorialUseSkillFirstClick(); });
    ShowTutorialPhase({.tutorialIndex = InGameTutorial::Opening, .messageTimes = {2, 4}});
    StartRoutine(CheckDeviceQuality());
}

void TutorialManager::OnUpdate() {
    const bool isPaused = QuestManager::instance->GamePauseAnimator->object->Active();
    // The view lies above the pause menu, and would hide its head.
    if (tutorialContainer) tutorialContainer->GetComponent<Group>()->alpha = isPaused ? 0 : 1;
    if (time.IsHeld() && !isPaused && Input::KeyDown("Space")) TutorialUseSkillFirstClick();
    const auto& members = InputController::instance->players->characters;
    if (hero.IsSet() && !hero && !members.empty()) hero = members.front();  // a revive brings a new one
    // This step asks for another skill, which has to be paid.
    if (hero && currTutorial.tutorialIndex == InGameTutorial::AfterSkill) hero->skillSystem->AddSP(hero->skillSystem->maxSP);
    if (isMoveTracked || !hero) return;
    isMoveTracked = SquaredWay(MapManager::instance->mapData->spawnPoint->Position(), hero->object->Position()) > 1;
    if (isMoveTracked) TrackLesson("04_Start Moving");
}

// --- Steps ---

void TutorialManager::ShowTutorialPhase(const InGameTutorial& tutorial) {
    if (currTutorialContainer) currTutorialContainer->SetActive(false);
    StopRoutine(messages);
    currTutorial.SwitchObjects();  // its messages may have been cut short before they got to that
    currTutorial = tutorial;
    if (tutorial.tutorialIndex == InGameTutorial::AfterSkill && unlimitedSP) {
        StopRoutine(unlimitedSP);
        EndUnlimitedSP();
    }
    messages = StartRoutine(ShowMessages(tutorial.delayTime));
}

Routine TutorialManager::ShowMessages(float delay) {
    co_await Seconds(delay);
    currTutorialContainer = tutorialContainer->Child(currTutorial.tutorialIndex);
    currTutorialContainer->SetActive(true);
    currTutorial.SwitchObjects();
    if (currTutorial.tutorialIndex == InGameTutorial::Skill) {
        co_await AskForSkill();
        co_return;
    }
    const std::vector<Ref<Object>> shown = currTutorialContainer->Children();
    for (std::size_t i = 0; i < shown.size(); ++i) {
        shown[i]->SetActive(true);
        co_await Seconds(currTutorial.messageTimes.at(i));
        shown[i]->SetActive(false);
    }
}

void TutorialManager::HideView() {
    if (tutorialContainer) tutorialContainer->SetActive(false);
}

// --- The first skill ---

Routine TutorialManager::AskForSkill() {
    const bool knowsHow = hero->skillSystem->isUsingSkill;
    currTutorialContainer->Child(knowsHow ? 1 : 0)->SetActive(true);
    StopRoutine(unlimitedSP);
    unlimitedSP = StartRoutine(GiveUnlimitedSP());
    if (!knowsHow) {
        TutorialFreeze(true);
        tutorialTimer = Time::real + TUTORIAL_MIN_TIME;
        co_return;
    }
    co_await Seconds(currTutorial.messageTimes.at(0));
    currTutorialContainer->SetActive(false);
}

void TutorialManager::TutorialUseSkillFirstClick() {
    if (Time::real >= tutorialTimer) TutorialUseSkill();
}

void TutorialManager::TutorialUseSkill() {
    constexpr float SURE_SECONDS = 0.5f;  // the same tap reaches the party's input, too, where it would cancel the skill
    TrackLesson("05_Cast Skill");
    currTutorialContainer->SetActive(false);
    TutorialFreeze(false);
    const Ref<SkillSystem> skills = hero->skillSystem;
    skills->cannotCancelSkill = true;
    CallLater(SURE_SECONDS, [skills] { skills->cannotCancelSkill = false; });
    skills->TryUsingSkill();
}

void TutorialManager::TutorialFreeze(bool isFreeze) {
    Log::Info("isFreeze: " + ToText(isFreeze));
    if (isFreeze) time.Set(this);
    else time.Release();
}

// The enemies wait, too, so that the player can try the skill in peace.
Routine TutorialManager::GiveUnlimitedSP() {
    constexpr float STILL = 0.05f;  // square metres
    SkillSystem& skills = *hero->skillSystem;
    skills.isUnlimitedSP = true;
    if (skills.currSP < skills.skillRequireSP) skills.AddSP(skills.maxSP);  // a tap is refused with too little, even when it costs nothing
    for (const auto& group : EnemyGenerateManager::instance->enemyGroups) {
        if (!group || group->characters.empty()) continue;
        const Ref<BasicAI> ai = group->characters.front()->GetComponent<BasicAI>();
        if (const Ref<BehaviourTree> tree = ai ? ai->GetComponent<BehaviourTree>() : nullptr) pausedTrees.push_back(tree);
    }
    for (const Ref<BehaviourTree>& tree : pausedTrees) tree->SetEnabled(false);

    const glm::vec3 start = hero->object->Position();
    while (hero && SquaredWay(start, hero->object->Position()) < STILL) co_await NextFrame();
    EndUnlimitedSP();
}

void TutorialManager::EndUnlimitedSP() {
    for (const Ref<BehaviourTree>& tree : std::exchange(pausedTrees, {}))
        if (tree) tree->SetEnabled(true);
    if (hero) hero->skillSystem->isUnlimitedSP = false;
}

// --- The device ---

Routine TutorialManager::CheckDeviceQuality() {
    constexpr std::size_t SAMPLES = 20, DECIDING = 4;  // a few slow pictures are forgiven
    std::vector<float> rates;
    while (rates.size() < SAMPLES) {
        co_await Seconds(Time::pictureDelta);  // the frames that make up for a slow picture are no samples of their own
        rates.push_back(1 / Time::pictureDelta);
    }
    std::ranges::sort(rates);
    SettingMenuManager::SetQuality(rates[DECIDING] > DEVICE_QUALITY);
}

void TutorialManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TutorialUIPrefab, clickTimeUseSkill);
}

void TutorialModelAnimation::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(animator);
}

}  // namespace game
