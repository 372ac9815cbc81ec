// A tree's life, its queue of one skill, and the tasks that don't move it. The others are in BasicAIMovement.cpp.
#include "game/control/enemies/BasicAI.h"

#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Physics.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(BasicAI);
REGISTER(MasterArtistAI);

namespace {

bool IsFightOn() { return GameManager::instance && GameManager::instance->currGameState == GameManager::GameState::Playing; }

// Metres on foot, a little more than foes' stoppingDistance. Whoever is so close strikes, even round a corner, or both would stand at it
// for ever.
constexpr float TOUCHING = 1;

bool HasNamed(const std::vector<std::shared_ptr<Buff>>& buffs, const std::string& name) {
    return std::ranges::any_of(buffs, [&](const std::shared_ptr<Buff>& buff) { return buff->buffName == name; });
}

}  // namespace

// --- Its life ---

void BasicAI::OnCreate() {
    if (!character) character = GetComponent<Character>();
    if (!actionManager) actionManager = GetComponentInChildren<ActionManager>();
    if (!panda) panda = GetComponent<BehaviourTree>();
}

// An enemy begins to think when it is put into play; nobody does that for a member of the party.
void BasicAI::OnStart() {
    if (!character.As<Enemy>() && EnemyGenerateManager::instance) EnemyGenerateManager::instance->Schedule(*this);
}

void BasicAI::StartUp() {
    actionManager->operatedByPanda = true;
    nextAction = NO_ACTION;
    if (runBuff && !runBuff->buff->IsInited()) runBuff->buff->Init();
    if (sound && AudioManager::instance) soundName = AudioManager::instance->InitSound(sound);
}

void BasicAI::ResetAI() {
    if (panda) panda->Reset();
}

void BasicAI::DestoryAI() {
    ResetAI();
    if (const Ref<EnemyGenerateManager> enemies = EnemyGenerateManager::instance)
        for (auto* trees : {&enemies->AIPerFrame, &enemies->AINormal, &enemies->AILow}) std::erase(*trees, panda);
    if (panda) Destroy(Ref<Component>(panda));
    Destroy(Ref<Component>(this));
}

void BasicAI::OnPhysicsStep() {
    if (nextAction < 0 || !IsFree()) return;
    const int wanted = std::exchange(nextAction, NO_ACTION);
    if (wanted >= std::ssize(actionManager->actions)) return Log::Error(object->name + " has no action " + std::to_string(wanted));
    actionManager->Trigger(character->currTarget, actionManager->actions[wanted]);
    actionManager->isTakingAction = true;
    lastSkill = wanted;
}

int BasicAI::GetLevelDifficulty() {
    switch (RunState::Mode()) {
        case GameMode::NightmareLevel:
        case GameMode::HellLevel: return 2;
        case GameMode::WorldEndLevel: return 3;
        case GameMode::DailyLevel:
        case GameMode::DescendedLevel:
        case GameMode::BuiltLevel: return LevelManager::instance->level;
        default: return 0;
    }
}

// --- Conditions ---

float BasicAI::HealthShare() const { return character->HP / character->Final(BuffType::MaxHP); }
float BasicAI::Scaled(float distance) const { return object->LocalScale().x * distance; }
float BasicAI::DistanceToTarget() const { return glm::distance(object->Position(), character->currTarget->object->Position()); }

// Seen from above; 0 when it stands on its target.
float BasicAI::DegreesToTarget() const {
    const glm::vec3 way = character->currTarget->object->Position() - object->Position(), ahead = object->Forward();
    return glm::degrees(std::atan2(ahead.z * way.x - ahead.x * way.z, ahead.x * way.x + ahead.z * way.z + 0.f));
}

bool BasicAI::HasTarget() const { return character->currTarget && !character->currTarget->isDying; }
bool BasicAI::IsFree() const { return character->stunTimer <= 0 && !actionManager->isTakingAction && IsFightOn(); }
bool BasicAI::CheckMovable() const { return character->stunTimer <= 0 && CanWalk() && IsFightOn(); }
bool BasicAI::CheckCoolDown(int ActionNo) { return actionManager->CheckCoolDown(actionManager->actions.at(ActionNo)); }
bool BasicAI::OpponentExistInRange() const { return bool(actionManager->GetOpponentInRange(alertRange, /*canTargetImmune=*/true)); }
bool BasicAI::isCloseToTarget(float distance) const { return character->currTarget && DistanceToTarget() < Scaled(distance); }
bool BasicAI::isFarToTarget(float distance) const { return character->currTarget && DistanceToTarget() > Scaled(distance); }
bool BasicAI::isFoward() const { return character->currTarget && std::abs(DegreesToTarget()) < 90; }
bool BasicAI::isHealthLowerThan(float oTo1) const { return HealthShare() < oTo1; }
bool BasicAI::isHealthHigherThan(float oTo1) const { return HealthShare() > oTo1; }
bool BasicAI::isSPLowerthan(float range) const { return character->charAnim->GetFloat("CurrentSP") < range; }
bool BasicAI::isLevelGreater(int level) const { return character->level >= level; }
bool BasicAI::isNotReapeted(int no) { return no != std::exchange(lastSkill, NO_ACTION); }
bool BasicAI::GetBool(const std::string& name) const { return character->charAnim->GetBool(name); }

