// Who is in the party. The save is changed first; the slots then follow it.
#include "game/roster/minions/PartyViewController.h"

#include "engine/content/Content.h"
#include "engine/views/layout/Rect.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/CharacterEmptyCell.h"
#include "game/roster/cards/CharacterIcon.h"
#include "game/roster/minions/PartyViewMinionDetailView.h"
#include "game/roster/minions/TeamBonusView.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

static constexpr int NO_SLOT = -1;

static int PartySlotOf(int id) {
    const auto& party = Save().p_usingMinion;
    const auto slot = std::ranges::find(party, id);
    return slot == party.end() ? NO_SLOT : static_cast<int>(slot - party.begin());
}

// Only the slots that show somebody else are made anew.
void PartyViewController::ShowParty() {
    usingCells.clear();
    for (int slot = 0; slot < std::ssize(Save().p_usingMinion); ++slot) {
        const int id = Save().p_usingMinion[slot];
        const bool isFilled = PartyManager::instance->minionDatabase->datas.Has(id);
        Ref<Object> shown = UsingMinionContainer->Child(slot);
        const Ref<CharacterCell> card = shown ? shown->GetComponent<CharacterCell>() : nullptr;
        if (!shown || (card ? card->ID != id : isFilled)) {
            Destroy(shown);
            shown = isFilled ? MakeCard(id, UsingMinionContainer)->object : Instantiate(emptyCellTemplate, UsingMinionContainer);
            shown->SetSiblingIndex(slot);
        }
        if (isFilled) usingCells.push_back(shown->GetComponent<CharacterCell>());
        else shown->GetComponent<CharacterEmptyCell>()->emptyIndex = slot;
    }
    for (const Ref<CharacterCell>& card : minionCells) card->object->SetActive(PartySlotOf(card->ID) == NO_SLOT);
}

void PartyViewController::PartyChanged() {
    if (!isBuilt) return;
    ShowParty();
    ShowNotice();
    teamBonusView->PartyChanged();
}

void PartyViewController::UnuseMinion(int minionID) {
    const bool isSelected = minionID == SELECTED_MINION;
    if (const int slot = PartySlotOf(isSelected && selectedCell ? selectedCell->ID : minionID); slot != NO_SLOT) {
        Save().p_usingMinion[slot] = PartyManager::EMPTY_MINION_INDEX;
        PlayerSaveDataManager::instance->SaveUsingMinionList();
        PartyChanged();
    }
    if (isSelected) CloseDetailView();
}

// --- Swap mode: the player taps the slot for the selected minion ---

void PartyViewController::StartSwapMode() {
    if (isSwapMode || !selectedCell) return;
    isSwapMode = true;
    SwapCellTrans->DestroyChildren();
    SwapCellTrans->GetComponent<Rect>()->SetPosition(swapCellHome);
    Content::Instantiate("DetailViewCharIcon", SwapCellTrans, detailView, [minion = selectedCell->data](const ContentHandle& made) {
        if (!made.Failed()) made.GetObject()->GetComponent<CharacterIcon>()->Init(minion, /*showType=*/true);
    });
    swapBack.Push(this, [this] { CancelSwapMode(/*showDetail=*/true); });
    MinionListContainer->SetActive(false);
    if (detailView) detailView->object->SetActive(false);
    SwapView->SetActive(true);
}

void PartyViewController::CancelSwapMode(bool showDetail) {
    if (!std::exchange(isSwapMode, false)) return;
    swapBack.Pop();
    MinionListContainer->SetActive(true);
    SwapView->SetActive(false);
    if (!showDetail) CloseDetailView();  // hidden, it would only take a press of the back key
    else if (detailView) detailView->object->SetActive(true);
}

void PartyViewController::CancelSwapButtonOnClick() { CancelSwapMode(/*showDetail=*/true); }

void PartyViewController::SwapCells(const Ref<CharacterCell>& to) { Place(PartySlotOf(to->ID)); }
void PartyViewController::SwapCells(const Ref<CharacterEmptyCell>& to) { Place(to->object->SiblingIndex()); }

void PartyViewController::Place(int slot) {
    if (slot == NO_SLOT || !isSwapMode || !selectedCell || PartySlotOf(selectedCell->ID) != NO_SLOT) return;
    Save().p_usingMinion.at(slot) = selectedCell->ID;
    PlayerSaveDataManager::instance->SaveUsingMinionList();
    StartRoutine(FlyTo(UsingMinionContainer->Child(slot)->Position()));
    if (ExpeditionViewController::instance) ExpeditionViewController::instance->DeselectMember(selectedCell->ID);
}

Routine PartyViewController::FlyTo(glm::vec3 target) {
    constexpr float CLOSE_ENOUGH = 5, SHARE_A_FRAME = 0.2f;  // units; of the way that is left
    swapBack.Pop();
    const auto hold = ReferenceAssets::instance->HoldUI(this);
    while (glm::distance(SwapCellTrans->Position(), target) > CLOSE_ENOUGH) {
        SwapCellTrans->SetPosition(glm::mix(SwapCellTrans->Position(), target, SHARE_A_FRAME));
        co_await NextFrame();
    }
    CancelSwapMode(/*showDetail=*/false);
    PartyChanged();
}

}  // namespace game
