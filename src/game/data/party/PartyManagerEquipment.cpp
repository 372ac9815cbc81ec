// What the leading hero's equipment gives: to the hero itself, and to the title's stat panel.
#include "engine/text/Texts.h"
#include "engine/views/layout/Canvas.h"
#include "game/actions/core/ActionSituation.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/rules/Slots.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

namespace {

void Merge(ConditionalBuffs& into, const ConditionalBuffs& from) {
    for (const auto& [situation, buffs] : from) {
        auto& list = into[situation];
        list.insert(list.end(), buffs.begin(), buffs.end());
    }
}

void ReloadHeroView() {
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    if (title && title->HeroViewCanvas && title->HeroViewCanvas->Enabled() && HeroViewController::instance)
        HeroViewController::instance->Reload(/*currPage=*/true);
}

// One stat of a buff in a layer. The SP rate multiplies, all others add up.
void AddStat(Buff& primary, Buff& layer, BuffType type, float value, float factor) {
    if (type == BuffType::SPRate) primary.SetTypeValue(type, (value + 1) * primary.GetTypeValue(type));
    else layer.AddTypeValue(type, factor * value);
}

}  // namespace

void PartyManager::ClearPanel() {
    for (auto* layer : {&TitleViewDisplayCalPrimary, &TitleViewDisplayCalSecondary, &TitleViewDisplayCalFinal})
        *layer = std::make_shared<Buff>();
}

void PartyManager::InitEquipmentBuff() {
    ClearPanel();
    conditionalAddBuffs.clear();
    oppositeConditionalAddBuffs.clear();

    std::vector<std::shared_ptr<Equipment>> worn;
    const PlayerSaveData::Equippings items = Save().TryGetEquippings(Save().h_leader);
    for (std::size_t slot = 0; slot < items.size(); ++slot) {
        const auto item = Save().eq_equipments.Get(items[slot]);
        if (!item) continue;
        Log::Info(Format("{0} InitEquipmentBuff get equip id {1}, equipments has ?True", slot, items[slot]));
        worn.push_back(item);
    }
    InitWornItems(worn, /*withConditions=*/true);
    if (Wearer()) {
        ApplySkins();
        SpawnedHero->BuffMultipliersCalculate();
    }
    if (TitleViewMenuManager::instance) {
        ReCalculateDisplayBuff();
        ReloadHeroView();
    } else if (SpawnedHero) {
        RecalculateSpawnedHero();
    }
}

Ref<Hero> PartyManager::Wearer() const {
    const bool isOther = SpawnedHero && TitleViewMenuManager::instance && SpawnedHero->ID != Save().h_leader;
    return isOther ? nullptr : SpawnedHero;
}

void PartyManager::InitEquipmentBuff(const std::vector<std::shared_ptr<Equipment>>& equipping) {
    if (equipping.empty()) return;
    InitWornItems(equipping, /*withConditions=*/false);
    if (TitleViewMenuManager::instance) return ReloadHeroView();
    for (const BuffType type :
         {BuffType::Armour, BuffType::Attack, BuffType::Defense, BuffType::MaxHP, BuffType::Repel, BuffType::SkillPower})
        if (SpawnedHero) SpawnedHero->ReCalculateBuff(type);
}

void PartyManager::InitWornItems(const std::vector<std::shared_ptr<Equipment>>& items, bool withConditions) {
    TitleViewDisplayCal.clear();
    TitleViewDisplaySecondaryCal.clear();
    heroEquipmentProperties.Clear();
    if (InputController::instance && InputController::instance->players) InputController::instance->players->groupReviveBuff = 1;

    std::vector<std::shared_ptr<EquipmentSet>> sets;
    for (const std::shared_ptr<Equipment>& item : items) {
        if (!item || !item->DataTree()) continue;
        item->Init(/*isEquip=*/true);
        for (const BuffType type : {BuffType::Attack, BuffType::MaxHP, BuffType::Defense})
            heroEquipmentProperties.AddTypeValue(type, item->baseProperties.GetTypeValue(type));
        const auto set = item->EquipmentSet();
        if (set && std::ranges::find(sets, set) == sets.end()) sets.push_back(set);
        if (!withConditions) continue;
        Merge(conditionalAddBuffs, item->conditionalAddBuffs);
        Merge(oppositeConditionalAddBuffs, item->oppositeConditionalAddBuffs);
    }
    for (const std::shared_ptr<EquipmentSet>& set : sets) {
        int number = 0;
        for (const auto& ability : set->GetAvailableSetAbilities()) {
            if (ability->buffScript && ability->buffScript->buff && ability->buffScript->buff->buffName.empty())
                ability->buffScript->buff->buffName = Format("EquipmentSetBuff_{0}_{1}", set->ID, number);
            ability->ApplyEquipmentBuff(Wearer());
            ++number;
        }
    }
}

void PartyManager::ApplySkins() {
    const std::vector<int> skins = Save().eq_skinSetting.Get(SpawnedHero->ID);
    for (int slot = 0; slot < std::min<int>(Slots::FACE, static_cast<int>(skins.size())); ++slot) {
        const int skin = skins[static_cast<std::size_t>(slot)];
        if (skin <= 0) continue;
        if (const auto& definition = equipmentDatabase->data[skin]) definition->ApplySkin(SpawnedHero);
    }
    const Ref<HeroEquipmentPos> places = SpawnedHero->GetComponentInChildren<HeroEquipmentPos>();
    if (places && skins.size() > Slots::FACE) places->DrawFaceSkin(skins[Slots::FACE]);
}