bool BasicAI::isFarToPlayer(float distance) const {
    const Ref<Character> leader = actionManager->GetPlayerCharacter();
    return leader && glm::distance(object->Position(), leader->object->Position()) > Scaled(distance);
}

float BasicAI::WayToTarget() const { return character->agent->PathTo(character->currTarget->object->Position()).Length(); }

bool BasicAI::HasStraightWay() const {
    constexpr float DETOUR = 0.02f;  // metres more than the straight line: a charge passes so slight a corner
    return character->currTarget && WayToTarget() < std::max(DistanceToTarget() + DETOUR, TOUCHING);
}

bool BasicAI::HasClearShot(float reach) const {
    constexpr float HALF_SHOT = 0.25f;  // metres
    if (!character->currTarget || DistanceToTarget() > reach) return false;
    const glm::vec3 from = object->Position() + ActionUtility::ABOVE_FLOOR;
    const glm::vec3 way = character->currTarget->object->Position() - object->Position();
    const glm::vec3 aside = HALF_SHOT * ActionUtility::Normalized({way.z, 0, -way.x});
    const auto isFree = [&](const glm::vec3& edge) { return !Physics::LineBlocked(edge, edge + way, ReferenceAssets::COVER_LAYER); };
    return (isFree(from + aside) && isFree(from) && isFree(from - aside)) || WayToTarget() < TOUCHING;
}

bool BasicAI::IsSonMoreThan(int no) const {
    const Ref<SummonController> summoner = actionManager->GetComponent<SummonController>();
    return summoner && std::ranges::count_if(summoner->sons, [](const auto& son) { return bool(son); }) > no;
}

bool BasicAI::CheckHaveBuff(const std::string& buffname, bool CheckHeroBuff) const {
    const Ref<Character> unit = CheckHeroBuff ? InputController::Leader() : character;
    if (!unit) return false;
    if (HasNamed(unit->buffs, buffname)) return true;
    return !unit.As<Enemy>() && (HasNamed(unit->independentBuffs, buffname) || HasNamed(unit->buffsMultipliers, buffname));
}

// --- Targets ---

void BasicAI::WakeWhenHurt() {
    constexpr float WHOLE_MAP = 99;  // metres
    if (HealthShare() < 1) alertRange = WHOLE_MAP;
}

bool BasicAI::TakeTarget(const Ref<Character>& found) {
    character->currTarget = found;
    return bool(found);
}

bool BasicAI::FindPlayer() {
    WakeWhenHurt();
    return TakeTarget(actionManager->GetOpponentInRange(alertRange, /*canTargetImmune=*/true));
}

bool BasicAI::FindHero() {
    WakeWhenHurt();
    return TakeTarget(actionManager->GetHeroOpponentInRange(alertRange, /*canTargetImmune=*/true));
}

bool BasicAI::FindClosestPlayer() {
    WakeWhenHurt();
    return FindClosest();
}

bool BasicAI::FindClosest() {
    return TakeTarget(actionManager->GetNearestOpponentInRange(alertRange, /*canTargetImmune=*/true, /*checkRayCast=*/true));
}

bool BasicAI::FindAlly() { return TakeTarget(actionManager->GetAllyInRange(20, /*canTargetImmune=*/true)); }

bool BasicAI::ClearTarget() {
    character->currTarget = nullptr;
    return true;
}

// --- What else is done at once ---

bool BasicAI::UseSkills(int no) {
    nextAction = no;
    return true;
}

bool BasicAI::SetCoolDown(int ActionNo) {
    actionManager->SetCoolDown(actionManager->actions.at(ActionNo));
    return true;
}

bool BasicAI::ResetUsed() {
    lastSkill = NO_ACTION;
    return true;
}

bool BasicAI::SetBool(const std::string& name, bool OnOff) {
    character->charAnim->SetBool(name, OnOff);
    return true;
}

