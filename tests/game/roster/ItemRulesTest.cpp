#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/Roster.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/ItemOrder.h"
#include "game/roster/rules/Looks.h"

using namespace game;

static ItemList ItemsOf(const std::vector<int>& ids) {
    ItemList items;
    for (const int id : ids) items.push_back(Item(id));
    return items;
}

static std::vector<int> IdsOf(const ItemList& items) {
    std::vector<int> ids;
    for (const auto& item : items) ids.push_back(item->ID);
    return ids;
}

TEST(ItemRules, OrderTheLists) {
    ToRichTitle();
    // A material, a Mythic weapon of level 0, a Normal ring of level 9, a look, an Epic weapon of level 5, two equal hats.
    const struct {
        EquipmentSortOrder order;
        bool groupsByPart;
        std::vector<int> expected;
    } cases[] = {
        {EquipmentSortOrder::Level, false, {39, 4, 1, 17, 7, 6, 16}},
        {EquipmentSortOrder::Rarity, false, {39, 17, 1, 4, 7, 6, 16}},
        {EquipmentSortOrder::Level, true, {39, 1, 17, 4, 7, 6, 16}},
    };
    for (const auto& [order, groupsByPart, expected] : cases) {
        ItemList items = ItemsOf({16, 17, 4, 39, 1, 6, 7});
        ItemOrder::SortOwned(items, order, groupsByPart);
        EXPECT_EQ(IdsOf(items), expected);
    }

    ItemList candidates = ItemsOf({16, 17, 14, 6, 9, 15, 19});
    ItemOrder::SortCandidates(candidates, {}, Items::CountCopies());
    EXPECT_EQ(IdsOf(candidates), (std::vector{15, 6, 14, 9, 17, 19, 16}));
    ItemOrder::SortCandidates(candidates, {.main = Item(15)}, Items::CountCopies());
    EXPECT_EQ(IdsOf(candidates), (std::vector{15, 16, 6, 14, 9, 19, 17}));
}

TEST(ItemRules, VeilWhatCantBeFused) {
    ToRichTitle();
    Item(8)->rare = Equipment::Rare::Normal;
    for (const int id : {10, 18}) Items::SetLocked(*Item(id), true);
    Save().eq_timeLimitEquipments[27] = "03-06-2026";
    Item(41)->dataTreeID = 49;
    const struct {
        const char* what;
        std::vector<int> taps, free, veiled;
        bool isComplete;
    } cases[] = {
        {"nothing chosen", {}, {6, 10, 15, 17}, {16, 18, 27}, false},
        {"same kind and rarity, not locked", {6}, {6, 7, 8}, {9, 10, 11}, false},
        {"not lent", {25}, {26}, {27}, false},
        {"full", {31, 32, 33}, {31, 32, 33}, {34}, true},
        {"a material taken back", {31, 32, 33, 32}, {32, 34}, {6}, false},
        {"the main item taken back", {31, 32, 31}, {6, 32}, {16}, false},
        {"breakthrough", {15}, {16, 17}, {19, 23, 41, 18}, false},
        {"breakthrough takes one", {15, 17, 16}, {15, 17}, {16}, true},
    };
    for (const auto& [what, taps, free, veiled, isComplete] : cases) {
        SCOPED_TRACE(what);
        FuseChoice choice;
        for (const int id : taps) choice.Toggle(Item(id));
        for (const int id : free) EXPECT_TRUE(choice.Allows(*Item(id))) << id;
        for (const int id : veiled) EXPECT_FALSE(choice.Allows(*Item(id))) << id;
        EXPECT_EQ(choice.IsComplete(), isComplete);
    }
}

TEST(ItemRules, FindSlotsAndFaces) {
    ToRichTitle();
    const std::pair<int, int> slots[] = {{15, 0}, {4, 6}, {11, 7}, {29, 3}, {28, 4}, {16, -1}, {40, -1}};
    for (const auto& [id, slot] : slots) EXPECT_EQ(EquipmentViewController::PartIndex(*Item(id)), slot) << id;
    Save().SetCurrEquipping(7, 11);
    EXPECT_EQ(EquipmentViewController::PartIndex(*Item(12)), 6);

    const std::array<int, 3> faces[] = {{1, 1, 158}, {2, 2, 134}, {4, 9, 185}, {6, 1, 0}, {7, 8, 0}, {8, 7, 273}, {3, 2, 0}, {1, 10, 0}};
    for (const auto& [hero, face, id] : faces) EXPECT_EQ(EquipmentViewController::FaceToEquipmentId(hero, face), id);
}

TEST(ItemRules, ShareLooksBetweenTwoRings) {
    ToRichTitle();
    constexpr int WORN = 2, OTHER = 11, THIRD = 23;  // kinds of rings; Alder wears the first in slot 6
    const auto& kinds = PartyManager::instance->equipmentDatabase->data;
    for (const int id : {WORN, OTHER, THIRD}) kinds[id]->visualEquips = kinds[3]->visualEquips;
    using Pair = std::array<int, 2>;
    const struct {
        const char* what;
        Pair before;
        int slot, id;
        bool forcePart;
        Pair after;
    } cases[] = {
        {"from the list into the free slot", {THIRD, 0}, 6, OTHER, false, {THIRD, OTHER}},
        {"from the list again: off", {THIRD, OTHER}, 6, OTHER, false, {THIRD, 0}},
        {"into this very slot", {THIRD, 0}, 6, OTHER, true, {OTHER, 0}},
        {"shown already: off", {THIRD, 0}, 6, THIRD, true, {0, 0}},
        {"from the other slot: swapped", {THIRD, OTHER}, 6, OTHER, true, {OTHER, THIRD}},
        {"swapped with the worn look", {0, OTHER}, 6, OTHER, true, {OTHER, WORN}},
        {"worn on the other hand", {0, 0}, 7, WORN, true, {0, 0}},
        {"nothing on both", {0, -1}, 6, -1, true, {-1, -1}},
        {"nothing, again: as worn", {-1, 0}, 6, -1, true, {0, 0}},
        {"cleared", {THIRD, OTHER}, 7, 0, false, {0, 0}},
    };
    for (const auto& [what, before, slot, id, forcePart, after] : cases) {
        Save().eq_skinSetting[1] = {0, 0, 0, 0, 0, 0, before[0], before[1], 0, 0};
        Looks::Choose(1, slot, id, forcePart);
        EXPECT_EQ((Pair{Save().SkinAt(1, 6), Save().SkinAt(1, 7)}), after) << what;
    }
}
