#include "game/roster/minions/PartyViewMinionDetailView.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/details/DecomposeMinionView.h"
#include "game/roster/details/MinionUpgradeItemConfirmPopUpView.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/parts/LevelUpLook.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(PartyViewMinionDetailView);

void PartyViewMinionDetailView::RefreshView(const Ref<CharacterCell>& cell, bool init) {
    cachedCell = cell;
    minion = PartyManager::instance->minionDatabase->datas[cell->ID];
    if (init) ShowOpening();
    else ShowChange();
    ShowPrice();
}

void PartyViewMinionDetailView::ShowOpening() {
    InitView(minion, /*showUpgrade=*/!cachedCell->isMaxLevel, cachedCell->level, /*playerLevel=*/-1);
    DetailViewProgressFillImage->fill = Progress();
    DetailViewUseButtonText->SetTerm(cachedCell->isUsing ? "Remove" : "Use");
    TimeLimitPanel->SetActive(cachedCell->isTimeLimit);
    UpgradePanel->SetActive(!cachedCell->isTimeLimit);
    StartCountdown();
}

// The bar runs full, and then fills anew for the next level.
void PartyViewMinionDetailView::ShowChange() {
    filling.Kill();
    filling = Tween::Fill(DetailViewProgressFillImage, 1, 0.2f).Then([this] {
        RefreshView(minion, /*showUpgrade=*/!cachedCell->isMaxLevel, cachedCell->level, /*playerLevel=*/-1);
        DetailViewProgressFillImage->fill = 0;
        filling = Tween::Fill(DetailViewProgressFillImage, Progress(), 0.5f);
    });
    LevelUpLook::Punch(DetailViewLevelText);
}

float PartyViewMinionDetailView::Progress() const {
    const bool usesItem = MinionLevelUp::Of(minion->ID).item != MinionLevelUp::NO_ITEM;
    return usesItem ? 1 : cachedCell->CollectProgress->fill;
}

void PartyViewMinionDetailView::ShowPrice() {
    const MinionLevelUp next = MinionLevelUp::Of(minion->ID);
    upgradeFailMessage = next.Refusal();
    LevelUpLook::Tint(DetailViewUpgradeButton, upgradeFailMessage.empty());
    if (next.IsMaxLevel()) LevelUpLook::ShowNoPrice(DetailViewCostText);
    else LevelUpLook::ShowPrice(DetailViewCostText, next.price);
}

void PartyViewMinionDetailView::RefreshView(const std::shared_ptr<MinionScriptData>& data, bool showUpgrade, int level, int playerLevel) {
    MinionDetailView::RefreshView(data, showUpgrade, level, playerLevel);
    const MinionLevelUp next = MinionLevelUp::Of(data->ID);
    if (next.IsMaxLevel()) DetailViewLevelText->SetTerm("MaxLevel");
    else DetailViewLevelText->SetTerm("Level", {Format("{0}/{1}", level + 1, UpgradeManager::MinionMaxLevel(data->rare) + 1)});

    const bool usesItem = next.item != MinionLevelUp::NO_ITEM;
    DetailViewProgressText->object->SetActive(!usesItem);
    DetailViewProgressText->text = cachedCell->CollectProgressText->text;
    DetailViewSpecialUpgradeGO->SetActive(usesItem);
    if (usesItem) {
        DetailViewSpecialUpgradeGO->GetComponentInChildren<Image>()->picture =
            ReferenceAssets::instance->MinionUpgradeItemSprite.at(next.item);
        DetailViewSpecialUpgradeGO->GetComponentInChildren<Text>()->text = Format("{0}/{1}", next.itemsHeld, next.cardsNeeded);
    }
    ExpeditionUsingPanel->SetActive(IsOnExpedition(data->ID));
}

// --- A lent minion ---

void PartyViewMinionDetailView::StartCountdown() {
    if (!minion) return;
    const std::vector<std::string> loan = Split(Save().p_timeLimitMinions.Get(minion->ID), '|');
    if (const std::optional<DateTime> end = loan.size() < 2 ? std::nullopt : GameManager::EndOfLoan(loan[1])) {
        remainTime.emplace().Start(*end);
        remainTime->Advance(0, TimeLimitText, "TimeLeft");
    }
}

void PartyViewMinionDetailView::OnUpdate() {
    if (!remainTime) return;
    remainTime->Advance(Time::delta, TimeLimitText, "TimeLeft");
    if (!remainTime->IsRunning()) CloseMinionDetail();
}

// --- The buttons ---

void PartyViewMinionDetailView::UpgradeButtonOnClick() {
    ShowPrice();  // coins may have come meanwhile
    if (!upgradeFailMessage.empty()) return ReferenceAssets::instance->DisplayFailureMessage(upgradeFailMessage, /*isSuccess=*/false);
    const int item = MinionLevelUp::Of(minion->ID).item;
    if (item == MinionLevelUp::NO_ITEM) return PartyViewController::instance->Upgrade();
    OpenPopUp<MinionUpgradeItemConfirmPopUpView>("MinionUpgradeItemConfirmBox", this, [item](auto& view) { view.Init(item); });
}

void PartyViewMinionDetailView::DecomposeButtonOnClick() { OpenPopUp<DecomposeMinionView>("DecomposeMinionView", this); }

void PartyViewMinionDetailView::UseButtonOnClick() {
    if (cachedCell->isUsing) return PartyViewController::instance->UnuseMinion(PartyViewController::SELECTED_MINION);
    if (IsOnExpedition(minion->ID)) return ReferenceAssets::instance->DisplayFailureMessage("Msg_MinionIsAway", /*isSuccess=*/false);
    PartyViewController::instance->StartSwapMode();
}

void PartyViewMinionDetailView::Describe(Fields& f) {
    MinionDetailView::Describe(f);
    FIELDS(DetailViewLevelText, DetailViewProgressText, DetailViewProgressFillImage, DetailViewSpecialUpgradeGO, DetailViewUseButton,
           DetailViewUseButtonText, DetailViewUpgradeButton, DetailViewCostText, UpgradePanel, TimeLimitPanel, TimeLimitText,
           ExpeditionUsingPanel, UpgradeAnimation);
    CALLS(UpgradeButtonOnClick, DecomposeButtonOnClick, UseButtonOnClick);
}

}  // namespace game
