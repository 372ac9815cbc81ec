#include "game/title/tutorial/ExpeditionLesson.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/BundleContent.h"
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

namespace game {

REGISTER(ExpeditionLesson);

constexpr int LESSON_COINS = 500;

static void RecordExpeditionsTaught() {
    Save().ex_todayCount = 0;
    Save().ex_tutored = true;
    SaveChanged(Save().ex_todayCount, Save().ex_tutored);
}

void ExpeditionLesson::Enter(int panel) {
    Row->object->SetActive(panel >= 2 && panel <= 11 && panel != 5 && panel != 10);
    if (panel >= 3) Row->ShowPanel(/*open=*/panel <= 7);
    if (panel == 5) {
        const Ref<TitleViewTutorialManager> tutorial = GetComponentInParent<TitleViewTutorialManager>();
        const auto& cards = ExpeditionViewController::instance->characterCells;
        const auto card = std::ranges::find(cards, team.at(0), [](const Ref<CharacterCell>& listed) { return listed->ID; });
        if (card != cards.end()) tutorial->PointAt((*card)->object);
    }
    if (panel == 8) SetEnd(FirebaseUtility::GetDateTime().AddSeconds(Row->expeditionData->Seconds()).Milliseconds() / 1000);
    if (panel == 10) AskToFinishEarly();
    if (panel == 11) SetEnd(0);
    if (panel == 12) ShowReward();
}

void ExpeditionLesson::Leave(int panel) {
    ExpeditionViewController& screen = *ExpeditionViewController::instance;
    switch (panel) {
        case 0: screen.TutorialInit(); return MakeUpExpedition();
        case 1: screen.OpenView(); return screen.RefreshRemainingTeamsText(1);
        case 4: return screen.MinionListView->SetActive(true);
        case 5: screen.MinionListView->SetActive(false); return Seat(1);
        case 6: return Seat(Expedition::MINION_COUNT);
        case 7: return screen.RefreshRemainingTeamsText(0);
        default: return;
    }
}

void ExpeditionLesson::End() {
    RecordExpeditionsTaught();
    ExpeditionViewController::instance->CloseView(/*expandTopPanel=*/true);
    ExpeditionViewController::instance->Init();
}

// It asks for the first minion's class, and would like the neighbouring one.
void ExpeditionLesson::MakeUpExpedition() {
    using Tag = MinionScriptData::Tag;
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

void ExpeditionLesson::SetEnd(std::int64_t endTime) {
    Row->expedition->Started = true;
    Row->expedition->EndTime = endTime;
    Row->ReadClock();
}

// A copy goes with the tutorial, however that ends.
template <class T> Ref<T> ExpeditionLesson::CopyOntoPanel(const Ref<T>& notice) {
    const Ref<T> copy = Instantiate(notice, GetComponentInParent<TitleViewTutorialManager>()->Panel());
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
                              [panel = tutorial->Panel()] { panel->FindDeep("words")->GetComponent<Text>()->SetTerm("Tut_Title_5_11a"); });
    tutorial->PointAt(box->BtnConfirm->object);
}

void ExpeditionLesson::ShowReward() {
    const Ref<TitleViewTutorialManager> tutorial = GetComponentInParent<TitleViewTutorialManager>();
    const auto reward = std::make_shared<BundleContent>();
    reward->firstValue = LESSON_COINS;
    reward->Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    RecordExpeditionsTaught();  // with the coins, or ending the game here would bring them again
    const auto notice = CopyOntoPanel(ExpeditionViewController::instance->DoneNoticeObj);
    notice->Init(team, {reward});
    notice->Btn_done->click.Add(this, [tutorial] { tutorial->Advance(); });
}

void ExpeditionLesson::OnUpdate() { Row->UpdateTime(Time::delta); }

void ExpeditionLesson::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Row);
}

}  // namespace game
