#include "game/combat/buffs/AdditionalPassiveSkill.h"

#include "game/combat/buffs/Buff.h"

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
    if (!appliedDebuff) return copy;
    copy->appliedDebuff = Buff::DeepCopyBuff(*appliedDebuff);
    copy->appliedDebuff->buffIcon = appliedDebuff->buffIcon;  // of a minion's own one, too
    return copy;
}

std::shared_ptr<AdditionalPassiveSkill> AdditionalPassiveSkill::Clone() const {
    return WithOwnBuff(std::make_shared<AdditionalPassiveSkill>(*this));
}

void AdditionalPassiveSkill::Describe(Fields& f) {
    FIELDS(type, passivePercentage, effectTime, effectValue, secondEffectValue, referenceToHeroStatus, BossImmune, AdrenalineTeamBuff,
           appliedDebuff, gameObjectApply);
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
    FIELDS(targetType, targetBuff, onlyIsSkill);
}

}  // namespace game
