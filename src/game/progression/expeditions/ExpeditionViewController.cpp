#include "game/progression/expeditions/ExpeditionViewController.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionCell.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionMinionOrderViewController.h"
#include "game/progression/expeditions/ExpeditionNotices.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(ExpeditionViewController);

void ExpeditionViewController::OnCreate() { instance = this; }

void ExpeditionViewController::Init() {
    FirebaseLoginManager::instance->CatchUp([] { PartyManager::instance->expeditionDatabase->PrepareBoard(); });
    const bool isLocked = ExpeditionDatabase::IsLocked();
    ExpedLock->SetActive(isLocked);
    Btn_Exped->interactable = !isLocked;
    Btn_Exped->Label()->color = isLocked ? glm::vec4(0.5f, 0.5f, 0.5f, 1) : glm::vec4(1);
    MainOrderTags.clear();
    RefreshFinishedNotice();
    if (isViewDisplaying) OpenView();  // with the new board
}

void ExpeditionViewController::TutorialInit() {
    UpdateAllCells();
    InitMinionList();
    RefreshFinishedNotice();
}

void ExpeditionViewController::OpenView() {
    if (!FirebaseUtility::IsClockSet()) return Log::Warning("Expedition -- can't open view because DateTime is incorrect.");
    if (!std::exchange(isViewDisplaying, true)) {
        back.Push(this, [this] { CloseView(/*expandTopPanel=*/true); });
    }
    View->SetActive(true);
    CloseBoxes();
    UpdateAllCells();
    InitMinionList();
    TitleViewMenuManager::instance->ShowPlayerIconPanel(/*expand=*/false);
}

void ExpeditionViewController::CloseView(bool expandTopPanel) {
    isViewDisplaying = false;
    CloseBoxes();
    View->SetActive(false);
    back.Pop();
    TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    if (expandTopPanel) title.ShowPlayerIconPanel(/*expand=*/true);
    if (title.landmarkViewController) title.landmarkViewController->SetUpTitleViewHero();
    RefreshFinishedNotice();
}

// They belong to rows, which may be others when the screen is seen again.
void ExpeditionViewController::CloseBoxes() {
    for (const Ref<Object>& box : {ConfirmUseMinionObj->object, MinionOrderVC->object, MinionListView, FastDoneNoticeObj->object,
                                   InfoPopUpObj->object, ResetWarningMsgObj->object})
        box->SetActive(false);
}

void ExpeditionViewController::UpdateView() {
    RefreshFinishedNotice();
    if (!isViewDisplaying) return;
    for (const Ref<ExpeditionCell>& row : cells) row->ReadClock();
}

void ExpeditionViewController::RefreshFinishedNotice() {
    const int count = ExpeditionDatabase::CountOnBoard([](const Expedition& entry) { return entry.IsClaimable(); });
    FinishedExpeditionNoticeObj->SetActive(count > 0);
    FinishedExpeditionText->text = ToText(count);
}

void ExpeditionViewController::OnUpdate() {
    if (!isViewDisplaying) return;
    for (const Ref<ExpeditionCell>& row : cells) row->UpdateTime(Time::delta);
}

// The last minion that was needed may have come since the title was entered.
void ExpeditionViewController::ExpeditionBlockOnClick() {
    TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    title.CheckTutorial();
    if (title.currTutorialPhase == TitleViewMenuManager::EXPEDITIONS) return title.StartTutorial(title.currTutorialPhase, 0);
    ReferenceAssets::instance->DisplayFailureMessage("Msg_ExpeditionBlock", /*isSuccess=*/false);
}

// --- Rows ---

void ExpeditionViewController::UpdateAllCells() {
    ExpeditionDatabase::PutRunningBehindCompleted();
    CellContainer->DestroyChildren();
    cells.clear();
    for (const int id : Save().ex_expeditionsOrder) AddCell()->Init(Save().ex_expeditions.at(id));
    RefreshRemainingTeams();
}

Ref<ExpeditionCell> ExpeditionViewController::AddCell() { return cells.emplace_back(Instantiate(cellTemplate, CellContainer)); }

// None until the screen has shown it.
Ref<ExpeditionCell> ExpeditionViewController::CellOf(int expeditionID) const {
    const auto found = std::ranges::find(cells, expeditionID, [](const Ref<ExpeditionCell>& row) { return row->expedition->ExpeditionID; });
    return found == cells.end() ? nullptr : *found;
}

int ExpeditionViewController::ReorderCells(int cellID, int targetPos) {
    std::vector<int>& order = Save().ex_expeditionsOrder;
    const Ref<ExpeditionCell> row = CellOf(cellID);
    if (!row) return 0;
    const int from = row->object->SiblingIndex(), to = std::clamp(targetPos, 0, static_cast<int>(order.size()) - 1);
    if (from == to) return 0;
    row->object->SetSiblingIndex(to);
    std::erase(cells, row);
    cells.insert(cells.begin() + to, row);
    std::erase(order, cellID);
    order.insert(order.begin() + to, cellID);
    SaveChanged(order);
    return to - from;
}

