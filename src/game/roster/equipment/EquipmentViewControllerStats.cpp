// The panel with the leader's sets and final stats.
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/combat/buffs/Buff.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Slots.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"

namespace game {

// Goes through the leader's slots in order and writes each set once, however many of its pieces he
// wears. With set A in slots 0 and 1 and set B in slot 2, the text is A, an empty line, then B.
static std::string WornSetsText() {
    std::vector<std::shared_ptr<EquipmentSet>> sets;
    std::string text;
    for (int slot = 0; slot < Slots::WORN; ++slot) {
        const std::shared_ptr<Equipment> item = Slots::ItemIn(Save().h_leader, slot);
        const std::shared_ptr<EquipmentSet> set = item ? item->EquipmentSet() : nullptr;
        // Sets are compared by pointer, so pieces count as one set when they share the same
        // EquipmentSet object.
        if (!set || std::ranges::find(sets, set) != sets.end()) continue;
        text += (sets.empty() ? "" : "\n\n") + set->GetDescription(/*isDetailView=*/true);
        sets.push_back(set);
    }
    return text;
}

void EquipmentViewController::SetEffectButtonOnClick() {
    // The same button opens and closes the panel. Closing comes first, so it works whichever hero
    // is shown by now.
    if (SetEffectPanel->IsShown()) return SetEffectPanel->Close();
    if (!Save().h_heroLevels.contains(ShownHero()))  // nothing is worked out for him
        return ReferenceAssets::instance->DisplayFailureMessage("Msg_HeroLocked", /*isSuccess=*/false);
    // Has to come before the stats are fetched, which would otherwise be those of an earlier
    // calculation.
    PartyManager::instance->ReCalculateDisplayBuff();
    const std::shared_ptr<Buff> stats = PartyManager::instance->TitleViewDisplayCalFinal;

    // These stats are fractions: 0.125 becomes 12.5 and is shown as "12.5%", with one decimal at
    // most.
    const auto percent = [&stats](BuffType type) { return ToText(stats->GetTypeValue(type) * 100, "0.#") + "%"; };
    heroStat_dmg->text = ToText(RoundToInt(stats->GetTypeValue(BuffType::Attack)));
    heroStat_hitPoints->text = ToText(RoundToInt(stats->GetTypeValue(BuffType::MaxHP)));
    // Defense is a fraction as well, but is shown as a whole number without a percent sign: 0.3
    // gives 30.
    heroStat_def->text = ToText(RoundToInt(stats->GetTypeValue(BuffType::Defense) * 100));
    heroStat_critRate->text = percent(BuffType::Crit);
    heroStat_critDam->text = percent(BuffType::CritDamage);
    heroStat_moveSpd->text = "+" + percent(BuffType::MovingSpeed);
    heroStat_manaRestore->text = percent(BuffType::SPRate);
    heroStat_skillDmg->text = percent(BuffType::SkillPower);
    heroStat_actionSpd->text = percent(BuffType::ActionSpeed);

    SetEffectText->text = WornSetsText();
    // The text is empty when no worn item belongs to a set; the note then takes its place.
    NoSetText->SetActive(SetEffectText->text.empty());
    SetEffectPanel->Show();
}

}  // namespace game
