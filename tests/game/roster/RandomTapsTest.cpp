// The monkey is kept in the hero and party tabs, and every frame's change of the save must be one deed that the screen offered.
#include <map>
#include <span>

#include "engine/text/Numbers.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/roster/Roster.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/cards/EquipmentDetailView.h"
#include "game/roster/details/DecomposeMinionView.h"
#include "game/roster/dialogs/DismantleConfirmView.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/lists/EquipScrollViewController.h"
#include "game/roster/lists/EquipmentSelectOrderView.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/rules/Expressions.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "player/script/monkey/Soundness.h"

using namespace game;

namespace {

// The save as it was, and what the player saw.
struct Moment {
    std::int64_t coins = Save().iap_coin;
    int stones = Save().eq_enhancementStone, rubies = Save().mp_equipmentMP, amethysts = Save().mp_minionMP;
    std::int64_t cardItems = Save().iap_minionUpgradeItem + Save().iap_epicMinionUpgradeItem;  // that stand in for cards
    OrderedMap<int, int> heroes = Save().h_heroLevels, minions = Save().p_minionLevels, cards = Save().p_minionCards;
    std::map<int, std::int64_t> minionPrices;
    std::map<int, Equipment> items;
    int poses = 0;
    int shown = 0, toDismantle = 0;  // items
    std::vector<int> anvil;          // the main item first

    Moment() {
        for (const auto& [id, item] : Save().eq_equipments)
            items[id] = {.ID = id, .dataTreeID = item->dataTreeID, .rare = item->rare, .level = item->level};
        for (const auto& [id, level] : minions)
            minionPrices[id] = UpgradeManager::UpgradeCost(*PartyManager::instance->minionDatabase->datas[id], id);
        for (const auto& [hero, owned] : Save().eq_skinPose)
            for (const auto& [key, value] : owned) poses += key > 0 && key < Expressions::SPECIAL_POSE_KEY;
        const EquipmentViewController& screen = *EquipmentViewController::instance;
        if (screen.DetailView) shown = screen.DetailView->equipment->ID;
        if (const auto question = ReferenceAssets::instance->SafetyArea->GetComponentInChildren<DismantleConfirmView>())
            toDismantle = question->EqIconContainer->equipment->ID;
        for (const Ref<EquipmentCell>& cell : screen.SynthesisTargetContainers)
            if (cell->object->Active()) anvil.push_back(cell->equipment->ID);
    }
};

class Auditor : public Component {
public:
    std::map<std::string, int> deeds;
    int homeTab = -1;  // where the monkey is put back when it leaves the two tabs; -1: it may leave

    void OnLateUpdate() override {
        const Moment now;
        due = before;
        AuditItems(now);
        AuditUnits(now);
        EXPECT_EQ(std::tie(now.coins, now.stones, now.rubies, now.amethysts), std::tie(due.coins, due.stones, due.rubies, due.amethysts));
        EXPECT_EQ(now.cardItems, due.cardItems);
        if (std::exchange(isChanged, false)) {
            EXPECT_EQ(script::FlawOf(Save()), "");
        }
        before = now;

        const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
        if (title->lastViewIndex > TitleViewMenuManager::PARTY_TAB && homeTab >= 0) title->DisplayMenuView(homeTab);
    }

private:
    void Count(const char* deed) {
        EXPECT_FALSE(std::exchange(isChanged, true)) << "a second deed in one frame: " << deed;
        ++deeds[deed];
    }

    void AuditItems(const Moment& now) {
        std::vector<int> gone;
        for (const auto& [id, was] : before.items) {
            const auto is = now.items.find(id);
            if (is == now.items.end()) {
                EXPECT_FALSE(Items::IsLocked(was) || Items::IsLent(was)) << id;
                gone.push_back(id);
            } else if (is->second.level != was.level) {
                Count("item levelled");
                EXPECT_EQ(std::pair(id, is->second.level), std::pair(before.shown, was.level + 1));
                due.coins -= was.UpgradeCost();
                due.stones -= was.UpgradeStone();
            }
        }
        if (gone == std::vector{before.toDismantle}) AuditDismantling(before.items.at(gone[0]));
        else if (!gone.empty()) AuditFuse(now, gone);

        const int bought = static_cast<int>(now.items.size() + gone.size() - before.items.size()) + now.poses - before.poses;
        for (int i = 0; i < bought; ++i) Count("face or pose bought");
        due.coins -= bought * Expressions::EXPRESSION_POSE_PRICE;
    }

    void AuditDismantling(const Equipment& item) {
        Count("dismantled");
        EXPECT_EQ(item.ID, before.shown);
        due.coins += item.GetDismantleCoin();
        due.stones += item.GetDismantleStone();
        due.rubies += item.GetDismantleMP();
    }

