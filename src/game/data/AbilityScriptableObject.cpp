#include "game/data/AbilityScriptableObject.h"

#include "engine/drawing/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/actions/ActionSituation.h"
#include "game/combat/Buff.h"
#include "game/combat/Character.h"
#include "game/combat/EnumNames.h"
#include "game/data/BuffScriptableObject.h"
#include "game/data/PartyManager.h"
#include "game/run/LevelManager.h"
#include "game/title/TitleViewMenuManager.h"

namespace game {

bool EnumFromText(std::string_view text, AbilityScriptableObject::RareType& value) {
    constexpr std::array<std::string_view, 3> NAMES{"Normal", "Rare", "Epic"};
    return FindName(NAMES, text, value);
}
bool EnumFromText(std::string_view text, AbilityScriptableObject::Type& value) {
    constexpr std::array<std::string_view, 19> NAMES{
        "Buff", "ReplaceSkill", "BounceAttack", "SplashAttack", "MagnumShot", "ChainSkill", "HealHero", "FullHeal", "Summon",
        "AddSkill", "EnhanctSkill", "Empty", "Faith", "InGameExp", "ArroundShield", "PrefectShield", "ReviveSpeed", "AddExtention",
        "AddExtentionToSons"};
    return FindName(NAMES, text, value);
}

// --- Texts ---

std::string AbilityScriptableObject::GetTranslatedName() const { return Translations::Get("Abi_" + name); }

std::string AbilityScriptableObject::GetTranslatedDesc(bool inEquipment, bool highlight) const {
    if (inEquipment && alsoGetInEquipment && !allowMultiple) return Format(Translations::Get("Equ_InGameAbi"), GetTranslatedName());
    const std::string text = Translations::Get("Abi_" + name + "_DES");
    if (text.empty()) return name;
    if (text.find("{0}") == std::string::npos) return text;

    const float value = GetAbilityValue();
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
    const BuffProperty& first = *buff.properties.front();
    if (buff.buffMultiplier != BuffMultiplier::None && buff.buffMultiplier != BuffMultiplier::Independent)
        return first.amount * buff.GetMultiplierConvention() / 100;
    return first.buffType == BuffType::MovingSpeedMultiplyAttack ? first.amount * 0.01f : first.amount;
}

// --- As the effect of equipment ---

void AbilityScriptableObject::ApplyEquipmentBuff(const Ref<Character>& hero) {
    if (hideDescription && TitleViewMenuManager::instance) return;
    if (type == Type::Buff && buffScript && buffScript->buff) {
        const std::shared_ptr<Buff>& buff = buffScript->buff;
        if (!buff->IsInited()) buff->Init();
        PartyManager& party = *PartyManager::instance;
        if (!buffScript->toMinionBuff)
            (buff->buffMultiplier == BuffMultiplier::None ? party.TitleViewDisplayCal : party.TitleViewDisplaySecondaryCal).push_back(buff);
        if (hero->group) hero->CheckBuffVisualEffect(buff, true, false);
    }
    if (!hero->group) return;           // the title's model
    using Condition = ActionSituation::Condition;
    const bool followsStatus = addSkillSituation && (addSkillSituation->condition == Condition::SelfStatus ||
                                                     addSkillSituation->condition == Condition::SelfStatusAlways);
    if (followsStatus && !oppositeAddSkillPrefabKey.empty()) ApplyAbility(true, nullptr, true);
    ApplyAbility(true, nullptr, false);
    if (LevelManager::instance) LevelManager::instance->RemoveMuiltSkill(shared_from_this());
}

void AbilityScriptableObject::Describe(Fields& f) {
    f("name", name);
    f("ID", ID);
    f("ListID", ListID);
    f("icon", icon);
    f("hideDescription", hideDescription);
    f("rareType", rareType);
    f("isHideInFirstPick", isHideInFirstPick);
    f("heroID", heroID);
    f("excludeHeroID", excludeHeroID);
    f("requiredHeroLevel", requiredHeroLevel);
    f("allowMultiple", allowMultiple);
    f("alsoGetInEquipment", alsoGetInEquipment);
    f("AddtoSummonSon", AddtoSummonSon);
    f("mutuallyExclusiveAbilities", mutuallyExclusiveAbilities);
    f("excludeSkillPercentage", excludeSkillPercentage);
    f("type", type);
    f("buffScript", buffScript);
    f("conditionalOppositeBuffScript", conditionalOppositeBuffScript);
    f("skillReplaceTargetIndexes", skillReplaceTargetIndexes);
    f("replaceActionName", replaceActionName);
    f("replaceSP", replaceSP);
    f("skillReplaceByIndexes", skillReplaceByIndexes);
    f("replacePrefabKeys", replacePrefabKeys);
    f("chainSkillIndexes", chainSkillIndexes);
    f("heroHealPercentage", heroHealPercentage);
    f("addSkillPrefabKey", addSkillPrefabKey);
    f("oppositeAddSkillPrefabKey", oppositeAddSkillPrefabKey);
    f("AddSkillWithStack", AddSkillWithStack);
    f("pos", pos);
    f("addSkillSituation", addSkillSituation);
    f("animatorBool", animatorBool);
    f("displaySP", displaySP);
    f("skillCount", skillCount);
}

} // namespace game