void PartyManager::RecalculateSpawnedHero() {
    std::vector<BuffType> types;
    const auto collect = [&types](const std::vector<std::shared_ptr<BuffProperty>>& entries) {
        for (const std::shared_ptr<BuffProperty>& entry : entries)
            if (std::ranges::find(types, entry->buffType) == types.end()) types.push_back(entry->buffType);
    };
    collect(SpawnedHero->selfPrimaryBuff.properties);
    collect(SpawnedHero->selfSecondaryBuff.properties);
    collect(SpawnedHero->selfIndependentBuff.properties);
    if (SpawnedHero->group) {
        collect(SpawnedHero->group->buffProperties.properties);
        collect(SpawnedHero->group->buffIndependentProperties.properties);
    }
    for (const BuffType type : types) SpawnedHero->ReCalculateBuff(type);
}

// --- The stat panel ---

void PartyManager::ReCalculateDisplayBuff() {
    const int heroID = HeroViewController::instance ? HeroViewController::instance->currID : Save().h_leader;
    const auto& hero = heroDatabase->datas[heroID];
    if (!hero || !Save().h_heroLevels.contains(heroID)) return;
    ClearPanel();
    Buff& base = *TitleViewDisplayCalBase;
    Buff& primary = *TitleViewDisplayCalPrimary;
    Buff& secondary = *TitleViewDisplayCalSecondary;

    const int level = Save().h_heroLevels.at(heroID), playerLevel = Save().pl_playerLevel;
    base.SetTypeValue(BuffType::MaxHP, UpgradeManager::CalculateHeroHP(*hero, level, playerLevel, /*noEquip=*/true, /*forDisplay=*/true));
    base.SetTypeValue(BuffType::Attack,
                      UpgradeManager::CalculateHeroAttack(*hero, level, playerLevel, /*noEquip=*/true, /*forDisplay=*/true));
    base.SetTypeValue(BuffType::Defense, hero->Stats.GetTypeValue(BuffType::Defense));
    base.SetTypeValue(BuffType::Crit, 0.05f);
    base.SetTypeValue(BuffType::CritDamage, 1.75f);
    base.SetTypeValue(BuffType::MovingSpeed, 0);
    base.SetTypeValue(BuffType::SPRate, 1);
    base.SetTypeValue(BuffType::SkillPower, 1);
    base.SetTypeValue(BuffType::ActionSpeed, 1);
    base.SetTypeValue(BuffType::MovingSpeedMultiplyAttack, 0);
    for (Buff* layer : {&primary, &secondary})
        if (!layer->IsContainBuffType(BuffType::SPRate)) layer->SetTypeValue(BuffType::SPRate, 1);

    const auto add = [&](Buff& buff) {
        for (const std::shared_ptr<BuffProperty>& entry : buff.properties) AddStat(primary, primary, entry->buffType, entry->amount, 1);
    };
    for (const std::shared_ptr<Buff>& buff : TitleViewDisplayCal) add(*buff);
    const auto addConditional = [&](const ConditionalBuffs& conditional, bool whenFulfilled) {
        for (const auto& [situation, buffs] : conditional) {
            if (situation->conditionStatusTarget != ActionSituation::ConditionStatusTarget::BuffPercentage) continue;
            if (situation->CheckFulfillCondition(primary.GetTypeValue(situation->conditionStatusBuffType)) != whenFulfilled) continue;
            for (const auto& script : buffs)
                if (script->buff) add(*script->buff);
        }
    };
    addConditional(conditionalAddBuffs, /*whenFulfilled=*/true);
    addConditional(oppositeConditionalAddBuffs, /*whenFulfilled=*/false);
    AddScaledBuffs(base, primary, secondary);
    FinishPanel();
}

// Buffs whose amounts grow with another stat.
void PartyManager::AddScaledBuffs(Buff& base, Buff& primary, Buff& secondary) {
    for (const std::shared_ptr<Buff>& buff : TitleViewDisplaySecondaryCal) {
        const BuffType source = Buff::MultiplierToBuffType(buff->buffMultiplier);
        float factor = source == BuffType::None ? 1 : primary.GetTypeValue(source);
        if (buff->buffMultiplier == BuffMultiplier::Defense) factor += base.GetTypeValue(BuffType::Defense);
        for (const std::shared_ptr<BuffProperty>& entry : buff->properties)
            AddStat(primary, secondary, entry->buffType, entry->amount, factor * buff->GetMultiplierConvention());
    }
}

void PartyManager::FinishPanel() {
    for (const std::shared_ptr<BuffProperty>& entry : TitleViewDisplayCalBase->properties) {
        const BuffType type = entry->buffType;
        const float base = entry->amount, primary = TitleViewDisplayCalPrimary->GetTypeValue(type),
                    secondary = TitleViewDisplayCalSecondary->GetTypeValue(type);
        const float worn = heroEquipmentProperties.GetTypeValue(type);
        float shown = base + primary + secondary;
        if (type == BuffType::Attack) shown = (base + worn * DISPLAY_ATK_MULTIPLIER) * (primary + 1 + secondary);
        else if (type == BuffType::MaxHP) shown = (base + worn * DISPLAY_HP_MULTIPLIER) * (primary + 1 + secondary);
        else if (type == BuffType::Defense) shown = base + worn + primary + secondary;
        else if (type == BuffType::SPRate) shown = base * primary * secondary;
        TitleViewDisplayCalFinal->SetTypeValue(type, shown);
    }
}

}  // namespace game
