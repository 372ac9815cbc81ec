#include "game/roster/details/DecomposeMinionView.h"

#include "engine/content/Content.h"
#include "engine/motion/Tween.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(DecomposeMinionView);

void DecomposeMinionView::Init() {
    back.Push(this, [this] { CloseView(); });
    const Ref<CharacterCell> currCell = PartyViewController::instance->selectedCell;
    currID = currCell->ID;
    mpPerCard = TokensPerCard(currCell->data->rare);
    CurrMPText->text = ToText(Save().mp_minionMP);
    ShowCard();
    SetCount(0);
}

void DecomposeMinionView::ShowCard() {
    CardContainer->DestroyChildren();
    const Ref<Object> card = Instantiate(PartyViewController::instance->cellTemplate, CardContainer);
    card->GetComponent<CharacterCell>()->Init(currID, /*_isUsing=*/false, /*_isHero=*/false);
}

int DecomposeMinionView::SpareCards() const { return std::max(Save().p_minionCards.Get(currID), 0); }

void DecomposeMinionView::SetCount(int count) {
    decomposeCount = std::clamp(count, 0, SpareCards());
    DecomposeCountText->text = ToText(decomposeCount);
    DecomposeMPGainText->text = ToText(decomposeCount * mpPerCard);
    ConfirmDecomposeButton->interactable = decomposeCount > 0;
}

void DecomposeMinionView::ChangeDecomposeCount(int changeAmount) { SetCount(decomposeCount + changeAmount); }

void DecomposeMinionView::SetDecomposeCount(bool toMax) { SetCount(toMax ? SpareCards() : 0); }

void DecomposeMinionView::Decompose() {
    if (!PartyViewController::instance->Decompose(decomposeCount)) return;
    SetCount(0);
    ShowCard();
    StartRoutine(FlyToken());
}

Routine DecomposeMinionView::FlyToken() {
    constexpr int STEPS = 10;
    const auto hold = ReferenceAssets::instance->HoldUI(this);
    const Ref<Object> start = GetMPAnimTrans.at(0), end = GetMPAnimTrans.at(1);
    const Ref<Object> token = Instantiate(start, object);
    token->GetComponent<Rect>()->SetSize(start->GetComponent<Rect>()->Size());
    for (int step = 1; step <= STEPS; ++step) {
        token->SetPosition(glm::mix(start->Position(), end->Position(), static_cast<float>(step) / STEPS));
        co_await Seconds(0.02);
    }
    Tween::PunchScale(token, {0.5f, 0.5f, 0}, 0.5f, 3);
    co_await Seconds(0.25);
    CurrMPText->text = ToText(Save().mp_minionMP);
    co_await Seconds(0.25);
    Destroy(token);
}

void DecomposeMinionView::CloseView() {
    back.Pop();
    Content::ReleaseInstance(object);
}

void DecomposeMinionView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CardContainer, CurrMPText, DecomposeMPGainText, DecomposeCountText, ConfirmDecomposeButton, GetMPAnimTrans);
    CALLS(ChangeDecomposeCount, SetDecomposeCount, Decompose, CloseView);
}

}  // namespace game
