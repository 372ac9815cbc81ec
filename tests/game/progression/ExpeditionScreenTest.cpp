#include <gtest/gtest.h>

#include "engine/views/Views.h"
#include "game/Title.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionCell.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/shell/scenes/SceneController.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

// The board begins with the market day (3: an hour, 2 stamina, anybody may go) and the toll bridge (9: needs a squire).
void OpenBoard(const std::string& more = "{}") {
    Play(R"(set clock 2026-03-04T12:00:00; prepare saves/Rich.json
        prepare {"ex_expeditions": {"3": {"ExpeditionID": 3}, "9": {"ExpeditionID": 9}}, "lastMissionUpdate": 1772625600000})");
    Play("prepare " + more + "; call parts/ToTitle.txt; home; press Btn_Exped; run 0.1");
}

void Fill(const std::string& row) { Play("press " + row + "; run 0.5; press " + row + "/SelectMemberCell/controls/btn_autoArrange"); }

void Send(const std::string& row) {
    Fill(row);
    Play("press btn_start; run 1");
}

ExpeditionViewController& Board() { return *ExpeditionViewController::instance; }

TEST(ExpeditionScreen, AStartTakesItsStaminaATeamAndItsMembers) {
    OpenBoard();
    const std::string playCost = TitleViewMenuManager::instance->PlayButtonText->text;
    Play("mark");
    Send("Expedition3");
    Play("gained s_stamina -2; expect RemainingTeamCount 1/2");
    EXPECT_EQ(TitleViewMenuManager::instance->PlayButtonText->text, playCost);
    EXPECT_EQ(Board().characterCells.size(), Save().p_minionCards.size() - 4);
}

// The passes, which add a team, are still being read.
TEST(ExpeditionScreen, AnEarlyLookShowsTheBoardAndSellsNoTeam) {
    Play("prepare saves/Rich.json; set delay 1; press StartButton 20; until Btn_Exped 60; press Btn_Exped 5; run 0.5");
    EXPECT_EQ(Board().cells.size(), 6u);
    Play("until-gone LockedObj 0.1; run 20; expect RemainingTeamCount 2/2; until-gone LockedObj 0.1");
}

TEST(ExpeditionScreen, OpensWithTheTwelfthMinionThatIsTheirOwn) {
    Play(R"(set clock 2026-03-04T12:00:00; prepare saves/Rich.json; prepare {"ex_tutored": false, "ex_todayCount": -1})");
    Play(
        R"(prepare {"p_minionLevels": {"1": 3, "2": 0, "3": 1, "4": 1, "5": 0, "6": 0, "7": 0, "9": 1, "10": 0, "12": 0, "13": 1, "25": 9}})");
    Play(
        R"(prepare {"p_minionCards": {"1": 3, "2": 0, "3": 1, "4": 1, "5": 0, "6": 0, "7": 0, "9": 1, "10": 0, "12": 0, "13": 1, "25": 0}})");
    Play(R"(prepare {"p_timeLimitMinions": {"25": "-1|03-09-2026"}})");
    Play("call parts/ToTitle.txt; home; press ExpedLock; until FailureMessageBox 1; run 3");
    PartyManager::instance->AddMinionCards(14, 1);
    Play("press ExpedLock; until Expeditions1 10");
}

TEST(ExpeditionScreen, MembersMoveBetweenRowsAndTheParty) {
    OpenBoard();
    Play("press Expedition3; run 0.5; press member1; press Recruit2; save ex_expeditions/3/AssignedMinions/0 2");
    Play("press Expedition9; run 0.5; press member2; press Recruit2; save ex_expeditions/3/AssignedMinions/0 8192");
    Play("press member1; press Recruit1; press btn_cancel; save p_usingMinion/0 1; press Recruit1; press btn_confirm");
    Play("save p_usingMinion/0 8192; save ex_expeditions/9/AssignedMinions [1,2,8192,8192]");
    EXPECT_FALSE(Board().cells.at(1)->btn_start->interactable) << "two slots are empty";
    Play("press member2; press RemoveButton; key Back; run 0.1");
    Board().DeselectMember(1);
    Play("save ex_expeditions/9/AssignedMinions [8192,8192,8192,8192]");
}