bool BasicAI::ChangeAlertRange(float range) {
    alertRange = range;
    return true;
}

bool BasicAI::ChangeActionManager(int index) {
    if (multiActionManagers.size() < 2) return false;
    character->actionManager = actionManager = multiActionManagers.at(index);
    actionManager->operatedByPanda = true;
    character->charAnim = actionManager->GetComponent<Animator>();
    return true;
}

bool BasicAI::CheckMovementPathComplete() {
    if (character->followingPoint) CharacterGroup::TeleportIfPathBroken(character, character->followingPoint->Position());
    return true;
}

bool BasicAI::SetEnemyFactory() {
    if (const Ref<EnemyFactory> factory = GetComponent<EnemyFactory>()) {
        factory->isGenable = true;
        factory->InitEnemies();
    }
    return true;
}

void BasicAI::AddEnemyGroup() {
    EnemyGenerateManager& enemies = *EnemyGenerateManager::instance;
    if (enemies.AddGroupOf(*character)) enemies.isCheckingEmptyEnemy = true;
}

void BasicAI::SetRage() {
    rage = true;
    character->charAnim->SetBool("Rage", true);
    if (!soundName.empty()) AudioManager::Play(soundName);
}

void BasicAI::SetRage(float) {
    character->charAnim->SetTrigger("AngryBoar");
    SetRage();
}

void BasicAI::SetNotRage() {
    rage = false;
    character->charAnim->SetBool("Rage", false);
}

void BasicAI::WaitUntilCall(float max) {
    TreeTask& task = BehaviourTree::Task();
    if (task.starting) {
        waitUntil = false;
        EndTimer = Time::now + max;
    }
    if (std::exchange(waitUntil, false) || EndTimer < Time::now) task.Succeed();
}

// --- For content ---

void BasicAI::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(updatePriority, alertRange, actionManager, multiActionManagers, runBuff, sound, variable, rage);
}

void BasicAI::DescribeTasks(TreeTasks& tasks) {
#define TASK(name) tasks(#name, &BasicAI::name)
    // clang-format off
    TASK(HasTarget); TASK(GetControlable); TASK(CheckMovable); TASK(CheckCoolDown); TASK(OpponentExistInRange);
    TASK(isCloseToTarget); TASK(isFarToTarget); TASK(isFarToPlayer); TASK(isFoward); TASK(isHealthLowerThan);
    TASK(isHealthHigherThan); TASK(isSPLowerthan); TASK(isLevelGreater); TASK(IsGameLevelHigher); TASK(IsSonMoreThan);
    TASK(isNotReapeted); TASK(GetBool); TASK(Variable); TASK(True); TASK(rage); TASK(HasStraightWay); TASK(HasClearShot);
    TASK(FindPlayer); TASK(FindHero); TASK(FindClosestPlayer); TASK(FindClosest); TASK(FindAlly); TASK(ClearTarget);
    TASK(UseSkills); TASK(UseSkillsIfHard); TASK(SetCoolDown); TASK(ResetUsed); TASK(SetBool); TASK(ChangeAlertRange);
    TASK(ChangeActionManager); TASK(CheckMovementPathComplete); TASK(SetEnemyFactory); TASK(AddEnemyGroup);
    TASK(SetNotRage); TASK(WaitUntilCall); TASK(FaceTarget); TASK(WalkToTarget); TASK(RunToTarget);
    TASK(RunToTargetHorse); TASK(FollowPlayer); TASK(WalkToRandom); TASK(FleeFromTarget); TASK(FleeRunFromTarget);
    TASK(RepositionRunFromTarget);
    // clang-format on
#undef TASK
    tasks("CheckHaveBuff", static_cast<bool (BasicAI::*)(const std::string&) const>(&BasicAI::CheckHaveBuff));
    tasks("CheckHaveBuff", static_cast<bool (BasicAI::*)(const std::string&, bool) const>(&BasicAI::CheckHaveBuff));
    tasks("SetRage", static_cast<void (BasicAI::*)()>(&BasicAI::SetRage));
    tasks("SetRage", static_cast<void (BasicAI::*)(float)>(&BasicAI::SetRage));
}

void MasterArtistAI::OnUpdate() {
    if (!targetActionManager && character->currTarget) targetActionManager = character->currTarget->actionManager;
    if (!targetActionManager) return;
    const int state = static_cast<int>(targetActionManager->actionState);
    if (std::exchange(targetState, state) != state) character->charAnim->SetInteger("TargetState", state);
}

}  // namespace game
