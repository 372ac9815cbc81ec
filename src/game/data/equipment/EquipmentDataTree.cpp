#include "game/data/equipment/EquipmentDataTree.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/combat/buffs/Buff.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/equipment/EquipmentAbilityDatabase.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

namespace {

std::string Green(const std::string& number) { return "<color=#00FF00>" + number + "</color>"; }

std::string Percent(float value) { return ToText(value * 100, "0.#######"); }

std::string Hex(const glm::vec4& colour) {
    constexpr std::string_view DIGITS = "0123456789ABCDEF";
    std::string text;
    for (int i = 0; i < 3; ++i) {
        const auto part = static_cast<std::size_t>(std::clamp(RoundToInt(colour[i] * 255), 0, 255));
        text += {DIGITS[part / 16], DIGITS[part % 16]};
    }
    return text;
}

std::string RarityColour(int i, int rare) {
    if (rare < i) return "666666";
    const auto& colours = ReferenceAssets::instance ? ReferenceAssets::instance->EquipmentRareColors : std::vector<glm::vec4>();
    return i < static_cast<int>(colours.size()) ? Hex(colours[static_cast<std::size_t>(i)]) : "FFFFFF";
}

std::string UnlockNote(int i, int rare) {
    if (rare >= i) return {};
    return Format(Translations::Get("UnlockByRarity"), Translations::Get("Rarity_" + NameOf(static_cast<Equipment::Rare>(i))));
}

std::string Join(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) text += (&line == &lines.front() ? "" : "\n") + line;
    return text;
}

}  // namespace

std::string HeroTerm(int heroID) {
    const auto hero = PartyManager::instance->heroDatabase->datas[heroID];
    return hero ? Translations::Get("C_" + hero->Name) : std::string();
}

std::string HeroNote(const AbilityScriptableObject& ability) {
    return ability.heroID > 0 ? " " + Format(Translations::Get("Equ_OnlyEquipBy"), HeroTerm(ability.heroID)) : std::string();
}

// --- Texts ---

std::string EquipmentDataTree::AbilityDescription(int i, int level, int rare) const {
    return AbilityDescription(i >= 0 && i < static_cast<int>(abilities.size()) ? abilities[static_cast<std::size_t>(i)] : nullptr, level,
                              rare);
}

std::string EquipmentDataTree::AbilityDescription(const std::shared_ptr<AbilityScriptableObject>& ability, int level, int rare) const {
    if (!ability) return Translations::Get("None");
    if (ability->type == AbilityScriptableObject::Type::Buff && ability->buffScript && ability->buffScript->buff) {
        Buff& buff = *ability->buffScript->buff;
        if (!buff.IsInited()) buff.Init();
        if (buff.equipmentBuff && buff.properties.size() == 1) {
            const std::string line =
                GetSingleBuffAbilityDescription(buff, buff.properties.front()->buffType, level, rare, ability->buffScript->isTeamBuff);
            if (!line.empty()) return line;
        }
    }
    return ability->GetTranslatedDesc(/*inEquipment=*/true, /*highlight=*/true);
}

std::string EquipmentDataTree::GetSingleBuffAbilityDescription(Buff& buff, BuffType type, int level, int rare, bool isTeamBuff) const {
    const float value = buff.GetTypeValue(type);
    const auto scaled = [&] {
        return ToText(RoundToInt(
            Equipment::CalculateValue(type, value, level, static_cast<Equipment::Rare>(rare), GachaEquipmentBonus, /*forDisplay=*/true)));
    };
    const auto line = [](const std::string& term, const std::string& number) { return Format(Translations::Get(term), Green(number)); };
    switch (type) {
        case BuffType::Attack: return line("Equ_AddAtk_DES", scaled());
        case BuffType::MaxHP: return line("Equ_AddHP_DES", scaled());
        case BuffType::Defense: return line("Equ_AddDef_DES", Percent(value));
        case BuffType::ActionSpeed: return line("Equ_AddActSpd_DES", Percent(value));
        case BuffType::MeleeAttackReceiveRate:
            return line(isTeamBuff ? "Abi_WeaponAbi_MeleeAttackReceiveRateSmall_Team_DES" : "Abi_WeaponAbi_MeleeAttackReceiveRateBig_DES",
                        Percent(value) + "%");
        case BuffType::RangeAttackReceiveRate:
            return line(isTeamBuff ? "Abi_WeaponAbi_RangeAttackReceiveRateSmall_Team_DES" : "Abi_WeaponAbi_RangeAttackReceiveRateBig_DES",
                        Percent(value) + "%");
        default: return {};
    }
}

