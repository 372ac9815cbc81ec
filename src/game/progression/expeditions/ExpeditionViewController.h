#pragma once

#include "game/data/tables/MinionScriptData.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class CharacterCell;
class ExpeditionCell;
class ExpeditionConfirmUseMinionController;
class ExpeditionDoneViewController;
class ExpeditionFastDoneViewController;
class ExpeditionMinionOrderViewController;
class SubBox;
struct Expedition;

// The title's expedition screen: a row for each expedition of the board, and the list from which their members are chosen.
class ExpeditionViewController : public Component {
public:
    static inline Ref<ExpeditionViewController> instance;
    static inline std::vector<MinionScriptData::Tag> MainOrderTags;  // only minions who have them all are listed

    // --- On the world page ---
    Ref<Button> Btn_Exped;
    Ref<Object> ExpedLock;
    Ref<Object> FinishedExpeditionNoticeObj;
    Ref<Text> FinishedExpeditionText;

    // --- The screen ---
    Ref<Object> View;
    Ref<Text> RemainingTeamCount;
    Ref<Object> CellContainer;
    Ref<ExpeditionCell> cellTemplate;
    Ref<Object> EmptySign;
    glm::vec4 colorProgressing{1};

    // --- Its boxes ---
    Ref<Object> MinionListView;
    Ref<Object> CharacterCellsContainer;
    Ref<CharacterCell> cardTemplate;
    Ref<ExpeditionMinionOrderViewController> MinionOrderVC;
    Ref<ExpeditionConfirmUseMinionController> ConfirmUseMinionObj;
    Ref<ExpeditionFastDoneViewController> FastDoneNoticeObj;  // all rows share it
    Ref<ExpeditionDoneViewController> DoneNoticeObj;          // a template
    Ref<SubBox> InfoPopUpObj;
    Ref<SubBox> ResetWarningMsgObj;

    // --- State ---
    bool isViewDisplaying = false;
    std::vector<Ref<ExpeditionCell>> cells;  // in the board's order; made when the screen opens
    std::vector<Ref<CharacterCell>> characterCells;
    Ref<ExpeditionCell> buyingCell;  // whose offer of another team was taken

    void Init();
    void TutorialInit();
    void OpenView();  // again while it is open: shows the board anew
    void CloseView(bool expandTopPanel);
    void UpdateView();  // after the game's clock was set
    void PlayerResetExpeditions();
    void ShowInfoPopUp();
    void HideInfoPopUp();
    void CloseResetWarningMsgObj();
    void ExpeditionBlockOnClick();

    // --- Rows ---
    void UpdateAllCells();
    int ReorderCells(int cellID, int targetPos);  // answers how far it moved
    void CreateExpedition();
    void RemoveCell(const Ref<ExpeditionCell>& row);  // and its expedition from the board

    // --- Teams ---
    bool RefreshRemainingTeams();  // the count, and the offers on the waiting rows; true: a team is free
    void RefreshRemainingTeamsText(int remainingTeams);
    void LockAllPendingCells();
    void OnBuyExpeditionUnitSuccess();
    void OnPassBought();

    // --- Members ---
    void InitMinionList();
    void OpenMemberSelection(const Ref<ExpeditionCell>& row, int slot);
    bool TakeCardTap(const Ref<CharacterCell>& card);  // false: the list isn't open, so the tap is another screen's
    void SelectMember(int minionID, bool isUsing);     // into the slot that the list was opened for
    void DeselectMember(int minionID, std::shared_ptr<Expedition> fromExpedition = nullptr);  // none: wherever it is
    void RemoveMember();
    void FillMembers(const Ref<ExpeditionCell>& row);  // by the automatic choice

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    Ref<ExpeditionCell> AddCell();
    Ref<ExpeditionCell> CellOf(int expeditionID) const;
    void CloseBoxes();
    void RefreshFinishedNotice();
    void CountResetTap();
    Routine ResetCounter(float waitDuration);
    void ShowInUse(int minionID);

    Ref<ExpeditionCell> cell;  // this slot is being filled
    int place = -1;
    int _resetClickCount = 0;
    BackEntry back;
};

}  // namespace game