TEST(ExpeditionScreen, TheFilterCountsOnlyWhenItIsApplied) {
    OpenBoard();
    Play("press Expedition3; run 0.5; press member1; press OrderButton; press TagHealer; press Sort2; key Back; run 0.1");
    EXPECT_EQ(Board().characterCells.size(), Save().p_minionCards.size());
    Play("press OrderButton; press TagRanger; press TagMage; press TagFemale; press ApplyButton");
    ASSERT_EQ(Board().characterCells.size(), 2u);
    EXPECT_EQ(Board().characterCells[0]->ID, 3);
    Play("press OrderButton; press TagMage; press TagFemale; press ApplyButton");
    EXPECT_EQ(Board().characterCells.size(), Save().p_minionCards.size());
}

TEST(ExpeditionScreen, AStartThatFailsOrIsOvertakenByMidnightCostsNothing) {
    OpenBoard();
    Fill("Expedition3");
    Play("mark; set offline true; press btn_start; run 1; kept s_stamina; save ex_expeditions/3/Started false");
    Play("set offline false; press NoInternetRetryButton; run 2");
    ReturnAt("2026-03-04T23:59:55");
    Play("set delay 6; press btn_start; run 8; kept s_stamina");
    for (const auto& [id, expedition] : Save().ex_expeditions) EXPECT_FALSE(expedition->Started) << id;
}

TEST(ExpeditionScreen, GemsBringATeamHomeUnlessItIsThereAlready) {
    OpenBoard(R"({"iap_gem": 100})");
    Send("Expedition3");
    Send("Expedition9");
    Play("mark; press Expedition9/summary/CardButtonsContainer/FastDoneButton; press BtnConfirm; kept iap_gem; press BtnCancel");
    Play("press Expedition3/summary/CardButtonsContainer/FastDoneButton; press BtnConfirm; gained iap_gem -60; until ClaimButton 0.1");

    ReturnAt("2026-03-04T15:59:50");
    Play("mark; press FastDoneButton; until-gone FastDoneNoticeObj 30; kept iap_gem");
    EXPECT_TRUE(Save().ex_expeditions.at(9)->IsClaimable());
}

TEST(ExpeditionScreen, AThirdTeamIsBoughtOnce) {
    OpenBoard(R"({"iap_gem": 2000})");
    Send("Expedition3");
    Send("Expedition9");
    Play("expect RemainingTeamCount 0/2; press FastDoneButton; key Back; run 0.1; press btn_buyByGem; press BtnConfirm");
    Play("save iap_gem 1000; save ex_locked 2; expect RemainingTeamCount 1/3; until-gone LockedObj 0.1");
    EXPECT_TRUE(Save().ex_expeditions.at(3)->IsRunning()) << "the box has forgotten what it was first opened for";
    Board().LockAllPendingCells();
    Play("until-gone btn_buyByGem 0.1; until btn_buyByPass 0.1");
}

TEST(ExpeditionScreen, MidnightKeepsWhoIsAwayAndRefillsAClearedBoard) {
    OpenBoard();
    Play("press Btn_Info; press Btn_Info; press Btn_Info; run 2.1; until-gone ResetWarningMsgObj 0.1; key Back; run 0.1");
    ReturnAt("2026-03-04T23:59:40");
    Send("Expedition9");
    const std::size_t backEntries = SceneController::instance->backActions.size();
    const std::shared_ptr<Expedition> waiting = Save().ex_expeditions.at(3);
    Play("run 25");
    EXPECT_TRUE(Board().cells.at(0)->expedition->IsRunning());
    EXPECT_NE(Save().ex_expeditions.Get(3), waiting);
    EXPECT_EQ(Board().cells.size(), 6u);
    EXPECT_EQ(SceneController::instance->backActions.size(), backEntries);

    Play("press Btn_Info; press Btn_Info; press Btn_Info; press Btn_Info; press ClearBoardButton 1; until EmptySign 0.1; key Back; run 1");
    ReturnAt("2026-03-06T08:00:00");
    Play("home; press Btn_Exped");
    EXPECT_EQ(Board().cells.size(), 6u);
}

}  // namespace
