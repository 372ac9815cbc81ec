#include "player/script/monkey/Soundness.h"

#include <set>

#include "engine/text/Numbers.h"
#include "game/data/save/PlayerSaveData.h"

namespace script {

using namespace game;

namespace {
bool HoldsNegative(const Value& value) {
    if (value.IsNumber()) return value.Fraction() < 0;
    return value.IsObject() && std::ranges::any_of(value.Fields(), [](const auto& entry) { return HoldsNegative(entry.second); });
}

std::string NegativeBalance(const Value& save) {
    for (const char* balance : {"iap_coin", "iap_gem", "iap_minionUpgradeItem", "iap_epicMinionUpgradeItem", "mp_minionMP",
                                "mp_equipmentMP", "mp_emarald", "mp_eventMPRecords", "p_minionCards", "s_stamina", "eq_enhancementStone"})
        if (HoldsNegative(save[balance])) return std::string(balance) + " is " + save[balance].ToJson();
    return {};
}

std::string NotOwned(const PlayerSaveData& save) {
    if (!save.h_heroLevels.contains(save.h_leader)) return "hero " + ToText(save.h_leader) + " leads, and isn't owned";
    std::set<int> party;
    for (const int minion : save.p_usingMinion) {
        if (minion == PlayerSaveData::EMPTY_MINION) continue;
        if (!save.p_minionLevels.contains(minion)) return "minion " + ToText(minion) + " is in the party, and isn't owned";
        if (!party.insert(minion).second) return "minion " + ToText(minion) + " is in the party twice";
    }
    for (const auto& [hero, items] : save.eq_hero_equippings)
        for (const int item : items) {
            if (item == 0) continue;
            if (!save.eq_equipments.contains(item)) return "hero " + ToText(hero) + " wears item " + ToText(item) + ", which isn't owned";
            if (std::ranges::count(items, item) > 1) return "hero " + ToText(hero) + " wears item " + ToText(item) + " twice";
        }
    return {};
}

std::string ReadsBackDifferently(const Value& save) {
    const Value again = ToValue(*PlayerSaveData::Read(save.ToJson()));
    for (const auto& [field, value] : save.Fields())
        if (again[field].ToJson() != value.ToJson()) return field + " is " + value.ToJson() + " and reads back as " + again[field].ToJson();
    return {};
}
}  // namespace

std::string FlawOf(const PlayerSaveData& save) {
    const Value written = ToValue(save);
    for (const std::string& flaw : {NegativeBalance(written), NotOwned(save), ReadsBackDifferently(written)})
        if (!flaw.empty()) return flaw;
    return {};
}

}  // namespace script
