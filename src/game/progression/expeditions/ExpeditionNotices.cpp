#include "game/progression/expeditions/ExpeditionNotices.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardNews.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/CharacterIcon.h"
#include "game/run/items/LootCard.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

REGISTER(ExpeditionFastDoneViewController);
REGISTER(ExpeditionDoneViewController);
REGISTER(ExpeditionConfirmUseMinionController);

// --- For gems ---

void ExpeditionFastDoneViewController::Init(bool fastDone, int gem) {
    object->SetActive(true);
    Title->SetTerm(fastDone ? "Exped_MissionNotYetDone" : "Exped_UnlockTeamConfirmBox_Title");
    RemainingTime->object->SetActive(fastDone);
    Desc->SetTerm(fastDone ? "Exped_ConfirmFastDone" : "Exped_UnlockTeamConfirmBox_byGems", {ToText(gem)});
}

void ExpeditionFastDoneViewController::ViewBGOnClick() { BtnCancel->click.Invoke(); }

void ExpeditionFastDoneViewController::OnDisable() {
    hidden.Invoke();
    for (Event<>* event : {&hidden, &BtnConfirm->click, &BtnCancel->click}) event->RemoveAll();
}

void ExpeditionFastDoneViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Title, RemainingTime, Desc, BtnConfirm, BtnCancel);
    CALLS(ViewBGOnClick);
}

// --- The rewards ---

void ExpeditionDoneViewController::Init(const std::vector<int>& memberIds, const std::vector<std::shared_ptr<BundleContent>>& contents,
                                        int experience) {
    constexpr int STAND_IN = 1;  // for a member who was called to the party meanwhile
    constexpr std::size_t CARDS_IN_A_ROW = 5;
    const auto& minions = PartyManager::instance->minionDatabase->datas;
    for (std::size_t i = 0; i < team.size(); ++i)
        team[i]->Init(minions[i < memberIds.size() && minions.Has(memberIds[i]) ? memberIds[i] : STAND_IN], /*showType=*/true);

    RewardsContainer->GetComponent<Rect>()->SetPosition({0, contents.size() > CARDS_IN_A_ROW ? 150 : 60});
    for (std::size_t i = 0; i < contents.size(); ++i) {
        const int row = static_cast<int>(i / CARDS_IN_A_ROW);
        if (row == RewardsContainer->ChildCount()) Instantiate(RewardsContainer->Child(0), RewardsContainer)->DestroyChildren();
        const Ref<LootCard> card = rewards.emplace_back(Instantiate(cardTemplate, RewardsContainer->Child(row)));
        card->Init(*contents[i]);
        card->object->FindDeep("New!")->SetActive(contents[i]->getNew);
    }
    Experience->SetTerm("Exped_Experience", {ToText(experience)});
    Experience->object->SetActive(experience > 0);
    StartRoutine(PlayAnim(2.5f));
}

Routine ExpeditionDoneViewController::PlayAnim(float delay) {
    co_await Seconds(delay);
    GetComponent<Button>()->click.bound.clear();  // nothing is left to skip
    if (!rewards.empty()) AudioManager::Play("DrawCardOpen");
    for (const Ref<LootCard>& card : rewards) card->anim->Play("Exped_CardReveal");
    co_await Seconds(1.2);  // to see them
    if (news) news->RunPopUpActions();
}

void ExpeditionDoneViewController::Dismiss() {
    if (news) news->RunPopUpActions();
    Destroy(object);
}

void ExpeditionDoneViewController::SkipRewardAnim() {
    StopAllRoutines();
    GetComponent<ClipPlayer>()->Play("Exped_RewardsDeadIdle");
    StartRoutine(PlayAnim(0));
}

void ExpeditionDoneViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(team, RewardsContainer, cardTemplate, Btn_done, Experience);
    CALLS(SkipRewardAnim, Dismiss);
}

// --- Out of the party ---

void ExpeditionConfirmUseMinionController::Init(const Ref<CharacterCell>& card) {
    cell = card;
    container->DestroyChildren();
    Instantiate(ExpeditionViewController::instance->cardTemplate, container)->Init(card->ID, /*isUsing=*/false, /*isHero=*/false);
    object->SetActive(true);
}

void ExpeditionConfirmUseMinionController::Confirm() {
    Cancel();
    ExpeditionViewController::instance->SelectMember(cell->ID, cell->isUsing);
}

void ExpeditionConfirmUseMinionController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(container);
    CALLS(Confirm, Cancel);
}

}  // namespace game