std::string EquipmentDataTree::GetAbilityDescriptions(int level, int rare) const {
    std::vector<std::string> lines;
    if (baseBuff) {
        baseBuff->Init();
        for (const std::shared_ptr<BuffProperty>& entry : baseBuff->properties) {
            const std::string line = GetSingleBuffAbilityDescription(*baseBuff, entry->buffType, level, rare, /*isTeamBuff=*/false);
            if (!line.empty()) lines.push_back(line);
        }
    }
    for (const auto& ability : baseAbilities)
        if (ability && !ability->hideDescription) lines.push_back(AbilityDescription(ability, level, rare) + HeroNote(*ability));
    for (int i = 0; i < static_cast<int>(abilities.size()); ++i) AddRarityLines(lines, i, level, rare);
    return Join(lines);
}

void EquipmentDataTree::AddRarityLines(std::vector<std::string>& lines, int i, int level, int rare) const {
    const std::string colour = "<color=#" + RarityColour(i, rare) + ">";
    const std::string note = UnlockNote(i, rare);
    const auto& ability = abilities[static_cast<std::size_t>(i)];
    if (ability && !ability->hideDescription)
        lines.push_back(colour + AbilityDescription(ability, level, rare) + HeroNote(*ability) + (note.empty() ? "" : " " + note) +
                        "</color>");

    const auto& sets = PartyManager::instance->equipmentSetDatabase->data;
    const std::shared_ptr<EquipmentSet> set = EquipmentSetID > 0 ? sets[EquipmentSetID] : nullptr;
    if (set && static_cast<int>(set->MinRarity) == i)
        lines.push_back(colour + Translations::Get("EQ_SetEffect_Title") + " - " + Translations::Get("EQSet_" + set->Name) + " " + note +
                        "</color>");
}

void EquipmentDataTree::AddPoolLines(std::vector<std::string>& lines, int pool) const {
    constexpr auto BEST = Equipment::Rare::Mythic;
    for (const EquipmentAbilityPoolItem& entry : PartyManager::instance->equipmentAbilityDatabase->Pool(pool))
        if (entry.ability)
            lines.push_back("<color=#FFAA00>-</color> " +
                            AbilityDescription(entry.ability, Equipment::LEVEL_BOUND.back(), static_cast<int>(BEST)));
}

std::string EquipmentDataTree::GetBreakthroughAbilityList() const {
    if (Part != Equipment::Part::Breakthrough) return {};
    std::vector<std::string> lines;
    const auto target = breakThroughTarget > 0 ? PartyManager::instance->equipmentDatabase->data[breakThroughTarget] : nullptr;
    constexpr int WEAPON_POOL = static_cast<int>(Equipment::Part::Weapon) + EquipmentAbilityDatabase::PART_INDEX_OFFSET;
    const bool forWeapons =
        target ? target->Part == Equipment::Part::Weapon : !extraPotentialPoolIDs.empty() && extraPotentialPoolIDs.front() == WEAPON_POOL;
    AddPoolLines(lines, forWeapons ? EquipmentAbilityDatabase::WEAPON_COMMON_POTENTIAL_INDEX
                                   : EquipmentAbilityDatabase::NON_WEAPON_COMMON_POTENTIAL_INDEX);
    if (target) {
        lines.emplace_back();
        if (!target->visualHeroOnly.empty())
            lines.push_back(Format(Translations::Get("BreakthroughDesc_OnlyHero"), HeroTerm(target->visualHeroOnly.front())));
    }
    for (const int pool : extraPotentialPoolIDs) AddPoolLines(lines, pool);
    lines.emplace_back();
    return Join(lines);
}

// --- The records ---

void EquipmentAbilityReplace::Describe(Fields& f) { FIELDS(TriggerRarity, TargetRarity); }

void VisualEquip::Describe(Fields& f) {
    FIELDS(pos, address, YPosAddition, characterSeparateKey, SeperateExceptionHero, onlyDisplayInTitleView);
}

void ForceSkins::Describe(Fields& f) { FIELDS(heroId, skins); }

void EquipmentDataTree::Describe(Fields& f) {
    FIELDS(ID, Name, Icon, Part, MinRarity, HideInProduction, PickUpOnly, GachaEquipmentBonus, EquipOneOnly, EquipmentSetID, baseBuff,
           baseAbilities, abilities, abilityReplaces, potentialCount, extraPotentialPoolIDs, breakThroughTarget, SkinOnly, visualHeroOnly,
           visualEquips, forceSkins);
}

}  // namespace game
