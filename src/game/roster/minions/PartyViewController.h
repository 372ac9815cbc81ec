#pragma once

#include "game/Prelude.h"

namespace game {

class PartyViewMinionDetailView;
class CharacterCell;
class CharacterEmptyCell;

// The minion screen of the title scene.
class PartyViewController : public Component {
public:
    static inline Ref<PartyViewController> instance;

    std::string CellRef, EmptyCellRef;  // keys of the two templates below, which the title loads as it starts
    Ref<Object> cellTemplate, emptyCellTemplate;
    Ref<Object> notiIcon;  // on its tab: a minion can be upgraded
    std::vector<Ref<CharacterCell>> minionCells;
    Ref<Object> UsingMinionContainer;
    Ref<PartyViewMinionDetailView> detailView;  // while it is open
    Ref<CharacterCell> tutorialCell;            // the tutorial's copy of the next one; may be none
    Ref<CharacterCell> tutorialUpgradableCell;
    bool hasUpgradableItem = false;
    bool isSwapMode = false;

    void Init();
    void SelectCell(const Ref<CharacterCell>& cell);
    void SwapCells(const Ref<CharacterCell>& to);
    void SwapCells(const Ref<CharacterEmptyCell>& to);
    void Reload(bool showDetail);
    void UnloadDetailView();
    void HideSortingOptions();  // nothing while they are hidden
    void OnClickMinionUpgradeItemInfo(bool show);
    void OnClickEpicMinionUpgradeItemInfo(bool show);
    void Upgrade();
    void SetUpTutorialCard();
    Routine MoveTutorialMinion();
    void UnhideNewMinion(int id);
    void MinionCardUpdateLevel(int id);
    void UnuseMinion(int minionID);                                 // out of the party
    static bool SortingListCompareTo(int x, int y, int sortIndex);  // x comes first

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
