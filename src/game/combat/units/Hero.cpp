#include "game/combat/units/Hero.h"

#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/models/Model.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/text/Numbers.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Text.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/displays/MageSkillDisplay.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/displays/DamageText.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/ComboPanel.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(Hero);

namespace {

bool IsMinion(const Hero& hero) { return hero.OwnSide() == Side::Minion; }

void Release(const Ref<Object>& item) {
    if (item && !Content::ReleaseInstance(item)) Destroy(item);
}

}  // namespace

void Hero::Init() {
    Character::Init();
    repelFlyingMin = 0.08f;
    if (charAnim) charAnim->keepsState = true;
    InitProperty(BuffType::PotionEffect, 1);
    InitProperty(BuffType::ComboSPBuff, 1);
}

// --- Its frame ---

void Hero::DataUpdate() {
    Character::DataUpdate();
    UpdateWalkSpeed();
    TurnByAction();
}

void Hero::UpdateWalkSpeed() {
    if (cannotMove) return;
    if (isLeader && InputController::instance) InputController::instance->UpdateWalkingSound(Ref<Character>(this));
    else SetWalkAnimation();
}

void Hero::TurnByAction() {
    if (actionManager && actionManager->isLockingRotation) return;
    if (actionManager && actionManager->isTakingAction) {
        if (actionManager->isLookActionTarget && currTarget) FaceTarget(currTarget->object);
        else FaceTarget(actionManager->targetCachedPosition);
    } else if (isForceMoving || (!allowForceMoving && !currTarget)) {
        FaceMovingDirection();
    } else if (currTarget) {
        FaceTarget(currTarget->object);
    }
}

void Hero::CheckCondition() {
    if (isReadyForAttack && actionManager) actionManager->CheckCondition();
}

void Hero::FaceTarget(const Ref<Object>& target) {
    if (!isLeader && !(actionManager && actionManager->operatedByPanda)) Character::FaceTarget(target->Position());
}

void Hero::FaceTarget(const glm::vec3& position) {
    constexpr float STANDS = 0.1f;  // metres a second
    if (isLeader || (agent && glm::length(agent->velocity) >= STANDS)) return;
    if (!(actionManager && actionManager->operatedByPanda)) Character::FaceTarget(position);
}

void Hero::MoveGroupHere() {
    if (isLeader && group) group->object->SetPosition(object->Position());
}

void Hero::ExternalForceApply() {
    if (MoveByForce(object->Position() + glm::vec3(0, 0.5f, 0))) MoveGroupHere();
}

void Hero::TryToSetAgent(bool isEnable, bool activeTrigger) {
    Character::TryToSetAgent(isEnable, activeTrigger);
    if (agent && agent->Enabled()) MoveGroupHere();
}

// --- Its bar on the screen ---

void Hero::InitHpBar() {
    if (HPBar) {
        if (skillSystem) InitProperty(BuffType::SPRate, 1);
        return;
    }
    SetUpHudBar();
    SetUpSkillBar();
}

void Hero::SetUpHudBar() {
    if (!QuestManager::instance || !QuestManager::instance->HPBarHeroPrefab) return;
    const Ref<Object> bar = Instantiate(QuestManager::instance->HPBarHeroPrefab, QuestManager::instance->HPViewContainer);
    bar->SetActive(!HideHPBar);
    if (SkillCount > 1) {
        muiltBar = bar->GetComponentInChildren<MuiltBar>();
        if (muiltBar) muiltBar->Init(SkillCount);
    }
    HPBar = bar->GetComponent<HpBar>();
    HPBar->owners.push_back(this);
    HPBarRect = bar->GetComponent<Rect>();
    HPBarRect->SetPosition({14, -125});
    HPBarBaseImage = HPBar->base;
    HPBarFill = HPBar->fill;
    HPBarShieldFill = HPBar->shield;
    HPBarBaseImage->rect->SetPosition({0, HPBarYOffset + 100});
    HPBarBaseImage->color = {0, 0, 0, 1};
    HPBarFill->fill = 1;
    HPBarShieldFill->fill = 0;
    if (IsMinion(*this)) return;
    HPBarText = HPBarBaseImage->GetComponentInChildren<Text>();
    if (const Ref<Canvas> canvas = bar->GetComponent<Canvas>()) canvas->order = 2;
    barColour = HPBarFill->color;
    if (const Ref<Model> body = GetComponentInChildren<Model>()) body->showsThrough = true;
    ShowHP();
}

