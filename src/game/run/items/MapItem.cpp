// Things to pick up, without their flight to the panels.
#include "game/run/items/MapItem.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(CoinItem);
REGISTER(Loot);
REGISTER(PotionItem);
REGISTER(PassivePotionItem);

void MapItem::Init() {
    constexpr float READY_AFTER = 0.5f;  // seconds, in which it still flies
    isEaten = isReady = false;
    for (const Ref<Collider>& collider : colliders)
        if (collider) collider->SetEnabled(true);
    CancelCalls();
    CallLater(READY_AFTER, [this] { SetReady(); });
}

void MapItem::OnTriggerEnter(Collider& other) {
    const Ref<Hero> hero = other.object->GetComponent<Hero>();
    if (hero && CheckEat(hero)) EatenByHero();
}
void MapItem::OnTriggerStay(Collider& other) { OnTriggerEnter(other); }

bool MapItem::CheckEat(const Ref<Hero>& hero) { return isReady && !isEaten && !(ignoreMinion && hero.As<Minion>()); }

void MapItem::EatenByHero() { Leave(); }

void MapItem::Leave() {
    isEaten = true;
    if (PoolingManager::instance) PoolingManager::instance->HideGameObject(object);
    else Destroy(object);
}

void MapItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ignoreMinion, colliders);
}

void CoinItem::Init(std::int64_t amount) {
    coinAmount = amount;
    ++AvailableCoinCount;
    MapItem::Init();
}

void CoinItem::EatenByHero() {
    --AvailableCoinCount;
    if (QuestManager::instance) QuestManager::instance->AddInGameCoin(coinAmount);
    Leave();
}

void CoinItem::Describe(Fields& f) {
    MapItem::Describe(f);
    FIELDS(coinAmount, m_rigidbody);
}

void Loot::Init(const LootData& lootData) {
    data = lootData;
    MapItem::Init();
}

void Loot::EatenByHero() {
    if (QuestManager::instance) QuestManager::instance->AddDroppedLoot(data);
    Leave();
}

void PotionItem::EatenByHero() {
    const Ref<HeroGroup> party = InputController::instance ? InputController::instance->players : nullptr;
    if (party)
        for (const Ref<Character>& member : std::vector(party->characters))
            if (member) ApplyEffectToCharacter(member);
    Leave();
}

void PotionItem::ApplyEffectToCharacter(const Ref<Character>& target) {
    target->Heal(target->Final(BuffType::MaxHP) * healPercentage, true, true, true, true);
}

void PotionItem::Describe(Fields& f) {
    MapItem::Describe(f);
    FIELDS(healPercentage);
}

void PassivePotionItem::ApplyEffectToCharacter(const Ref<Character>& target) {
    PotionItem::ApplyEffectToCharacter(target);
    if (SPHealPercentage > 0 && target->skillSystem) target->skillSystem->AddSP(target->skillSystem->maxSP * SPHealPercentage);
    using Type = AdditionalPassiveSkill::Type;
    for (const std::shared_ptr<AdditionalPassiveSkill>& passive : std::vector(passives)) {
        passive->ItemApplyPassiveEffect(this, target);
        if (passive->type == Type::Lightning || passive->type == Type::UseSkill || passive->type == Type::Damage)
            std::erase(passives, passive);
    }
}

void PassivePotionItem::Describe(Fields& f) {
    PotionItem::Describe(f);
    FIELDS(SPHealPercentage, passiveSkill);
}

}  // namespace game
