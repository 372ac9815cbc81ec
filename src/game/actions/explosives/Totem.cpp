#include "game/actions/explosives/Totem.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/summons/SummonSpell.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/input/InputController.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(Totem);
REGISTER(ActivateTotem);
REGISTER(TotemTaunt);

void Totem::OnCreate() {
    Projectile::OnCreate();
    authoredBuff = buff;
}

void Totem::Init(const Ref<CharactorAction>& action) {
    constexpr int PARTY = CharactorAction::PARTY_MASK, ENEMIES = CharactorAction::ENEMY_MASK;
    characterAction = action;
    actionBelongs = action->actionBelongs;
    const bool isForParty = (actionBelongs > Side::Enemy) != buffAddToOpponent;
    detectLayer = actionBelongs == Side::FriendlyFire ? PARTY | ENEMIES : isForParty ? PARTY : ENEMIES;
    LeaveOwner();
    Owner()->totems.push_back(this);

    const Ref<SummonSpell> spell = action.As<SummonSpell>();
    const Ref<ActivateTotem> activation = action.As<ActivateTotem>();
    TakeBuff(spell ? spell->overrideTotemBuff : activation ? activation->overrideTotemBuff : nullptr);
    if (activation) {
        usePooling = false;
        object->SetActive(true);
    }
    ResetRemainTime(spell ? spell->additionalTotemTime : 0);
}

void Totem::TakeBuff(const std::shared_ptr<Buff>& stronger) {
    buff = stronger && !stronger->properties.empty() ? stronger : authoredBuff;
    if (!buff) return;
    buff->Init();
    if (buff->buffName.empty()) buff->buffName = "TotemBuff_" + object->name;
}

void Totem::ResetRemainTime(float additionalTotemTime) { calculateRemainTime = Time::now + remainTime + additionalTotemTime; }

// --- Who is inside ---

Ref<Character> Totem::UnitOf(Collider& other) const {
    return 1 << other.object->layer & detectLayer ? other.GetComponentInParent<Character>() : nullptr;
}

void Totem::OnTriggerEnter(Collider& other) {
    const Ref<Character> unit = UnitOf(other);
    if (!unit || !buff || (excludeSelf && unit == Owner()) || (ignoreBoss && unit.As<Boss>())) return;
    if (buffedCharParts[unit]++ == 0) unit->SetUpBuff(buff, characterAction, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false);
}

void Totem::OnTriggerExit(Collider& other) {
    const Ref<Character> unit = UnitOf(other);
    if (!buffedCharParts.contains(unit) || --buffedCharParts[unit] > 0) return;
    buffedCharParts.erase(unit);
    Release(unit, buffRemainTimeAfterExit);
}

void Totem::GiveAgain(Character& unit, const std::string& buffName) {
    constexpr int TOTEM_MASK = 1 << 23;
    constexpr float REACH = 1;  // metres
    for (const Ref<Collider>& collider : Physics::OverlapSphere(unit.object->Position(), REACH, TOTEM_MASK)) {
        const Ref<Totem> zone = collider->GetComponentInParent<Totem>();
        const bool isInside = zone && zone->buffedCharParts.contains(&unit);
        if (isInside && zone->buff->buffName == buffName && !unit.CheckContainBuff(zone->buff))
            unit.SetUpBuff(zone->buff, zone->characterAction, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false);
    }
}

void Totem::Release(const Ref<Character>& unit, float secondsLeft) {
    if (!unit || !unit->CheckContainBuff(buff)) return;
    unit->RemoveBuff(buff, /*skipVisualRemove=*/false);
    GiveAgain(*unit, buff->buffName);  // another zone's, which this one had kept off
    if (secondsLeft > 0) unit->SetUpBuff(buff, characterAction, secondsLeft, /*forceStack=*/false, /*skipBasicRecalculate=*/false);
}

void Totem::ReleaseAll(float secondsLeft) {
    for (const auto& [unit, parts] : std::exchange(buffedCharParts, {})) Release(unit, secondsLeft);
}