void Hero::SetUpSkillBar() {
    if (!skillSystem) skillSystem = GetComponent<SkillSystem>();
    if (!skillSystem) skillSystem = object->AddComponent<SkillSystem>();
    skillSystem->Init(this);
    skillSystem->canCastWithoutTarget = canCastWithoutTarget;
}

// It hangs below the feet, but over the head while a face would lie under it there. It leaps, since it would cross that on its way.
void Hero::SetHPBarPosition(bool forceSet) {
    constexpr float LEADER = 215, MINION = 165;  // units from below to above
    constexpr double STAY = 0.6;                 // seconds
    Character::SetHPBarPosition(forceSet);
    const Ref<DamageTextManager> texts = DamageTextManager::instance;
    if (!HPBarRect || !HPBarRect->object->Active() || !HPBarBaseImage || !texts) return;
    const glm::vec2 below = HPBarRect->Position() + HPBarBaseImage->rect->Position();
    if (texts->CoversFace(below, HPBarBaseImage->rect->Size() * 0.5f, /*leaderToo=*/!isLeader)) barStaysUpUntil = Time::now + STAY;
    if (Time::now < barStaysUpUntil) HPBarRect->SetPosition(HPBarRect->Position() + glm::vec2(0, isLeader ? LEADER : MINION));
}

void Hero::ShowHP() {
    constexpr float DANGER = 0.3f;  // share of its HP
    constexpr glm::vec4 RED{0.93f, 0.2f, 0.13f, 1};
    constexpr double PAUSE = 5;  // seconds: healing may take it back and forth
    if (!HPBarText || !HPBarFill) return;
    HPBarText->text = ToText(static_cast<std::int64_t>(std::ceil(2 * std::max(HP, 0.f))));
    const bool isInDanger = HP > 0 && HP < DANGER * Final(BuffType::MaxHP);
    if (isInDanger == bool(dangerBeat)) return;
    dangerBeat.Kill();
    HPBarFill->color = isInDanger ? RED : barColour;
    HPBarBaseImage->object->SetLocalScale(1);
    if (!isInDanger) return;
    dangerBeat = Tween::Scale(HPBarBaseImage->object, 1.25f, 0.3f).Loop(-1, /*thereAndBack=*/true);
    if (Time::now < warnedAt + PAUSE) return;
    warnedAt = Time::now;
    AudioManager::Play("LowHealth");
}

void Hero::RefreshStat(BuffType type) {
    Character::RefreshStat(type);
    if (type == BuffType::MaxHP) ShowHP();
}

// --- Hits and heals ---

bool Hero::RefusesHit(float damage, bool ignoreImmune, bool showWord) {
    const Ref<MapData> map = MapManager::instance ? MapManager::instance->mapData : nullptr;
    return (map && map->isWon) || Character::RefusesHit(damage, ignoreImmune, showWord);
}

void Hero::CheckStateAfterDamaged(float damage, bool blocked) {
    if (damage > 1 && !blocked && !IsMinion(*this) && ComboPanel::instance) ComboPanel::instance->StopCombo();
    const bool cannotDie = TutorialManager::instance || RunState::IsTrial();
    if (HP <= 0 && cannotDie) HP = 0.5f;
    CheckStateAfterDamagedCore();
    ShowHP();
    if (QuestManager::instance) QuestManager::instance->UpdatePartyHP(/*forceUpdate=*/false);
}

