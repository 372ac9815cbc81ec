#include "game/combat/AdditionalPassiveSkill.h"

#include "game/combat/Buff.h"
#include "game/combat/EnumNames.h"

namespace game {

bool AdditionalPassiveSkill::IsTriggerByAttack() const {
    switch (type) {
        case Type::ApplyDebuff:
        case Type::Lightning:
        case Type::UseSkill:
        case Type::Stun:
        case Type::TeamHeal:
        case Type::Damage:
        case Type::TeamHealByAtkValue: return true;
        default: return false;
    }
}

std::shared_ptr<AdditionalPassiveSkill> AdditionalPassiveSkill::WithOwnBuff(std::shared_ptr<AdditionalPassiveSkill> copy) const {
    copy->key.clear();
    if (appliedDebuff) copy->appliedDebuff = Buff::DeepCopyBuff(*appliedDebuff);
    return copy;
}

std::shared_ptr<AdditionalPassiveSkill> AdditionalPassiveSkill::Clone() const {
    return WithOwnBuff(std::make_shared<AdditionalPassiveSkill>(*this));
}

void AdditionalPassiveSkill::Describe(Fields& f) {
    f("type", type);
    f("passivePercentage", passivePercentage);
    f("effectTime", effectTime);
    f("effectValue", effectValue);
    f("secondEffectValue", secondEffectValue);
    f("referenceToHeroStatus", referenceToHeroStatus);
    f("BossImmune", BossImmune);
    f("AdrenalineTeamBuff", AdrenalineTeamBuff);
    f("appliedDebuff", appliedDebuff);
    f("gameObjectApply", gameObjectApply);
}

std::shared_ptr<AdditionalPassiveSkill> AdditionalPassiveSkill::MakeFor(const Value& written) {
    if (written.Find("targetBuff")) return std::make_shared<BuffCounterPassiveSkill>();
    return std::make_shared<AdditionalPassiveSkill>();
}

std::shared_ptr<AdditionalPassiveSkill> BuffCounterPassiveSkill::Clone() const {
    return WithOwnBuff(std::make_shared<BuffCounterPassiveSkill>(*this));
}

void BuffCounterPassiveSkill::Describe(Fields& f) {
    AdditionalPassiveSkill::Describe(f);
    f("targetType", targetType);
    f("targetBuff", targetBuff);
    f("onlyIsSkill", onlyIsSkill);
}

bool EnumFromText(std::string_view text, AdditionalPassiveSkill::Type& value) {
    constexpr std::array<std::string_view, 15> NAMES = {
        "None", "SlideMove", "Adrenaline", "Execute", "MoneyAttack", "ApplyDebuff", "Lightning", "UseSkill", "Stun", "inLove",
        "GameObjectBuff", "TeamHeal", "Damage", "SPLargerApplyBuff", "TeamHealByAtkValue"};
    return FindName(NAMES, text, value);
}

bool EnumFromText(std::string_view text, BuffCounterPassiveSkill::TargetType& value) {
    return FindName(std::array<std::string_view, 3>{"Target", "Myself", "Ally"}, text, value);
}

} // namespace game
