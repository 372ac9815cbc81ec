#include "game/title/tutorial/ExpeditionLesson.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionNotices.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/title/tutorial/TitleViewTutorialManager.h"

namespace game {

REGISTER(ExpeditionLesson);

enum RowState { ROW_WAITS, ROW_RUNS, ROW_DONE };

static void RecordExpeditionsTaught() {
    Save().ex_todayCount = 0;
    Save().ex_tutored = true;
    SaveChanged(Save().ex_todayCount, Save().ex_tutored);
}

void ExpeditionLesson::Enter(int panel) {
    constexpr int HOURS_AWAY = 1;
    Row->SetActive(panel >= 3 && panel <= 11 && panel != 10);
    ShowOnly(States, panel <= 7 ? ROW_WAITS : panel <= 10 ? ROW_RUNS : ROW_DONE);
    if (panel == 5) {
        const Ref<TitleViewTutorialManager> tutorial = GetComponentInParent<TitleViewTutorialManager>();
        const Ref<CharacterCell> card = tutorial->MakeCard(tutorial->Panel());
        if (card) card->Init(team.at(0), false, false);
        if (card) tutorial->PointAt(card->object);
    }
    if (panel == 8) timeLeft.Start(FirebaseUtility::GetDateTime().AddHours(HOURS_AWAY));
    if (panel == 10) AskToFinishEarly();
    if (panel == 12) ShowReward();
}

void ExpeditionLesson::Leave(int panel) {
    switch (panel) {
        case 0: ExpeditionViewController::instance->TutorialInit(); return ChooseTeam();
        case 1: ExpeditionViewController::instance->OpenView(); return ShowFreeTeams(1);
        case 4: return ExpeditionViewController::instance->MinionListView->SetActive(true);
        case 5:
            ExpeditionViewController::instance->MinionListView->SetActive(false);
            ShowRequirement(0, 1);
            return ShowMembers(1);
        case 6: ShowRequirement(1, 1); return ShowMembers(static_cast<int>(team.size()));
        case 7: return ShowFreeTeams(0);
        default: return;
    }
}

void ExpeditionLesson::End() {
    RecordExpeditionsTaught();
    ExpeditionViewController::instance->CloseView(/*expandTopPanel=*/true);
    ExpeditionViewController::instance->Btn_Exped->interactable = true;
    ExpeditionViewController::instance->Btn_Exped->Label()->color = glm::vec4(1);
    ExpeditionViewController::instance->Init();
}

// The row asks for the first minion's class, and for its neighbour.
void ExpeditionLesson::ChooseTeam() {
    for (const auto& [id, cards] : Save().p_minionCards) team.push_back(id);
    std::ranges::sort(team);
    team.resize(std::min(team.size(), Members.size()));
    const auto& own = PartyManager::instance->minionDatabase->datas[team.at(0)]->Tags;
    if (own.size() < 3) Log::Warning(Format("Exped Tutorial -- first minion (ID: {0}) doesn't have enought tags.", team[0]));
    const int first = own.size() < 3 ? 2 : static_cast<int>(own[1]);
    tags = {first, first < 4 ? first + 1 : first - 1};
    ShowRequirement(0, 0);
    ShowRequirement(1, 0);
}

void ExpeditionLesson::ShowRequirement(int index, int met) {
    Requirements.at(index)->text =
        Format("{0} {1} {2}/1", Translations::Get("EthnicitySet"), Translations::Get("TypeTag_" + ToText(tags.at(index))), met);
}

void ExpeditionLesson::ShowMembers(int count) {
    for (int i = 0; i < count; ++i) Members.at(i)->SetPicture("Icon_" + PartyManager::instance->minionDatabase->datas[team.at(i)]->Name);
}

void ExpeditionLesson::ShowFreeTeams(int count) {
    ExpeditionViewController::instance->RemainingTeamCount->text = Format("{0}/{1}", count, ExpeditionDatabase::MaxPlayerExpeditionCount());
    ExpeditionViewController::instance->RemainingTeamCount->color = count > 0 ? glm::vec4(1) : glm::vec4(1, 0, 0, 1);
}

// A copy goes with the tutorial, however that ends.
Ref<Object> ExpeditionLesson::CopyOntoPanel(const Ref<Object>& notice) {
    const Ref<Object> copy = Instantiate(notice, GetComponentInParent<TitleViewTutorialManager>()->Panel());
    copy->SetSiblingIndex(0);  // below what the guide says
    copy->SetActive(true);
    return copy;
}

void ExpeditionLesson::AskToFinishEarly() {
    const Ref<TitleViewTutorialManager> tutorial = GetComponentInParent<TitleViewTutorialManager>();
    const auto box =
        CopyOntoPanel(ExpeditionViewController::instance->FastDoneNoticeObj)->GetComponentInChildren<ExpeditionFastDoneViewController>();
    box->Init(/*fastDone=*/true, /*gem=*/0);
    box->BtnConfirm->click.bound.clear();
    box->BtnCancel->click.bound.clear();
    box->BtnConfirm->click.Add(this, [tutorial] { tutorial->TutorialGoToNext(); });
    box->BtnCancel->click.Add(this,
                              [panel = tutorial->Panel()] { panel->FindDeep("words")->GetComponent<Text>()->SetTerm("Tut_Title_5_11a"); });
    tutorial->PointAt(box->BtnConfirm->object);
}

void ExpeditionLesson::ShowReward() {
    constexpr int COINS = 500;
    const Ref<TitleViewTutorialManager> tutorial = GetComponentInParent<TitleViewTutorialManager>();
    const auto reward = std::make_shared<BundleContent>();
    reward->firstValue = COINS;
    reward->Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    RecordExpeditionsTaught();  // with the coins, or ending the game here would bring them again
    const auto notice =
        CopyOntoPanel(ExpeditionViewController::instance->DoneNoticeObj)->GetComponentInChildren<ExpeditionDoneViewController>();
    notice->Init(team, {reward});
    notice->Btn_done->click.Add(this, [tutorial] { tutorial->Advance(); });
}

void ExpeditionLesson::OnUpdate() { timeLeft.Advance(Time::delta, TimeLeftText, "TimeLeft"); }

void ExpeditionLesson::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Row, Requirements, Members, States, TimeLeftText);
}

}  // namespace game