void Hero::Heal(float amount, bool byPotion, bool displayText, bool healLink, bool triggerOnHealAction) {
    Character::Heal(amount, byPotion, displayText, healLink, triggerOnHealAction);
    ShowHP();
    if (QuestManager::instance) QuestManager::instance->UpdatePartyHP(/*forceUpdate=*/false);
}

// --- Its death ---

void Hero::Death(bool isFall) {
    if (isDying) return;
    object->SetParent(nullptr);
    if (skillSE) engine::Destroy(skillSE);
    if (!IsMinion(*this)) {
        if (isLeader && QuestManager::instance && GameManager::IsPlaying()) QuestManager::instance->SetUpLoseRestartData();
        LeaveRelivePoint();
        if (const Ref<MageSkillDisplay> display = actionManager ? actionManager->GetComponent<MageSkillDisplay>() : nullptr) {
            Release(display->groundMagicMaster);
            Release(display->ballsMaster);
        }
    }
    Character::Death(isFall);
    if (const Ref<SummonControllerWithRemoteBomb> bombs = summonController.As<SummonControllerWithRemoteBomb>()) bombs->onDeathRemoveAll();
}

void Hero::LeaveRelivePoint() {
    if (!MapManager::instance || !MapManager::instance->mapData) return;
    const Ref<Object> point = Object::Create("RelivePoint");
    point->SetPosition(object->Position());
    point->SetRotation(object->Rotation());
    MapManager::instance->mapData->spawnPoint = point;
}

Routine Hero::DeathIEnumerator(float time) {
    co_await Seconds(time);
    PlayDeathEffect(ReferenceAssets::HeroDeathEffectKey);
}

// --- Those it has summoned share its stats and buffs ---

std::vector<Ref<Character>> Hero::Sons() const {
    std::vector<Ref<Character>> sons;
    if (!summonController) return sons;
    for (const Ref<ActionManager>& son : summonController->sons)
        if (son && son->character) sons.push_back(son->character);
    return sons;
}

void Hero::InitProperty(BuffType type, float value) {
    for (const Ref<Character>& son : Sons()) son->InitProperty(type, value);
    Character::InitProperty(type, value);
}

void Hero::AddBuffProperties(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate, bool isPuppet) {
    for (const Ref<Character>& son : Sons()) son->AddBuffProperties(buff, from, skipBasicRecalculate, /*isPuppet=*/true);
    Character::AddBuffProperties(buff, from, skipBasicRecalculate, isPuppet);
}

void Hero::TakeOff(const BuffRef& buff, int times) {
    for (const Ref<Character>& son : Sons()) son->TakeOff(buff, times);
    Character::TakeOff(buff, times);
}

void Hero::CheckBuffVisualEffect(const BuffRef& buff, bool isAdd, bool subVisualEffect) {
    for (const Ref<Character>& son : Sons()) son->CheckBuffVisualEffect(buff, isAdd, subVisualEffect);
    Character::CheckBuffVisualEffect(buff, isAdd, subVisualEffect);
}

void Hero::BuffMultipliersCalculateApply(const std::vector<BuffType>& types) {
    for (const Ref<Character>& son : Sons()) son->BuffMultipliersCalculateApply(types);
    Character::BuffMultipliersCalculateApply(types);
}

// --- Only to be looked at ---

void Hero::SetUpIdleModel() {
    Init();
    SetEnabled(false);
    const Ref<MageSkillDisplay> display = charAnim ? charAnim->GetComponent<MageSkillDisplay>() : nullptr;
    if (actionManager) engine::Destroy(actionManager);
    if (!display) return;
    if (display->ballsMaster) DestroyAtOnce(display->ballsMaster);
    engine::Destroy(display);
}

void Hero::Describe(Fields& f) {
    Character::Describe(f);
    FIELDS(defaultHairID, SPMax, SkillCount, canCastWithoutTarget, isReadyForAttack, summonController, damage);
}

}  // namespace game
