#include "game/combat/extentions/DamageReductionShield.h"

#include "engine/drawing/renderers/Particles.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(DamageReductionShield);

namespace {

const std::vector<Ref<Character>> NOBODY;

const std::vector<Ref<Character>>& Party() {
    const HeroGroup* party = InputController::instance ? InputController::instance->players.Get() : nullptr;
    return party ? party->characters : NOBODY;
}

}  // namespace

void DamageReductionShield::OnCreate() {
    if (!character) character = GetComponentInParent<Character>();
    if (character && !skillFrom) skillFrom = character;
}

void DamageReductionShield::OnStart() {
    if (TitleViewMenuManager::instance && character && character->object != object) object->SetActive(false);
    else if (character && character->actionManager) Init();
}

void DamageReductionShield::OnDestroy() { existBuff.TakeBack(); }

void DamageReductionShield::Init() {
    if (ShieldName.empty()) ShieldName = "ReductionShield_" + character->object->name;
    if (ExistBuff) {
        BuffHandOut::Name(*ExistBuff->buff, "ReductionShieldExistBuff_", character);
        ExistBuff->buff->Init();
    }
    if (character != skillFrom) {  // a copy
        SetUpShield();
        return;
    }
    std::vector<Ref<DamageReductionShield>>& given = character->damageReductionShieldOrigin;
    if (std::find(given.begin(), given.end(), Ref<DamageReductionShield>(this)) == given.end()) given.push_back(this);
    switch (addExtentionTarget) {
        case AddExtentionTarget::Self: SetUpShield(); break;
        case AddExtentionTarget::Hero:
            if (PartyManager::instance->SpawnedHero) {
                const Ref<Character> hero = PartyManager::instance->SpawnedHero;
                addedCharacters[hero] = AddExtension(hero);
            }
            break;
        case AddExtentionTarget::Party:
            for (const Ref<Character>& member : std::vector(Party()))
                if (member) addedCharacters[member] = AddExtension(member);
            break;
    }
}

bool DamageReductionShield::IsStanding() const {
    const std::vector<Ref<DamageReductionShield>>& all = character->damageReductionShield;
    return std::any_of(all.begin(), all.end(), [this](const auto& shield) { return shield.Get() == this; });
}

void DamageReductionShield::SetUpShield() {
    if (ShieldName.empty()) {
        Init();
        return;
    }
    if (IsStanding()) return;
    character->damageReductionShield.push_back(this);
    if (shieldParticle) shieldParticle->Play();
    if (ExistBuff) AddExistBuff();
    OnSetUp.Invoke();
}

Ref<DamageReductionShield> DamageReductionShield::AddExtension(const Ref<Character>& target) {
    for (const Ref<DamageReductionShield>& shield : std::vector(target->damageReductionShield))
        if (shield && shield->ShieldName == ShieldName) {
            shield->Init();
            return shield;
        }
    const Ref<DamageReductionShield> copy = target->object->AddComponent<DamageReductionShield>();
    CopyDataTo(*copy);
    if (shieldParticle) copy->shieldParticle = Instantiate(shieldParticle->object, target->object)->GetComponent<Particles>();
    return copy;
}

void DamageReductionShield::CopyDataTo(DamageReductionShield& copy) const {
    copy.ShieldName = ShieldName;
    copy.ActivateWhenDamageGreaterThan = ActivateWhenDamageGreaterThan;
    copy.ReductionPercentage = ReductionPercentage;
    copy.haveRedeuctionLimit = haveRedeuctionLimit;
    copy.LimitDependsOnCharacter = LimitDependsOnCharacter;
    copy.LimitDependsOnProperty = LimitDependsOnProperty;
    copy.LimitPercentage = LimitPercentage;
    copy.RecoverValue = RecoverValue;
    copy.ExistBuff = ExistBuff;
    copy.OnSetUp = OnSetUp;
    copy.OnBreak = OnBreak;
    copy.skillFrom = character;
}

void DamageReductionShield::AddExistBuff() { existBuff.Give(*ExistBuff, ExistBuff->buff, character, 0, /*asGroupBuff=*/true); }

float DamageReductionShield::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind, bool) {
    float cut = ReductionPercentage * damage;
    if (haveRedeuctionLimit) {
        Ref<Character> measure;
        if (LimitDependsOnCharacter == ReductionLimitDependsOnCharacter::Giver) measure = skillFrom;
        if (LimitDependsOnCharacter == ReductionLimitDependsOnCharacter::Receiver) measure = unit;
        if (LimitDependsOnCharacter == ReductionLimitDependsOnCharacter::Hero && !Party().empty()) measure = Party().front();
        if (measure.IsSet()) cut = std::min(cut, measure->Final(LimitDependsOnProperty) * LimitPercentage);
    }
    RemoveShield();
    return damage - cut;
}

void DamageReductionShield::RemoveShield() {
    if (!IsStanding()) return;
    OnBreak.Invoke();
    if (shieldParticle) shieldParticle->StopAndClear();
    existBuff.TakeBack();
    std::erase(character->damageReductionShield, Ref<DamageReductionShield>(this));
    StartRoutine(HealAfterDamage());
}

Routine DamageReductionShield::HealAfterDamage() {
    co_await Seconds(0.2);
    if (!skillFrom || !skillFrom->group || RecoverValue == 0) co_return;
    const float amount = skillFrom->Final(BuffType::Attack) * RecoverValue;
    const std::vector<Ref<Character>> members = skillFrom->group->characters;
    for (const Ref<Character>& member : members)
        if (member) member->Heal(amount, /*byPotion=*/false, /*displayText=*/true, /*healLink=*/true, /*triggerOnHealAction=*/true);
}

void DamageReductionShield::RemoveExtention() {
    const OrderedMap<Ref<Character>, Ref<DamageReductionShield>> copies = std::exchange(addedCharacters, {});
    for (const auto& [unit, copy] : copies) {
        if (!unit || !copy) continue;
        copy->existBuff.TakeBack();
        if (copy->shieldParticle && copy->shieldParticle != shieldParticle)
            Destroy(copy->shieldParticle->object);  // each copy brings its own
        std::erase(unit->damageReductionShield, copy);
        Destroy(Ref<Component>(copy));
    }
}

void DamageReductionShield::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, ShieldName, shieldParticle, ReductionPercentage, addExtentionTarget, ActivateWhenDamageGreaterThan,
           haveRedeuctionLimit, LimitDependsOnCharacter, LimitDependsOnProperty, LimitPercentage, ExistBuff, RecoverValue, OnSetUp,
           OnBreak);
}

}  // namespace game
