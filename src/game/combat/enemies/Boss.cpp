#include "game/combat/enemies/Boss.h"

#include "engine/motion/Animator.h"
#include "engine/sound/Haptics.h"
#include "engine/text/Translations.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/events/records/RankingEvent.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/rooms/Room.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/Holds.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(Boss);

namespace {

bool IsPlaying() { return GameManager::instance->currGameState == GameManager::GameState::Playing; }

float RaidBonus() {
    const std::size_t difficulty = MapLevelSetting::instance->selectedLevelIndex;
    return RaidBossEvent::DifficultyBonuses[std::min(difficulty, std::size(RaidBossEvent::DifficultyBonuses) - 1)];
}

}  // namespace

void Boss::Init() {
    Enemy::Init();
    immuneTimer = NEVER;  // until its bar is set up
    HPBarBreakImmuneTimer = 0;
    if (RaidBossInGameViewController::instance) RaidBossInGameViewController::instance->StartTimer();
    else if (SendRecordToServer && QuestManager::instance) QuestManager::instance->StartRecordBossFightData(this);
}

void Boss::RandomLevel() { level = LevelManager::instance->baseEnemyLevel + extraLevel; }

void Boss::InitHpBar() {
    immuneTimer = startImmuneTime;
    HP = Final(BuffType::MaxHP);
    shouldCachedRepelPosition = true;
    const float share = damageReductInitPercentage;
    if (damageReduceTriggerLevelDivide <= 0 || level < damageReduceTriggerLevelDivide || share <= 0 || share >= 1) return;
    damageReduceTriggerHPLine = HP * damageReduceTriggerPercentage / static_cast<float>(level / damageReduceTriggerLevelDivide);
    maxReduceCount = static_cast<int>(std::ceil(1 / share)) - 1;
}

void Boss::CheckSpecialState() {
    Character::CheckSpecialState();
    if (isAlwaysImmune) return;
    if (HPBarBreakImmuneTimer > 0) HPBarBreakImmuneTimer -= Time::delta;
    if (HPBarBreakImmuneTimer <= 0) HPBarImmuning = false;
}

// --- Hits ---

bool Boss::readyToHit() const { return Character::readyToHit() && !HPBarImmuning; }

bool Boss::RefusesHit(float damage, bool ignoreImmune, bool showWord) {
    if (Enemy::RefusesHit(damage, ignoreImmune, showWord)) return true;
    if (HPBarImmuning && showWord && DisplayHPBarImmuneText) DisplayEffectMessageText("<b>" + Translations::Get("Fight_Evade") + "</b>");
    return HPBarImmuning;
}

float Boss::TakeHit(const Hit& hit) {
    const Ref<CharactorAction> before = std::exchange(currCachedAction, hit.action);
    const float dealt = Enemy::TakeHit(hit);
    currCachedAction = before;
    // Pure damage over time doesn't count as a fresh hit for the trailing part of its bar.
    if (hit.kind == DamageKind::Pure && QuestManager::instance) QuestManager::instance->oldfill -= dealt / Final(BuffType::MaxHP);
    return dealt;
}

float Boss::DamageCalculate(float damage, Side side, DamageKind type, float floatingRate, bool isCrit, bool defSuccess, bool linkDamage) {
    cachedReduceDamage = false;
    if (!IsPlaying()) return 0;
    damage = Enemy::DamageCalculate(damage, side, type, floatingRate, isCrit, defSuccess, linkDamage);
    if (currCachedAction.IsSet() && damage > 0 && damageReduceTriggerHPLine > 0) damage = DamageReduceHandle(damage, currCachedAction);
    receivedDamage += damage;
    return damage;
}

// Band k takes 1 - k * damageReductInitPercentage of what falls into it, and so do all after the last one.
float Boss::DamageReduceHandle(float damage, const Ref<CharactorAction>& action) {
    const float band = damageReduceTriggerHPLine;
    const auto factor = [this](int k) { return 1 - damageReductInitPercentage * static_cast<float>(k); };
    const float counted = ReceivedDamages.Get(action, 0);
    const float passed = std::floor(counted / band);
    if (passed >= static_cast<float>(maxReduceCount)) {
        cachedReduceDamage = true;
        return damage * factor(maxReduceCount);
    }
    ReceivedDamages[action] = counted + damage;

    int k = static_cast<int>(passed);
    float rest = damage;
    float result = 0;
    for (float room = band * static_cast<float>(k + 1) - counted; rest > 0; room = band, ++k) {
        const float part = k == maxReduceCount ? rest : std::min(room, rest);
        result += part * factor(k);
        rest -= part;
        if (k > 0) cachedReduceDamage = true;
    }
    return result;
}

void Boss::ReduceHPByDamage(float damage) {
    const float left = HPLock && QuestManager::instance ? QuestManager::instance->CurrentBossHPBarAmount() : 0;
    if (left > 0 && left < damage) damage = left + 0.1f;
    Enemy::ReduceHPByDamage(damage);
}

void Boss::DisplayDamageText(Side side, float damage, const glm::vec3& position, bool isHeal, bool isCrit, bool) {
    Enemy::DisplayDamageText(side, damage, position, isHeal, isCrit, cachedReduceDamage);
}

void Boss::CheckStateAfterDamagedCore() {
    if (RaidBossInGameViewController::instance && !isDying)
        RaidBossInGameViewController::instance->UpdateBossTakenDamage(receivedDamage * RaidBonus());
    if (HP > 0 || RunState::IsRaid()) CheckAdrenalines();
    else Death(/*isFall=*/false);
}

