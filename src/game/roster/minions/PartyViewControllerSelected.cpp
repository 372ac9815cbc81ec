// What is done with the minion that was tapped.
#include "game/roster/minions/PartyViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/details/DecomposeMinionView.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewMinionDetailView.h"
#include "game/roster/minions/TeamBonusView.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

void PartyViewController::SelectCell(const Ref<CharacterCell>& cell) {
    CloseDetailView();
    selectedCell = cell;
    if (cell->isLocked)
        return ReferenceAssets::instance->DisplayNewCardView(PartyManager::instance->minionDatabase->datas[cell->ID],
                                                             /*showNewLabel=*/false, /*level=*/0, /*playerLevel=*/-1);
    OpenPopUp<PartyViewMinionDetailView>("MinionDetailView", this, [this](PartyViewMinionDetailView& view) {
        detailView = &view;
        // While it loaded, a loan may have ended or a tutorial gone on to another tab.
        const bool isWanted =
            selectedCell && !selectedCell->isLocked && TitleViewMenuManager::instance->lastViewIndex == TitleViewMenuManager::PARTY_TAB;
        if (isWanted) view.RefreshView(selectedCell, /*init=*/true);
        else CloseDetailView();
    });
}

void PartyViewController::CloseDetailView() {
    if (detailView) detailView->CloseMinionDetail();
}

void PartyViewController::UnloadDetailView() {
    CancelSwapMode(/*showDetail=*/false);
    CloseDetailView();
    teamBonusView->HideView();
}

void PartyViewController::ShowSelectedChanged() {
    Reload(/*showDetail=*/true);
    if (detailView) detailView->RefreshView(selectedCell, /*init=*/false);
}

std::int64_t PartyViewController::UpgradeCost() const { return UpgradeManager::UpgradeCost(*selectedCell->data, selectedCell->ID); }

static void PayMinionLevel(int id, const MinionLevelUp& next) {
    PlayerSaveDataManager& manager = *PlayerSaveDataManager::instance;
    manager.UpdateCoin(next.price, /*add=*/false);
    if (next.item != MinionLevelUp::NO_ITEM) return manager.UpdateMinionUpgradeItem(1, next.item, /*add=*/false);
    Save().p_minionCards[id] -= next.cardsNeeded;
    manager.SaveMinionCardCount();
}

static void RecordFirstMinionUpgrade() {
    if (std::exchange(Save().t_haveUpgradeMinion, true)) return;
    SaveChanged(Save().t_haveUpgradeMinion);
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {"Upgrade Minion"});
}

void PartyViewController::Upgrade() {
    if (!selectedCell || !Save().p_minionLevels.contains(selectedCell->ID)) return;
    const int id = selectedCell->ID;
    const MinionLevelUp next = MinionLevelUp::Of(id);
    if (!next.Refusal().empty()) return;
    PayMinionLevel(id, next);
    ++Save().p_minionLevels[id];
    SaveChanged(Save().p_minionLevels);

    ShowSelectedChanged();
    AudioManager::Play("Upgrade");
    if (selectedCell->isMaxLevel) MissionManager::UpdateMissionStatus(Mission::MissionType::UpgradeMinionToMax, id);
    if (detailView) detailView->UpgradeAnimation->Play("MinionUpgrade");
    RecordFirstMinionUpgrade();
    if (currSortingIndex == BY_LEVEL) SortingMinionList(BY_LEVEL);
}

bool PartyViewController::Decompose(int cardCount) {
    if (!selectedCell || cardCount <= 0 || Save().p_minionCards.Get(selectedCell->ID) < cardCount) return false;
    Save().p_minionCards[selectedCell->ID] -= cardCount;
    const std::int64_t tokens = cardCount * DecomposeMinionView::TokensPerCard(selectedCell->data->rare);
    Save().mp_minionMP = static_cast<int>(std::min<std::int64_t>(Save().mp_minionMP + tokens, std::numeric_limits<int>::max()));
    SaveChanged(Save().mp_minionMP, Save().p_minionCards);
    ShowSelectedChanged();
    ShopViewController::instance->UpdateMPCountText();
    return true;
}

}  // namespace game
