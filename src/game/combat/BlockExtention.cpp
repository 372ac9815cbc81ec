#include "game/combat/BlockExtention.h"

#include "engine/drawing/Particles.h"
#include "game/actions/ActionManager.h"
#include "game/combat/Character.h"
#include "game/control/SkillSystem.h"

namespace game {

static const std::array types = {
    &ComponentType::Register<ArroundBlock>("ArroundBlock"),   &ComponentType::Register<FaithBlock>("FaithBlock"),
    &ComponentType::Register<FriendlyBlock>("FriendlyBlock"), &ComponentType::Register<MeleeBlock>("MeleeBlock"),
    &ComponentType::Register<RangeBlock>("RangeBlock"),       &ComponentType::Register<PrefectBlock>("PrefectBlock"),
    &ComponentType::Register<SpRecoverBlock>("SpRecoverBlock"), &ComponentType::Register<UndodgableExtention>("UndodgableExtention"),
};

void BlockExtention::OnStart() {
    if (!character) character = GetComponentInParent<Character>();
    if (character) character->blockExtention.push_back(this);
    Init();
}

bool BlockExtention::SuccessChance(float, int, int) { return true; }
float BlockExtention::DamageCalulate(const Ref<Character>&, float damage, int) { return damage; }

void BlockExtention::Describe(Fields& f) {
    Component::Describe(f);
    f("character", character);
}

void ArroundBlock::Init() {
    if (character) character->shieldAngle = newAngle;
}

void ArroundBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    f("newAngle", newAngle);
}

float FaithBlock::DamageCalulate(const Ref<Character>& unit, float damage, int) {
    if (damage <= unit->HP) return damage;
    Log::Info("Block");
    return OnlyOnce ? std::max(unit->HP - 0.5f, 0.5f) : unit->HP * 0.5f;
}

void FaithBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    f("OnlyOnce", OnlyOnce);
}

bool FriendlyBlock::SuccessChance(float, int, int actionBelongs) { return actionBelongs == Side::FriendlyFire; }
bool MeleeBlock::SuccessChance(float, int damageType, int) { return damageType == DamageKind::Melee && Random::Value() >= chance; }
bool RangeBlock::SuccessChance(float, int damageType, int) { return damageType == DamageKind::Range && Random::Value() >= chance; }

void MeleeBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    f("chance", chance);
}

void RangeBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    f("chance", chance);
}

void PrefectBlock::SetPrefectBlock() {
    if (character->prefectBlock) StopRoutine(window);
    window = StartRoutine(PrefectBlockSetter());
}

Routine PrefectBlock::PrefectBlockSetter() {
    character->prefectBlock = true;
    if (character->actionManager) character->actionManager->Cast(castEffects);
    co_await Seconds(WINDOW);
    character->prefectBlock = false;
}

void PrefectBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    f("castEffects", castEffects);
}

float SpRecoverBlock::DamageCalulate(const Ref<Character>&, float damage, int) {
    if (!skillSystem) skillSystem = GetComponentInParent<SkillSystem>();
    if (skillSystem) {
        skillSystem->AddSP(addNumber);
        if (particle) particle->Play();
    }
    return damage;
}

void SpRecoverBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    f("skillSystem", skillSystem);
    f("addNumber", addNumber);
    f("particle", particle);
}

bool UndodgableExtention::SuccessChance(float, int, int) {
    if (character->shieldRadio > 0) return true;
    character->DisplayEffectMessageText("<b>SLUGGISH!</b>");
    return false;
}

} // namespace game
