#pragma once

#include <limits>

#include "game/shell/screens/BackEntry.h"

namespace game {

class CharacterCell;
class CharacterEmptyCell;
class PartyViewMinionDetailView;
class SubBox;
class TeamBonusView;

// The party tab: the slots of the minions that come along, and the cards of all others. docs/heroes-and-minions.md tells more.
class PartyViewController : public Component {
public:
    enum SortOption { BY_ID, BY_RARITY, BY_LEVEL, BY_TYPE };

    static inline Ref<PartyViewController> instance;
    static constexpr int SELECTED_MINION = std::numeric_limits<int>::min();  // in place of an ID

    std::string CellRef, EmptyCellRef;  // keys of the two templates below, which the title loads as it starts
    Ref<Object> cellTemplate, emptyCellTemplate;
    Ref<Object> notiIcon;              // on its tab: a minion can be upgraded, or fill a free place
    Ref<Object> UsingMinionContainer;  // a child for each slot
    Ref<Object> MinionListContainer;
    Ref<Object> SwapView;
    Ref<Object> SwapCellTrans;       // carries the icon of the minion that is being placed
    Ref<SubBox> SortingOptionsView;  // its toggles are the options, in their order
    Ref<Object> MinionUpgradeItem;   // this and the next: counters with a text
    Ref<Object> EpicMinionUpgradeItem;
    Ref<Object> MinionUpgradeItemInfo;
    Ref<Object> EpicMinionUpgradeItemInfo;
    Ref<TeamBonusView> teamBonusView;

    std::vector<Ref<CharacterCell>> usingCells;   // of the filled slots
    std::vector<Ref<CharacterCell>> minionCells;  // as listed; those of the party's minions are hidden
    Ref<CharacterCell> selectedCell;              // tapped last: what the detail view, a swap and an upgrade are about
    Ref<PartyViewMinionDetailView> detailView;    // while it is open
    Ref<CharacterCell> tutorialCell;              // the tutorial's copy of the next one; may be none
    Ref<CharacterCell> tutorialUpgradableCell;
    bool hasUpgradableItem = false;  // raised by the cards
    bool isSwapMode = false;
    int currSortingIndex = BY_RARITY;

    // --- The list ---
    void Init();
    void SetUpPage();
    void Reload(bool showDetail);              // ends the swap mode
    void MinionsChanged() { isStale = true; }  // cards have come; many in a frame cost one Reload()
    void UnhideNewMinion(int id);
    void MinionCardUpdateLevel(int id);  // its loan has ended
    void SortingMinionList(int sortIndex);
    static bool SortingListCompareTo(int x, int y, int sortIndex);  // x comes first
    void ShowSortingOptions();
    void HideSortingOptions();  // nothing while they are hidden
    void OnClickMinionUpgradeItemInfo(bool show);
    void OnClickEpicMinionUpgradeItemInfo(bool show);

    // --- The slots ---
    void StartSwapMode();
    void CancelSwapMode(bool showDetail);
    void SwapCells(const Ref<CharacterCell>& to);
    void SwapCells(const Ref<CharacterEmptyCell>& to);
    void UnuseMinion(int minionID);  // out of the party

    // --- The selected minion ---
    void SelectCell(const Ref<CharacterCell>& cell);
    void UnloadDetailView();  // and what else of this tab the back key would close
    std::int64_t UpgradeCost() const;
    void Upgrade();                 // nothing when it can't be paid
    bool Decompose(int cardCount);  // false: there aren't so many

    // --- For the tutorial ---
    bool TutorialFindUpgradableCard();
    void SetUpTutorialCard();
    Routine MoveTutorialMinion();

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    Ref<CharacterCell> MakeCard(int id, const Ref<Object>& parent);
    void ArrangeList();
    void ChooseSorting(int sortIndex);
    void ShowParty();
    void PartyChanged();
    void ShowNotice();
    void CancelSwapButtonOnClick();
    void Place(int slot);
    Routine FlyTo(glm::vec3 target);
    void CloseDetailView();
    void ShowSelectedChanged();

    bool isBuilt = false;
    bool isStale = false;
    glm::vec2 swapCellHome{0};  // anchored, so it holds in a window of any size
    BackEntry swapBack;
};

}  // namespace game
