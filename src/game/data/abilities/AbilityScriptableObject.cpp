/*
 * Builds the text shown for an ability and applies the ability when it comes from equipment.
 * GetTranslatedDesc fills its number from GetAbilityValue, which reads the linked buff;
 * ApplyEquipmentBuff puts that same buff object into the party's display lists and then runs
 * ApplyAbility for a hero in a group. Both paths call Init on the buff only if it is not yet
 * initialised, so either may run first.
 */
#include "game/data/abilities/AbilityScriptableObject.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/actions/core/ActionSituation.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

// --- Texts ---

std::string AbilityScriptableObject::GetTranslatedName() const { return Translations::Get("Abi_" + name); }

std::string AbilityScriptableObject::GetTranslatedDesc(bool inEquipment, bool highlight) const {
    if (inEquipment && alsoGetInEquipment && !allowMultiple) return Format(Translations::Get("Equ_InGameAbi"), GetTranslatedName());
    const std::string text = Translations::Get("Abi_" + name + "_DES");
    // With no translation the raw row name is shown; a text without {0} needs no number, so the
    // buff is left untouched.
    if (text.empty()) return name;
    if (text.find("{0}") == std::string::npos) return text;

    const float value = GetAbilityValue();
    // The value is a fraction: 0.25 gives 25%. The sign is dropped, so -0.1 reads 10% and only the
    // highlight colour tells it apart.
    std::string number = ToText(std::abs(value) * 100, "0.##") + "%";
    if (highlight) number = (value > 0 ? "<color=#00FF00>" : "<color=#FF0000>") + number + "</color>";
    return Format(text, number);
}

float AbilityScriptableObject::GetAbilityValue() const {
    if (!buffScript) return 0;
    if (type == Type::InGameExp) return buffScript->inGameExpBonusRate;
    if (type == Type::ReviveSpeed) return buffScript->ReviveSpeedRate;
    if (type != Type::Buff || !buffScript->buff) return 0;

    Buff& buff = *buffScript->buff;
    if (!buff.IsInited()) buff.Init();
    if (buff.properties.empty()) return 0;
    // Only the first property counts, so its place in the list decides the number shown.
    const BuffProperty& first = *buff.properties.front();
    // Amount 2 with a convention of 50 gives 1, shown as 100%.
    if (buff.buffMultiplier != BuffMultiplier::None && buff.buffMultiplier != BuffMultiplier::Independent)
        return first.amount * buff.GetMultiplierConvention() / 100;
    // This type holds whole percents, 15 becoming 0.15; other amounts are used as they are.
    return first.buffType == BuffType::MovingSpeedMultiplyAttack ? first.amount * 0.01f : first.amount;
}

// --- As the effect of equipment ---

void AbilityScriptableObject::ApplyEquipmentBuff(const Ref<Character>& hero) {
    if (hideDescription && TitleViewMenuManager::instance) return;
    if (type == Type::Buff && buffScript && buffScript->buff) {
        const std::shared_ptr<Buff>& buff = buffScript->buff;
        if (!buff->IsInited()) buff->Init();
        PartyManager& party = *PartyManager::instance;
        // Independent buffs go to the secondary list too, though GetAbilityValue treats them like
        // None.
        if (!buffScript->toMinionBuff)
            (buff->buffMultiplier == BuffMultiplier::None ? party.TitleViewDisplayCal : party.TitleViewDisplaySecondaryCal).push_back(buff);
        if (hero && hero->group) hero->CheckBuffVisualEffect(buff, /*isAdd=*/true, /*subVisualEffect=*/false);
    }
    // The display lists are already filled by now, even without a hero.
    if (!hero || !hero->group) return;  // on the title
    using Condition = ActionSituation::Condition;
    const bool followsStatus = addSkillSituation && (addSkillSituation->condition == Condition::SelfStatus ||
                                                     addSkillSituation->condition == Condition::SelfStatusAlways);
    // The opposite skill is applied before the main one, and only for the two self-status
    // conditions.
    if (followsStatus && !oppositeAddSkillPrefabKey.empty()) ApplyAbility(/*skipBasicRecalculate=*/true, nullptr, /*oppositeSkill=*/true);
    ApplyAbility(/*skipBasicRecalculate=*/true, nullptr, /*oppositeSkill=*/false);
    // shared_from_this needs this object to be owned by a shared_ptr, or it throws.
    if (LevelManager::instance) LevelManager::instance->RemoveMuiltSkill(shared_from_this());
}

void AbilityScriptableObject::Describe(Fields& f) {
    FIELDS(name, ID, ListID, icon, hideDescription, rareType, isHideInFirstPick, heroID, excludeHeroID, requiredHeroLevel, allowMultiple,
           alsoGetInEquipment, AddtoSummonSon, mutuallyExclusiveAbilities, excludeSkillPercentage, type, buffScript,
           conditionalOppositeBuffScript, skillReplaceTargetIndexes, replaceActionName, replaceSP, skillReplaceByIndexes, replacePrefabKeys,
           chainSkillIndexes, heroHealPercentage, addSkillPrefabKey, oppositeAddSkillPrefabKey, AddSkillWithStack, pos, addSkillSituation,
           animatorBool, displaySP, skillCount);
}

}  // namespace game
