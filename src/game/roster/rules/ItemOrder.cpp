#include "game/roster/rules/ItemOrder.h"

#include "game/data/equipment/EquipmentDataTree.h"

namespace game::ItemOrder {

using Rank = std::array<int, 8>;  // the higher one comes first

static void SortByRank(ItemList& items, const std::function<Rank(const Equipment&)>& rankOf) {
    std::vector<std::pair<Rank, std::shared_ptr<Equipment>>> ranked;
    ranked.reserve(items.size());
    for (std::shared_ptr<Equipment>& item : items) ranked.emplace_back(rankOf(*item), std::move(item));
    std::ranges::sort(ranked, [](const auto& x, const auto& y) { return x.first > y.first; });
    for (std::size_t i = 0; i < items.size(); ++i) items[i] = std::move(ranked[i].second);
}

void SortOwned(ItemList& items, EquipmentSortOrder order, bool groupsByPart) {
    SortByRank(items, [=](const Equipment& item) {
        const auto definition = item.DataTree();
        const int part = groupsByPart ? static_cast<int>(definition->Part) : 0;
        int first = static_cast<int>(item.rare), second = item.level;
        if (order == EquipmentSortOrder::Level) std::swap(first, second);
        return Rank{definition->SkinOnly, !Items::IsMaterial(item), -part, first, second, item.dataTreeID, item.ID};
    });
}

void SortCandidates(ItemList& items, const FuseChoice& choice, const FuseCounts& counts) {
    SortByRank(items, [&](const Equipment& item) {
        const bool isMythic = item.rare == Equipment::Rare::Mythic, isMaterial = Items::IsMaterial(item);
        const bool isWorthIt = !isMaterial && Items::IsWorthFusing(item, counts);
        const int need = choice.IsBreakthrough() ? isMaterial && item.dataTreeID == choice.main->GetBreakthroughSource() : !isMaterial;
        return Rank{isMythic && isWorthIt, need, !isMythic, isWorthIt, item.dataTreeID, static_cast<int>(item.rare), item.level, item.ID};
    });
}

}  // namespace game::ItemOrder
