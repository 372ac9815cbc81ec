#include "game/run/traps/Trap.h"

#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Enemy.h"
#include "game/run/levels/LevelManager.h"

namespace game {

REGISTER(Trap);

void Trap::Init() {
    isActived = false;
    const auto level = static_cast<float>(LevelManager::instance ? LevelManager::instance->baseEnemyLevel : 1);
    damage = attack * (1 + 0.127f * level + 0.25f * 0.0187f * level * level);
    PreparePassive(passiveSkillforHero);
    PreparePassive(passiveSkillforEnemy);
}

void Trap::PreparePassive(const PassiveRef& passive) const {
    if (!passive || passive->type != AdditionalPassiveSkill::Type::ApplyDebuff) return;
    Buff& debuff = *passive->appliedDebuff;
    if (debuff.buffName.empty()) debuff.buffName = "TrapBuff_" + object->name;
    debuff.Init();
}

static std::vector<Trap::PassiveRef> RollTrapPassive(const Trap::PassiveRef& passive) {
    if (passive && passive->passivePercentage > 0 && passive->passivePercentage >= Random::Value()) return {passive};
    return {};
}

void Trap::CheckTriggeredPassive() {
    passivesforHero = RollTrapPassive(passiveSkillforHero);
    passivesforEnemy = RollTrapPassive(passiveSkillforEnemy);
}

void Trap::ApplyPassives(const Ref<Character>& target) {
    ApplyingPassivesList(target.As<Enemy>() ? passivesforEnemy : passivesforHero, target);
}

void Trap::ApplyingPassivesList(std::vector<PassiveRef>& passives, const Ref<Character>& target) const {
    using Type = AdditionalPassiveSkill::Type;
    for (const PassiveRef& passive : std::vector(passives)) {
        passive->Trigger(damage, target);
        if (passive->type == Type::Lightning || passive->type == Type::UseSkill) std::erase(passives, passive);
    }
}

void Trap::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(attack, repel, modelTrans, passiveSkillforHero, passiveSkillforEnemy, isActived);
    f("auto", isAuto);
}

}  // namespace game