// --- Its end ---

void Totem::OnUpdate() {
    if (!activeForever && characterAction.IsSet() && !ActionUtility::IsAhead(calculateRemainTime)) End();
}

Routine Totem::HideSelf() {
    while (ActionUtility::IsAhead(calculateRemainTime)) co_await NextFrame();
    End();
}

void Totem::End() {
    TakeFromPool(destroyFXPrefab, object->Position());
    Hide();
}

void Totem::Hide() {
    ReleaseAll(buffRemainTimeAfterExit);
    LeaveOwner();
    if (usePooling) Projectile::Hide();
    else object->SetActive(false);
}

void Totem::LeaveOwner() {
    if (characterAction.IsReadable() && Owner()) std::erase(Owner()->totems, Ref<Totem>(this));
}

void Totem::OnDestroy() {
    ReleaseAll(buffRemainTimeAfterExit);
    LeaveOwner();
}

void Totem::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(remainTime, activeForever, buff, buffRemainTimeAfterExit, buffAddToOpponent, ignoreBoss, excludeSelf, usePooling,
           destroyFXPrefab);
}

// --- ActivateTotem ---

void ActivateTotem::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    totem->Init(this);
}

void ActivateTotem::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(totem, overrideTotemBuff);
}

// --- TotemTaunt ---

void TotemTaunt::OnEnable() {
    if (m_character) m_character->isDying = false;
    ResetRemainTime(0);
}

void TotemTaunt::ResetRemainTime(float additionalTotemTime) {
    RefreshRemainTime();
    Totem::ResetRemainTime(additionalTotemTime + additionalRemainTime);
}

void TotemTaunt::RefreshRemainTime() {
    additionalRemainTime = 0;
    TauntTimer = Time::now;
    const Ref<Character> hero = InputController::Leader();
    const Ref<CharactorAction> extension =
        hero ? hero->actionManager->HasActionInAddedAction("EquipmentAddSkill_TauntTotemExtend") : nullptr;
    if (!extension) return;
    for (const auto& added : hero->actionManager->AddedActions)
        if (added->action && added->action->object->name == extension->object->name) additionalRemainTime += added->action->actionRange;
}

void TotemTaunt::OnTriggerEnter(Collider& other) {
    Totem::OnTriggerEnter(other);
    if (!(1 << other.object->layer & m_detectLayer)) return;
    if (const Ref<Character> unit = other.GetComponentInParent<Character>()) TauntTarget(unit);
}

void TotemTaunt::TauntTarget(const Ref<Character>& unit) {
    if (!std::ranges::count(TauntedCharacter, unit)) TauntedCharacter.push_back(unit);
    unit->currTarget = m_character;
}

void TotemTaunt::Taunt() {
    std::erase(TauntedCharacter, nullptr);
    for (const Ref<Character>& unit : TauntedCharacter) unit->currTarget = m_character;
}

void TotemTaunt::OnUpdate() {
    if (GameManager::instance->currGameState == GameManager::GameState::GameLoad) calculateRemainTime = 0;
    if (!ActionUtility::IsAhead(TauntTimer + TauntInterval)) {
        Taunt();
        TauntTimer = Time::now;
    }
    if (!activeForever && !ActionUtility::IsAhead(calculateRemainTime)) DestroySelf();
}

void TotemTaunt::Hide() {
    ReleaseAll(0);
    for (const Ref<Character>& unit : std::exchange(TauntedCharacter, {}))
        if (unit) unit->currTarget = nullptr;
    if (DeathAsMinion) {
        usePooling = false;  // it goes with its stand-in
        m_character->Death(/*isFall=*/false);
    } else {
        m_character->isDying = true;
        ReturnToPool(m_character->object);
    }
    Totem::Hide();
}

void TotemTaunt::Describe(Fields& f) {
    Totem::Describe(f);
    FIELDS(m_character, m_detectLayer, DeathAsMinion, TauntInterval);
}

}  // namespace game