bool Boss::IsExecutedBy(const Ref<Character>& executer) {
    return executer->bossExecuteRate > 0 && executer->bossExecuteRate > HP / Final(BuffType::MaxHP) && !RunState::IsRaid();
}

void Boss::Heal(float amount, bool byPotion, bool displayText, bool healLink, bool) {
    Enemy::Heal(amount, byPotion, displayText, healLink, /*triggerOnHealAction=*/true);
    if (QuestManager::instance) QuestManager::instance->BossHealHandle();
}

// --- Buffs: those with an icon are shown beside its bar ---

void Boss::SetUpBuff(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool forceStack, bool skipBasicRecalculate) {
    if (!buff) return;
    const bool isRefused = isDying || ignoreBuff || (!buff->buffName.empty() && ignoreBuffNames.contains(buff->buffName));
    if (isRefused) return;
    if (!buff->buffIcon.empty() && QuestManager::instance) QuestManager::instance->DisplayBossBuff(buff, time);
    Enemy::SetUpBuff(buff, from, time, forceStack, skipBasicRecalculate);
}

void Boss::RemoveBuff(const BuffRef& buff, bool) {
    if (!buff || isDying) return;
    const bool isHeld = CheckContainBuff(buff) || StacksOf(buff);
    if (isHeld && !buff->buffIcon.empty() && QuestManager::instance) QuestManager::instance->RemoveBossBuff(buff);
    Enemy::RemoveBuff(buff, /*skipVisualRemove=*/false);
}

// --- Its death ---

Ref<EnemySpawnRoom> Boss::ItsRoom() const {
    const Ref<EnemyGroup> itsGroup = group.As<EnemyGroup>();
    return itsGroup ? itsGroup->spawnedRoom.As<EnemySpawnRoom>() : nullptr;
}

void Boss::Death(bool isFall) {
    if (isDying) return;
    if (QuestManager::instance) QuestManager::instance->ClearBossCursors(this, /*instantHide=*/false);
    Enemy::Death(isFall);
    if (const Ref<EnemySpawnRoom> room = ItsRoom(); room && isFinalForm) room->LastBossFalls();
    if (stateEffectControl) stateEffectControl->object->SetActive(true);
    if (charAnim) charAnim->Play("Death");
    if (isFinalForm && AudioManager::instance) AudioManager::instance->PlayMusic("BossDie");
    if (CameraController::instance) CameraController::instance->GlanceAt(object->Position(), deathAnimationTime + 1.2f);
    SlowMotion();
}

void Boss::SlowMotion() {
    constexpr float SLOWEST = 0.35f, SECONDS = 1.5f;
    static TimeHold time;
    const Ref<Entity> owner = GameManager::instance;  // it goes on although the boss is gone by then
    const float start = std::max(Time::scale, SLOWEST);
    deathTweens.Kill();
    deathTweens = Sequence(owner);
    time.Set(owner, start);
    const auto slowDown = [owner](float speed) {
        if (time.IsHeld()) time.Set(owner, speed);  // not in the next scene
    };
    deathTweens.Append(Tween::Value<float>(owner, start, SLOWEST, SECONDS, slowDown)).Call([] { time.Release(); }).RealTime();
}

Routine Boss::DeathIEnumerator(float time) {
    co_await Seconds(time);
    Haptics::Play(Haptics::Preset::Success);
    co_await RealSeconds(nextWaveDelay);
    if (QuestManager::instance && QuestManager::instance->isLastBoss) LeaveBossState();
    if (const Ref<EnemySpawnRoom> room = ItsRoom()) {
        while (!RunState::LivingLeader()) co_await NextFrame();  // a revive: what it gave is stored with its end
        room->RoomClear();
    }
    if (isFinalForm) PlayDeathEffect(ReferenceAssets::BossDeathEffectKey);
    else Destroy();
}

void Boss::LeaveBossState() {
    QuestManager::instance->isBossState = false;
    if (CameraController::instance) CameraController::instance->SetZoomOutEffect(/*isZoomOut=*/false, 0.1f);
    if (!AudioManager::instance) return;
    AudioManager::Stop("Boss");
    if (!LevelManager::instance->isLastLevel) AudioManager::instance->StartLevelMusic();
}

// --- For tools ---

void Boss::ReplaceUpper() {
    for (const Ref<Enemy>& other : object->GetComponents<Enemy>()) {
        if (other == Ref<Enemy>(this)) continue;
        modelTrans = other->modelTrans;
        selfBaseProperties.CopyPropertyContainer(other->selfBaseProperties);
        actionManager = other->actionManager;
        shieldAngle = other->shieldAngle;
        HP = other->HP;
        charAnim = other->charAnim;
        spawnParticlePrefab = other->spawnParticlePrefab;
        deathAnimationTime = other->deathAnimationTime;
        willDropItemWhenDeath = other->willDropItemWhenDeath;
        randomSize = other->randomSize;
        stateEffectControl = other->stateEffectControl;
        OnCreate();
        return;
    }
}

void Boss::Describe(Fields& f) {
    Enemy::Describe(f);
    FIELDS(SendRecordToServer, HideCursor, startImmuneTime, damageReduceTriggerPercentage, damageReduceTriggerLevelDivide,
           damageReductInitPercentage, isFinalForm, nextWaveDelay, HPLock, HPBarBreakImmuneTime, DisplayHPBarImmuneText, zooming);
    CALLS(ReplaceUpper);
}

}  // namespace game
