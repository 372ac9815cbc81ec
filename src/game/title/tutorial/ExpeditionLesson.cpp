#include "game/title/tutorial/ExpeditionLesson.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionCell.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionNotices.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/title/tutorial/TitleViewTutorialManager.h"
#include "game/title/tutorial/TutorialPanel.h"

namespace game {

REGISTER(ExpeditionLesson);

constexpr int LESSON_COINS = 500;

static void RecordExpeditionsTaught() {
    Save().ex_todayCount = 0;
    Save().ex_tutored = true;
    SaveChanged(Save().ex_todayCount, Save().ex_tutored);
}

void ExpeditionLesson::End() {
    RecordExpeditionsTaught();
    ExpeditionViewController::instance->CloseView(/*expandTopPanel=*/true);
    ExpeditionViewController::instance->Init();
}

// It asks for the first minion's class, and would like the neighbouring one.
void ExpeditionLesson::MakeUpExpedition() {
    using Tag = MinionScriptData::Tag;
    ExpeditionViewController::instance->TutorialInit();
    for (const auto& [id, cards] : Save().p_minionCards) team.push_back(id);
    std::ranges::sort(team);
    team.resize(Expedition::MINION_COUNT, Expedition::EMPTY_SLOT);
    const auto& own = PartyManager::instance->minionDatabase->datas[team[0]]->Tags;
    if (own.size() < 3) Log::Warning(Format("Exped Tutorial -- first minion (ID: {0}) doesn't have enought tags.", team[0]));
    const int first = own.size() < 3 ? 2 : static_cast<int>(own[1]);

    const auto stroll = std::make_shared<ExpeditionScriptableObject>();
    stroll->UnlockedAtLevel = {0};
    stroll->CoinMultiplier = static_cast<float>(LESSON_COINS) / ExpeditionDatabase::CoinPerStamina[0];
    stroll->RequireTag = {{static_cast<Tag>(first)}};
    stroll->BonusTag = {{static_cast<Tag>(first < 4 ? first + 1 : first - 1)}};
    Row->Show(stroll->CreateNewExpedition(), stroll);
}

void ExpeditionLesson::OpenBoard() { ExpeditionViewController::instance->OpenView(); }

void ExpeditionLesson::ShowRow(bool shown) { Row->object->SetActive(shown); }

void ExpeditionLesson::OpenRow() { Row->ShowPanel(/*open=*/true); }

void ExpeditionLesson::ListMinions(bool shown) { ExpeditionViewController::instance->MinionListView->SetActive(shown); }

void ExpeditionLesson::PointAtFirstCard() {
    const auto& cards = ExpeditionViewController::instance->characterCells;
    const auto card = std::ranges::find(cards, team.at(0), [](const Ref<CharacterCell>& listed) { return listed->ID; });
    if (card != cards.end()) Panel()->targetObject = (*card)->object;
}

// Whoever these are, in the lesson they fit.
void ExpeditionLesson::Seat(int count) {
    const bool isFull = count == Expedition::MINION_COUNT;
    std::copy_n(team.begin(), count, Row->expedition->AssignedMinions.begin());
    Row->ShowMembers();
    Row->fullfilledRequirements = {1};
    Row->fullfilledBonus = {isFull ? 1 : 0};
    Row->ShowRequirements();
    Row->btn_start->interactable = isFull;
}

void ExpeditionLesson::SetOff() {
    ExpeditionViewController::instance->RefreshRemainingTeamsText(std::max(ExpeditionDatabase::FreeTeams() - 1, 0));
    Row->ShowPanel(/*open=*/false);
    SetEnd(FirebaseUtility::GetDateTime().AddSeconds(Row->expeditionData->Seconds()).Milliseconds() / 1000);
}

void ExpeditionLesson::ComeHome() { SetEnd(0); }

void ExpeditionLesson::SetEnd(std::int64_t endTime) {
    Row->expedition->Started = true;
    Row->expedition->EndTime = endTime;
    Row->ReadClock();
}

Ref<TutorialPanel> ExpeditionLesson::Panel() const { return GetComponentInParent<TitleViewTutorialManager>()->Panel(); }

// A copy goes with the tutorial, however that ends.
template <class T> Ref<T> ExpeditionLesson::CopyOntoPanel(const Ref<T>& notice) {
    const Ref<T> copy = Instantiate(notice, Panel()->object);
    copy->object->SetSiblingIndex(0);  // below what the guide says
    Destroy(copy->template GetComponent<Canvas>());
    return copy;
}

void ExpeditionLesson::AskToFinishEarly() {
    const Ref<TitleViewTutorialManager> tutorial = GetComponentInParent<TitleViewTutorialManager>();
    const auto box = CopyOntoPanel(ExpeditionViewController::instance->FastDoneNoticeObj);
    box->Init(/*fastDone=*/true, /*gem=*/0);
    box->RemainingTime->text = Row->CountDownText->text;
    box->BtnCancel->click.bound.clear();
    box->BtnConfirm->click.Add(this, [tutorial] { tutorial->TutorialGoToNext(); });
    box->BtnCancel->click.Add(this,
                              [panel = Panel()->object] { panel->FindDeep("words")->GetComponent<Text>()->SetTerm("Tut_Title_5_11a"); });
    Panel()->targetObject = box->BtnConfirm->object;
}

void ExpeditionLesson::ShowReward() {
    const Ref<TitleViewTutorialManager> tutorial = GetComponentInParent<TitleViewTutorialManager>();
    const auto reward = std::make_shared<BundleContent>(BundleContent::ContentType::Coin, LESSON_COINS);
    reward->Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    RecordExpeditionsTaught();  // with the coins, or ending the game here would bring them again
    const auto notice = CopyOntoPanel(ExpeditionViewController::instance->DoneNoticeObj);
    notice->Init(team, {reward}, /*experience=*/0);
    notice->Btn_done->click.Add(this, [tutorial] { tutorial->Advance(); });
}

void ExpeditionLesson::OnUpdate() { Row->UpdateTime(Time::delta); }

void ExpeditionLesson::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Row);
    CALLS(MakeUpExpedition, OpenBoard, ShowRow, OpenRow, ListMinions, PointAtFirstCard, Seat, SetOff, AskToFinishEarly, ComeHome,
          ShowReward);
}

}  // namespace game
