#include "game/combat/extentions/BlockExtention.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/text/Translations.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/units/Character.h"
#include "game/control/input/SkillSystem.h"

namespace game {

REGISTER(ArroundBlock);
REGISTER(FaithBlock);
REGISTER(FriendlyBlock);
REGISTER(MeleeBlock);
REGISTER(RangeBlock);
REGISTER(PrefectBlock);
REGISTER(SpRecoverBlock);
REGISTER(UndodgableExtention);

void BlockExtention::OnStart() {
    if (!character) character = GetComponentInParent<Character>();
    if (character) character->blockExtention.push_back(this);
    Init();
}

bool BlockExtention::SuccessChance(float, DamageKind, Side) { return true; }
float BlockExtention::DamageCalulate(const Ref<Character>&, float damage, DamageKind) { return damage; }

void BlockExtention::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character);
}

void ArroundBlock::Init() {
    if (character) character->shieldAngle = newAngle;
}

void ArroundBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    FIELDS(newAngle);
}

float FaithBlock::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind) {
    if (damage <= unit->HP) return damage;
    Log::Info("Block");
    return OnlyOnce ? std::max(unit->HP - 0.5f, 0.5f) : unit->HP * 0.5f;
}

void FaithBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    FIELDS(OnlyOnce);
}

bool FriendlyBlock::SuccessChance(float, DamageKind, Side actionBelongs) { return actionBelongs == Side::FriendlyFire; }
bool MeleeBlock::SuccessChance(float, DamageKind damageType, Side) { return damageType == DamageKind::Melee && Random::Value() >= chance; }
bool RangeBlock::SuccessChance(float, DamageKind damageType, Side) { return damageType == DamageKind::Range && Random::Value() >= chance; }

void MeleeBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    FIELDS(chance);
}

void RangeBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    FIELDS(chance);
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
    FIELDS(castEffects);
}

float SpRecoverBlock::DamageCalulate(const Ref<Character>&, float damage, DamageKind) {
    if (!skillSystem) skillSystem = GetComponentInParent<SkillSystem>();
    if (skillSystem) {
        skillSystem->AddSP(addNumber);
        if (particle) particle->Play();
    }
    return damage;
}

void SpRecoverBlock::Describe(Fields& f) {
    BlockExtention::Describe(f);
    FIELDS(skillSystem, addNumber, particle);
}

bool UndodgableExtention::SuccessChance(float, DamageKind, Side) {
    if (character->shieldRadio > 0) return true;
    character->DisplayEffectMessageText("<b>" + Translations::Get("Fight_Sluggish") + "</b>");
    return false;
}

}  // namespace game
