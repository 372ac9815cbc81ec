// The list of minions and its order.
#include "game/roster/minions/PartyViewController.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/TeamBonusView.h"
#include "game/shell/screens/SubBox.h"

namespace game {

REGISTER(PartyViewController);

static constexpr const char* MINION_SORTING_KEY = "SortingMinionOption";

static bool IsMinionListed(const MinionScriptData& minion) {
    if (minion.ID < 1 || minion.rare == CharacterRarity::NotAvailable) return false;
    if (std::ranges::count(FirebaseUtility::hideMinions, minion.ID) > 0) return false;
    return !minion.hideWhenNotOwn || Save().p_minionLevels.contains(minion.ID);
}

void PartyViewController::OnCreate() { instance = this; }

void PartyViewController::OnUpdate() {
    if (!isSwapMode && std::exchange(isStale, false)) Reload(/*showDetail=*/true);
}

void PartyViewController::Init() {
    if (isBuilt || !cellTemplate || !emptyCellTemplate) return;  // without them, their load has failed
    isBuilt = true;
    swapCellHome = SwapCellTrans->GetComponent<Rect>()->Position();
    for (const std::shared_ptr<MinionScriptData>& minion : PartyManager::instance->minionDatabase->datas)
        if (IsMinionListed(*minion)) minionCells.push_back(MakeCard(minion->ID, MinionListContainer));
    ShowParty();
    SortingMinionList(NewPlayerPrefs::GetInt(MINION_SORTING_KEY, BY_ID));
    ShowNotice();
}

void PartyViewController::SetUpPage() {
    if (isBuilt) Reload(/*showDetail=*/false);
    else Init();
}

Ref<CharacterCell> PartyViewController::MakeCard(int id, const Ref<Object>& parent) {
    const Ref<CharacterCell> card = Instantiate(cellTemplate, parent)->GetComponent<CharacterCell>();
    card->Init(id, /*_isUsing=*/parent == UsingMinionContainer, /*_isHero=*/false);
    return card;
}

static void ShowItemCount(const Ref<Object>& counter, std::int64_t count) {
    counter->SetActive(count > 0);
    counter->GetComponentInChildren<Text>()->text = ToText(count);
}

void PartyViewController::Reload(bool showDetail) {
    if (!isBuilt) return;
    hasUpgradableItem = false;
    CancelSwapMode(showDetail);
    ShowItemCount(MinionUpgradeItem, Save().iap_minionUpgradeItem);
    ShowItemCount(EpicMinionUpgradeItem, Save().iap_epicMinionUpgradeItem);
    for (const Ref<CharacterCell>& card : usingCells) card->Refresh();
    for (const Ref<CharacterCell>& card : minionCells) card->Refresh();
    // A new minion comes behind those that were owned before, until the list is sorted again.
    std::ranges::stable_partition(minionCells, [](const Ref<CharacterCell>& card) { return !card->isLocked; });
    ArrangeList();
    teamBonusView->PartyChanged();  // a loan changes levels, too
    ShowNotice();
}

void PartyViewController::ShowNotice() { notiIcon->SetActive(hasUpgradableItem || HasMinionForFreePlace()); }

void PartyViewController::UnhideNewMinion(int id) {
    const auto& minion = PartyManager::instance->minionDatabase->datas[id];
    if (!isBuilt || !minion || !IsMinionListed(*minion)) return;
    const bool hasCard = std::ranges::any_of(minionCells, [id](const Ref<CharacterCell>& card) { return card->ID == id; });
    if (!hasCard) minionCells.push_back(MakeCard(id, MinionListContainer));
    SortingMinionList(currSortingIndex);
    ShowNotice();
}

void PartyViewController::MinionCardUpdateLevel(int id) {
    if (!Save().p_minionLevels.contains(id)) UnuseMinion(id);  // its own player's one stays in the party
    CloseDetailView();
    Reload(/*showDetail=*/false);
}

// --- The order ---

bool PartyViewController::SortingListCompareTo(int x, int y, int sortIndex) {
    const OrderedMap<int, int>& levels = Save().p_minionLevels;
    if (levels.contains(x) != levels.contains(y)) return levels.contains(x);
    const auto& minions = PartyManager::instance->minionDatabase->datas;
    const auto keys = [&](int id) {
        const auto& row = minions[id];
        const int rarity = row ? -static_cast<int>(row->rare) : 0, type = row ? static_cast<int>(row->characterType) : 0;
        if (sortIndex == BY_ID) return std::array{id, 0, 0};
        if (sortIndex == BY_LEVEL) return std::array{-levels.Get(id), rarity, id};
        if (sortIndex == BY_TYPE) return std::array{type, rarity, id};
        return std::array{rarity, id, 0};
    };
    return keys(x) < keys(y);
}

void PartyViewController::SortingMinionList(int sortIndex) {
    currSortingIndex = sortIndex;
    NewPlayerPrefs::SetInt(MINION_SORTING_KEY, sortIndex);
    std::ranges::sort(minionCells, [sortIndex](const auto& x, const auto& y) { return SortingListCompareTo(x->ID, y->ID, sortIndex); });
    ArrangeList();
    HideSortingOptions();
}

void PartyViewController::ArrangeList() {
    for (int place = 0; place < std::ssize(minionCells); ++place)
        if (MinionListContainer->Child(place) != minionCells[place]->object) minionCells[place]->object->SetSiblingIndex(place);
}

void PartyViewController::ChooseSorting(int sortIndex) {
    SortingMinionList(sortIndex);
    NewPlayerPrefs::Flush();
}

void PartyViewController::ShowSortingOptions() {
    if (SortingOptionsView->IsShown()) return HideSortingOptions();
    const std::vector<Ref<Toggle>> options = SortingOptionsView->object->GetComponentsInChildren<Toggle>();
    for (int option = 0; option < std::ssize(options); ++option) options[option]->SetOnQuietly(option == currSortingIndex);
    SortingOptionsView->Show();
}

void PartyViewController::HideSortingOptions() { SortingOptionsView->Close(); }

// --- The two items ---

void PartyViewController::OnClickMinionUpgradeItemInfo(bool show) { MinionUpgradeItemInfo->SetActive(show); }
void PartyViewController::OnClickEpicMinionUpgradeItemInfo(bool show) { EpicMinionUpgradeItemInfo->SetActive(show); }

// --- For the tutorial ---

bool PartyViewController::TutorialFindUpgradableCard() {
    tutorialUpgradableCell = nullptr;
    for (const auto* cards : {&usingCells, &minionCells})
        for (const Ref<CharacterCell>& card : *cards)
            if (!tutorialUpgradableCell && card->isUpgradable) tutorialUpgradableCell = card;
    if (!tutorialUpgradableCell) Log::Error("Can't find upgradable minion!");
    return static_cast<bool>(tutorialUpgradableCell);
}

void PartyViewController::SetUpTutorialCard() {
    const bool isFound = TutorialFindUpgradableCard();
    if (!tutorialCell) return;
    tutorialCell->object->SetActive(false);  // until it lies on the real one
    if (isFound) tutorialCell->Init(tutorialUpgradableCell->ID, /*_isUsing=*/false, /*_isHero=*/false);
}

Routine PartyViewController::MoveTutorialMinion() {
    co_await NextFrame();
    if (!tutorialCell || !tutorialUpgradableCell) co_return;
    const Ref<Rect> real = tutorialUpgradableCell->GetComponent<Rect>(), copy = tutorialCell->GetComponent<Rect>();
    if (const Ref<ScrollView> list = real->GetComponentInParent<ScrollView>()) list->Show(real, /*glide=*/false);
    tutorialCell->object->SetActive(true);
    copy->free = true;
    copy->SetAnchor("center");
    copy->SetSize(real->Size());
    copy->object->SetPosition({real->ScreenBox().Centre(), 0});
}

void PartyViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CellRef, EmptyCellRef, notiIcon, UsingMinionContainer, MinionListContainer, SwapView, SwapCellTrans, SortingOptionsView,
           MinionUpgradeItem, EpicMinionUpgradeItem, MinionUpgradeItemInfo, EpicMinionUpgradeItemInfo, teamBonusView);
    CALLS(SetUpPage, ShowSortingOptions, ChooseSorting, OnClickMinionUpgradeItemInfo, OnClickEpicMinionUpgradeItemInfo,
          CancelSwapButtonOnClick);
}

}  // namespace game