    void AuditFuse(const Moment& now, const std::vector<int>& gone) {
        Count("fused");
        ASSERT_GE(before.anvil.size(), 2u);
        EXPECT_TRUE(std::ranges::is_permutation(gone, std::span(before.anvil).subspan(1)));
        const Equipment& main = before.items.at(before.anvil[0]);
        if (main.rare == Equipment::Rare::Mythic) {
            EXPECT_TRUE(gone.size() == 1 && Items::Potential(*Item(main.ID)));
            return;
        }
        EXPECT_EQ(gone.size(), 2u);
        for (const int id : gone) EXPECT_EQ(before.items.at(id).GetKey(), main.GetKey());
        EXPECT_EQ(static_cast<int>(now.items.at(main.ID).rare), static_cast<int>(main.rare) + 1);
    }

    void AuditUnits(const Moment& now) {
        for (const auto& [id, level] : before.heroes) {
            if (now.heroes.Get(id) == level) continue;
            Count("hero levelled");
            EXPECT_EQ(now.heroes.Get(id), level + 1);
            due.coins -= UpgradeManager::HeroLevelUpCostByLevel(level);
        }
        for (const auto& [id, level] : before.minions) {
            const MinionScriptData& row = *PartyManager::instance->minionDatabase->datas[id];
            const int spent = before.cards.Get(id) - now.cards.Get(id);
            if (now.minions.Get(id) != level) {
                Count("minion levelled");
                EXPECT_EQ(now.minions.Get(id), level + 1);
                const int needed = UpgradeManager::UpgradeBaseCards(row, level);
                const bool lackedCards = before.cards.Get(id) < needed;
                EXPECT_EQ(spent, lackedCards ? 0 : needed);
                due.cardItems -= lackedCards;
                due.coins -= before.minionPrices.at(id);
            } else if (spent > 0) {
                Count("cards decomposed");
                due.amethysts += spent * DecomposeMinionView::TokensPerCard(row.rare);
            }
        }
    }

    Moment before, due;
    bool isChanged = false;
};

// --- Where it is let loose: a tap or two before something is spent, since it would take hours to find its way there. ---

void PressIfThere(const std::string& name) {
    if (Finger::CanPress(name)) Play("press " + name + "; run 0.4");
}

void AtPage(const std::string& page) {
    EquipmentSelectOrderView::FilterPart.clear();
    EquipmentViewController::instance->Refresh();
    Play("press HeroTab; run 0.5; press " + page + "PageButton; run 0.4");
}

void AtItem() {
    AtPage("Equip");
    const ItemList& items = EquipmentViewController::instance->scrollView->items;
    PressIfThere("EquipItem_" + ToText(items.at(Random::Range(0, 12))->ID));
}

void AtDismantling() {
    AtItem();
    PressIfThere("dismantleBtn");
}

void AtFullAnvil() {
    AtPage("Fuse");
    FuseChoice& choice = EquipmentViewController::instance->fuseChoice;
    const ItemList items = Items::Listed();
    for (int attempt = 0; attempt < 50 && !choice.IsComplete(); ++attempt) {
        choice = {};
        choice.Toggle(items.at(Random::Range(0, static_cast<int>(items.size()))));
        for (const auto& item : items)
            if (choice.main && item != choice.main) choice.Toggle(item);
    }
    EquipmentViewController::instance->Refresh();
    Play("run 0.1");
    PressIfThere("SynthesisButton");
}

void AtMinion() {
    Play("press PartyTab; run 0.3");
    for (const Ref<CharacterCell>& card : PartyViewController::instance->minionCells)
        if (card->currCard > 5) return card->OnClickHandle(), Play("run 0.4");
}

void AtDecomposing() {
    AtMinion();
    PressIfThere("DecomposeButton");
    PressIfThere("moreButton");
}

}  // namespace

TEST(RandomTaps, NeverCostMoreThanWasShown) {
    ToRichTitle(R"({"iap_coin": 450000})");
    const std::array<std::string, 4> waysOut{"TrialButtonOnClick", "NewPlayerTutorialHelper", "BreakthroughTutorialHelper",
                                             "ShowPlayerProfilePopUp"};
    for (const Ref<Button>& button : FindAll<Button>(/*inactiveToo=*/true))
        for (const BoundCall& call : button->click.bound)
            if (std::ranges::count(waysOut, call.operation) > 0) button->interactable = false;
    const auto auditor = Object::Create("Auditor")->AddComponent<Auditor>();

    const std::pair<const char*, std::function<void()>> starts[] = {
        {"item levelled", AtItem},     {"dismantled", AtDismantling},       {"fused", AtFullAnvil},
        {"minion levelled", AtMinion}, {"cards decomposed", AtDecomposing}, {"hero levelled", [] { AtPage("Hero"); }},
    };
    for (const auto& [deed, start] : starts) {
        for (int round = 0; round < 40 && (round < 3 || auditor->deeds[deed] == 0) && !HasFailure(); ++round) {
            start();
            auditor->homeTab = TitleViewMenuManager::instance->lastViewIndex;
            Play(round % 2 ? "set load-delay 0.3; monkey 6; set load-delay 0" : "monkey 6");
            auditor->homeTab = -1;
            Play("home");
        }
        EXPECT_GT(auditor->deeds[deed], 0) << deed;
    }
}
