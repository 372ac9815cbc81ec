#include "player/script/life/Chores.h"

#include <map>
#include <ranges>

#include "engine/text/Texts.h"
#include "engine/views/input/Finger.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/rules/Items.h"
#include "game/roster/rules/Slots.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/MPStoreCell.h"
#include "player/script/life/Hand.h"

namespace script::Chores {

using namespace game;
using Hand::GoHome;
using Hand::Try;

// --- What is given ---

void TakeGifts() {
    while (PlayerSaveDataManager::instance->GetGiftCount() > 0) {
        const bool isTaken = Try("GiftsButton") && Try("RedeemButton");
        GoHome();
        if (!isTaken) return;
    }
}

void TakeMissions() {
    for (const char* page : {"DailyTab", "AchievementTab"}) {
        if (Try("MissionsButton") && Try(page)) Try("RedeemAllButton", 0);
        GoHome();
    }
}

void SendExpeditions() {
    constexpr int FOR_A_RUN = 15;  // stamina below which it sends none
    while (Save().ex_tutored) {
        const bool isClaimed = Try("Btn_Exped") && Try("ClaimButton", 0);
        World::Run(isClaimed ? 4 : 0);
        GoHome();
        if (!isClaimed) break;
    }
    for (const int id : std::vector(Save().ex_expeditionsOrder)) {
        if (!Save().ex_tutored || Save().s_stamina < FOR_A_RUN) return;
        if (Try("Btn_Exped") && Try("Expedition" + ToText(id), 0) && Try("btn_autoArrange", 0)) Try("btn_start", 0);
        GoHome();
    }
}

// --- The shop ---

namespace {
bool Buy(const std::string& cell, const std::string& button) {
    return Try("ShopTab") && Try("MainPageButton") && Hand::Find(cell, "MainPage") && Try(button);
}
}  // namespace

void BuyGems() {
    if (Buy("GemsXS", "BuyButton")) Try("SheetBuyButton", 3);
    World::Run(3);
    GoHome();
}

void OpenChests() {
    constexpr int PRICE = 150, MOST = 4;
    for (int opened = 0; opened < MOST && Save().iap_gem >= PRICE; ++opened) {
        Buy(Save().p_minionLevels.size() < Save().eq_equipments.size() / 2 ? "FineMinionChest" : "FineGearChest", "SingleDrawButton");
        World::Run(1);
        GoHome();
    }
}

// With rubies, which buy nothing else that it wants.
void BuyStones() {
    constexpr int ENOUGH = 500;
    const auto isOnOffer = [](const Ref<MPStoreCell>& cell) {
        return cell->mpProduct && cell->mpProduct->Type == ProductKind::EnhancementStone && cell->RemainingCount() > 0 &&
               cell->CheckEnoughCurrency(cell->Price);
    };
    const auto& cells = ShopViewController::instance->MPStoreEquipmentCells;
    const auto stones = std::ranges::find_if(cells, isOnOffer);
    if (Save().eq_enhancementStone >= ENOUGH || stones == cells.end()) return;
    if (Try("ShopTab") && Try("TokenPageButton") && Hand::Find((*stones)->object, "TokenPage")) Try("BuyButton");
    GoHome();
}

// --- Minions ---

namespace {
bool OpenMinion(int id) {
    if (!Try("PartyTab")) return false;
    for (const Ref<CharacterCell>& card :
         PartyViewController::instance->object->GetComponentsInChildren<CharacterCell>(/*inactiveToo=*/false))
        if (card->ID == id) return Hand::Find(card->object, "MinionList");
    return false;
}

int WorthOfMinion(int id) {
    if (id == PlayerSaveData::EMPTY_MINION) return -1;
    return 2 * static_cast<int>(PartyManager::instance->minionDatabase->datas[id]->rare) + Save().p_minionLevels.at(id);
}
}  // namespace

void ChooseParty() {
    const auto& party = Save().p_usingMinion;
    for (const auto owned = Save().p_minionLevels; const auto& [id, level] : owned) {
        const auto weakest = std::ranges::min_element(party, {}, &WorthOfMinion);
        if (std::ranges::count(party, id) > 0 || WorthOfMinion(id) <= WorthOfMinion(*weakest)) continue;
        if (OpenMinion(id) && Try("DetailViewUseButton"))
            Hand::Find(PartyViewController::instance->UsingMinionContainer->Child(static_cast<int>(weakest - party.begin())), "");
        GoHome();
    }
}

// --- Equipment ---

namespace {
bool OpenPage(const std::string& page) { return Try("HeroTab") && Try(page + "PageButton") && (World::Run(0.5), true); }
std::string CellOf(const Equipment& item) { return "EquipItem_" + ToText(item.ID); }

// What it gives at its highest level: levels can be bought again.
float WorthOfItem(const std::shared_ptr<Equipment>& item) {
    if (!item) return -1;
    Equipment grown = *item;
    grown.level = Equipment::LEVEL_BOUND.at(static_cast<std::size_t>(grown.rare));
    grown.SetUpValue();
    constexpr float HEALTH_FOR_AN_ATTACK = 6;
    return grown.baseProperties.GetTypeValue(BuffType::Attack) + grown.baseProperties.GetTypeValue(BuffType::MaxHP) / HEALTH_FOR_AN_ATTACK;
}

bool CouldBreakThrough(const Equipment& item) {
    return Items::CanBreakThrough(item) && Items::HasHighestLevel(item) && !Items::Potential(item);
}

// Three of a kind, the best first, or what is worn and the material that it breaks through with. None when there is nothing.
ItemList NextToFuse() {
    std::map<std::string, ItemList> kinds;
    for (const auto& item : Items::Listed())
        if (!item->DataTree()->SkinOnly && !Items::IsMaterial(*item) && item->rare != Equipment::Rare::Mythic)
            kinds[item->GetKey()].push_back(item);
    for (auto& [key, items] : kinds) {
        std::ranges::stable_sort(items, std::greater(),
                                 [](const auto& item) { return 2 * item->level + Items::IsWornBy(*item, Save().h_leader); });
        if (items.size() >= Items::COPIES_TO_FUSE) return {items[0], items.end()[-1], items.end()[-2]};
    }
    for (int slot = 0; slot < Slots::WORN; ++slot) {
        const std::shared_ptr<Equipment> worn = Slots::ItemIn(Save().h_leader, slot);
        if (!worn || !CouldBreakThrough(*worn)) continue;
        for (const auto& item : Items::Listed())
            if (item->dataTreeID == worn->GetBreakthroughSource()) return {worn, item};
    }
    return {};
}

bool Fuse(const ItemList& items) {
    if (!OpenPage("Fuse") || !Hand::Find(CellOf(*items[0]), "AllCandidates")) return false;
    for (const auto& material : items | std::views::drop(1))
        if (!Hand::Find(CellOf(*material), "MainCandidates")) return false;
    if (!Try("SynthesisButton")) return false;
    while (Try("ConfirmItemButton")) {
    }
    World::Run(4);
    return !Items::IsOwned(items[1]);
}
}  // namespace

void FuseItems() {
    for (ItemList items = NextToFuse(); !items.empty(); items = NextToFuse()) {
        const bool isFused = Fuse(items);
        GoHome();
        if (!isFused) throw std::runtime_error(items[0]->GetKey() + " could not be fused");
    }
}

void WearTheBest() {
    for (int slot = 0; slot < Slots::WORN; ++slot) {
        const std::shared_ptr<Equipment> worn = Slots::ItemIn(Save().h_leader, slot);
        std::shared_ptr<Equipment> best = worn;
        for (const auto& item : Items::Listed()) {
            const bool fits = item->DataTree()->Part == Slots::PARTS.at(slot) && !item->DataTree()->SkinOnly && item->EquipOneChecking();
            if (fits && !Items::IsWornBy(*item, Save().h_leader) && WorthOfItem(item) > WorthOfItem(best)) best = item;
        }
        if (best == worn || !OpenPage("Equip")) continue;
        if (worn && Try("Worn" + ToText(slot))) Try("UseButton");  // takes it off
        if (Hand::Find(CellOf(*best), "ListPage/scrollView")) Try("UseButton");
        GoHome();
    }
}

// --- Coins ---

namespace {
void LevelItems() {
    if (!OpenPage("Equip")) return;
    for (int slot = 0; slot < Slots::WORN; ++slot) {
        const std::shared_ptr<Equipment> item = Slots::ItemIn(Save().h_leader, slot);
        if (!item || !Items::CanUpgrade(*item) || !Try("Worn" + ToText(slot))) continue;
        Try("ItemUpgradeButton");
        Finger::Key("Back");
        World::Run(0.5);
    }
}

void LevelHero() {
    if (Save().iap_coin >= UpgradeManager::HeroLevelUpCost(Save().h_leader) && Try("HeroTab") && Try("HeroPageButton"))
        Try("HeroActions/UpgradeButton");
}

void LevelMinions() {
    for (const int id : Save().p_usingMinion) {
        if (id == PlayerSaveData::EMPTY_MINION || !MinionLevelUp::Of(id).Refusal().empty()) continue;
        if (OpenMinion(id) && Try("DetailViewUpgradeButton")) Try("UseItemButton", 0);
        GoHome();
    }
}
}  // namespace

// A level of everything in turn, as long as anything can be paid.
void SpendCoins() {
    for (std::int64_t before = -1; std::exchange(before, Save().iap_coin) != Save().iap_coin;)
        for (const auto spend : {&LevelHero, &LevelItems, &LevelMinions}) {
            spend();
            GoHome();
        }
}

// --- The market ---

namespace {
// What something worn waits for, or a card that one of the party lacks.
bool IsOfUse(const MPStoreProduct& product) {
    for (int slot = 0; slot < Slots::WORN; ++slot)
        if (const auto worn = Slots::ItemIn(Save().h_leader, slot); worn && product.Type == ProductKind::Equipment)
            if (CouldBreakThrough(*worn) && worn->GetBreakthroughSource() == product.ID && !Items::OwnsKind(product.ID)) return true;
    return std::ranges::any_of(Save().p_usingMinion, [&](int id) {
        if (id == PlayerSaveData::EMPTY_MINION || MinionLevelUp::Of(id).Refusal() != "Msg_CardNotEnough") return false;
        const CharacterRarity rarity = PartyManager::instance->minionDatabase->datas[id]->rare;
        return (rarity == CharacterRarity::Epic && product.Type == ProductKind::EpicMinionUpgradeItem) ||
               (rarity == CharacterRarity::Legendary && product.Type == ProductKind::MinionUpgradeItem);
    });
}

bool BuySomething() {
    if (!Try("EventMPStoreButton_Market")) return false;
    for (const Ref<MPStoreCell>& cell : FindAll<MPStoreCell>())
        if (cell->mpProduct && IsOfUse(*cell->mpProduct) && cell->RemainingCount() > 0 && Save().iap_coin >= 2 * cell->Price)
            return Hand::Find(cell->object, "slot/scroll") && Try("BuyButton");
    return false;
}
}  // namespace

// With the coins that nothing else needs.
void VisitMarket() {
    while (BuySomething()) GoHome();
    GoHome();
}

void DoAll() {
    for (const auto chore : {&TakeGifts, &TakeMissions, &OpenChests, &ChooseParty, &FuseItems, &WearTheBest, &BuyStones, &SpendCoins,
                             &VisitMarket, &SendExpeditions})
        chore();
}

}  // namespace script::Chores