void ExpeditionViewController::CreateExpedition() {
    const int id = PartyManager::instance->expeditionDatabase->AssignNewExpedition(/*saveData=*/true);
    Log::Info(Format("Expedition -- assign expedition (ID: {0})", id));
    if (id < 0) return Log::Warning(Format("Expedition -- assigned expeditionID (ID:{0}) is invalid. skipped creating.", id));
    AddCell()->Init(Save().ex_expeditions.at(id));
}

void ExpeditionViewController::RemoveCell(const Ref<ExpeditionCell>& row) {
    ExpeditionDatabase::Remove(row->expedition->ExpeditionID);
    std::erase(cells, row);
    Destroy(row->object);
    RefreshRemainingTeams();
    CellContainer->GetComponentInParent<ScrollView>()->SetNormalizedPosition({0, 1});
}

// --- Teams ---

bool ExpeditionViewController::RefreshRemainingTeams() {
    const int free = ExpeditionDatabase::FreeTeams();
    RefreshRemainingTeamsText(std::max(free, -1));
    EmptySign->SetActive(cells.empty() && !ExpeditionDatabase::IsLocked());
    for (const Ref<ExpeditionCell>& row : cells) row->LockedObj->SetActive(false);
    if (free <= 0) LockAllPendingCells();
    return free > 0;
}

void ExpeditionViewController::RefreshRemainingTeamsText(int remainingTeams) {
    RemainingTeamCount->text = Format("{0}/{1}", remainingTeams, ExpeditionDatabase::MaxPlayerExpeditionCount());
    RemainingTeamCount->color = remainingTeams > 0 ? glm::vec4(1) : glm::vec4(1, 0.55f, 0.45f, 1);
}

// Room for another team is offered once it is known which teams the player has.
void ExpeditionViewController::LockAllPendingCells() {
    if (!IAPManager::instance->passes) return;
    for (const Ref<ExpeditionCell>& row : cells)
        if (!row->expedition->Started) row->InitEmpty(ExpeditionDatabase::HasGemTeam(), ExpeditionDatabase::HasPassTeam());
}

void ExpeditionViewController::OnBuyExpeditionUnitSuccess() {
    if (!View->Active()) return;
    RefreshRemainingTeams();
    ReferenceAssets::instance->DisplayFailureMessage("PurchaseSuccess", /*isSuccess=*/true);
}

void ExpeditionViewController::OnPassBought() {
    if (!View->Active()) return;
    if (buyingCell) ReorderCells(buyingCell->expedition->ExpeditionID, ExpeditionDatabase::MaxPlayerExpeditionCount());
    RefreshRemainingTeams();
}

// --- The help, and the way to give up the day's board ---

void ExpeditionViewController::ShowInfoPopUp() {
    InfoPopUpObj->Show();
    CountResetTap();
}

void ExpeditionViewController::HideInfoPopUp() { InfoPopUpObj->Close(); }

void ExpeditionViewController::CloseResetWarningMsgObj() { ResetWarningMsgObj->Close(); }

void ExpeditionViewController::CountResetTap() {
    constexpr float WITHIN = 2;  // seconds
    if (ExpeditionDatabase::IsDayOver()) return;
    if (++_resetClickCount == 1) StartRoutine(ResetCounter(WITHIN));
}

Routine ExpeditionViewController::ResetCounter(float waitDuration) {
    constexpr int TAPS = 4;
    const double end = Time::now + waitDuration;
    while (_resetClickCount < TAPS && Time::now < end) co_await NextFrame();
    if (std::exchange(_resetClickCount, 0) < TAPS || !isViewDisplaying) co_return;
    HideInfoPopUp();
    ResetWarningMsgObj->Show();
}

void ExpeditionViewController::PlayerResetExpeditions() {
    ExpeditionDatabase::EndTheDay();
    Init();
}

void ExpeditionViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Btn_Exped, ExpedLock, FinishedExpeditionNoticeObj, FinishedExpeditionText);
    FIELDS(View, RemainingTeamCount, CellContainer, cellTemplate, EmptySign, colorProgressing);
    FIELDS(MinionListView, CharacterCellsContainer, cardTemplate, MinionOrderVC, ConfirmUseMinionObj);
    FIELDS(FastDoneNoticeObj, DoneNoticeObj, InfoPopUpObj, ResetWarningMsgObj);
    CALLS(OpenView, CloseView, ExpeditionBlockOnClick, RemoveMember);
    CALLS(ShowInfoPopUp, HideInfoPopUp, CloseResetWarningMsgObj, PlayerResetExpeditions);
}

}  // namespace game
