#include "game/events/pass/BattlePassRewardViewController.h"

#include "engine/views/Views.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/rewards/BundleContent.h"
#include "game/events/leaderboards/Waiting.h"
#include "game/events/minigame/MiniGameScoreManager.h"
#include "game/events/pass/BattlePassPlayerProgressBar.h"
#include "game/events/pass/BattlePassRewardCell.h"
#include "game/events/pass/BattlePassRewardInfo.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/events/records/RankingEventRewardScriptableObject.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(BattlePassRewardViewController);

void BattlePassRewardViewController::Init(const std::shared_ptr<RankingEvent>& rankingEvent) {
    cachedEvent = rankingEvent;
    RankingEventManager::battlePassView = this;
    RedeemAllButton->interactable = false;
    rewardInfo->Init();
    for (int track = 1; track < std::ssize(PurchasedPass); ++track) {
        PurchasedPass[track] = cachedEvent->IsTrackOpen(track);
        SetPassPurchaseButtonActive(track, !PurchasedPass[track]);
    }
    waiting = std::make_shared<Waiting>(this);
    const auto ask = [this](const RankingEventManager::RecordReply& reply) { ReadTableAndRecord(reply); };
    const auto known = [this](const services::Answer& answer, const RankingEventManager::Record& record) {
        waiting.reset();
        Build(answer, record);
    };
    UntilKnown<RankingEventManager::Record>(ask, {this, known});
}

void BattlePassRewardViewController::ReadTableAndRecord(const RankingEventManager::RecordReply& reply) {
    const auto answerBoth = [this, reply](const services::Answer& answer, const RankingEventManager::Record& record) {
        reply(cachedEvent->RowCount() > 0 ? answer : services::Answer::Failed(services::NOT_FOUND, "the pass has no rows"), record);
    };
    cachedEvent->InitPersonalReward(WhileThere(this, [this, answerBoth] {
        RankingEventManager::GetMyRecord(cachedEvent->EventKey, cachedEvent->GetRankingEventType(), {this, answerBoth},
                                         /*forceRefresh=*/false);
    }));
}

void BattlePassRewardViewController::Build(const services::Answer& answer, const RankingEventManager::Record& record) {
    ShowProgress(record);
    for (int row = static_cast<int>(cells.size()); row < cachedEvent->RowCount(); ++row) {
        cells.push_back(Instantiate(cellTemplate, CellContainer));
        cells.back()->Init(*cachedEvent->PersonalReward, row, /*isScoreReached=*/false);
    }
    for (int row = 0; row < ReachedRows(); ++row) cells.at(row)->UnlockRowCell();
    UpdateRedeemAllButton();
    // Who doesn't see the true level is offered no levels.
    if (!answer) {
        if (!std::exchange(hasFailed, true)) ReferenceAssets::instance->DisplayFailureMessage("Msg_LoadingError", /*isSuccess=*/false);
        return;
    }
    PlaceLevelOffer();
    ScrollToNextReward();
}

void BattlePassRewardViewController::ShowProgress(const RankingEventManager::Record& record) {
    playerClearedLevel = record ? cachedEvent->GetPassLevel(record->totalRewardScore) : 0;
    if (ProgressBar) ProgressBar->Init(*cachedEvent, record);
    if (RaidBossViewController::instance) RaidBossViewController::instance->TopProgressBar->Init(*cachedEvent, record);
}

void BattlePassRewardViewController::ShowNewScore() {
    if (cells.empty()) return;  // it comes with the rows
    ShowProgress(RankingEventManager::myRecords.at(cachedEvent->EventKey));
    for (int row = 0; row < ReachedRows(); ++row) cells.at(row)->UnlockRowCell();
    PlaceLevelOffer();
    UpdateRedeemAllButton();
}

void BattlePassRewardViewController::ScrollToNextReward() {
    const Ref<BattlePassRewardCell> afterNext = cells.at(std::min(ReachedRows() + 1, cachedEvent->RowCount() - 1));
    GetComponent<Rect>()->LayOut();
    CellContainer->GetComponentInParent<ScrollView>()->Show(afterNext->GetComponent<Rect>(), /*glide=*/false);
}

int BattlePassRewardViewController::ReachedRows() const {
    return std::clamp(cachedEvent->GetStartingLevel() + playerClearedLevel, 0, cachedEvent->RowCount());
}

int BattlePassRewardViewController::RowsToReach() const { return cachedEvent->RowCount() - ReachedRows(); }

// --- Claiming ---

void BattlePassRewardViewController::UpdateRedeemAllButton() {
    RedeemAllButton->interactable =
        std::ranges::any_of(cells, [](const Ref<BattlePassRewardCell>& cell) { return !cell->Claimable().empty(); });
}

// Currencies, then items, then minions. What has no picture in that list, such as a draw, shows itself.
static std::vector<ReferenceAssets::RewardEntry> EntriesOf(const std::vector<BundleContent>& totals) {
    using enum BundleContent::ContentType;
    std::vector<ReferenceAssets::RewardEntry> entries, items, minions;
    for (const BundleContent& total : totals) {
        const std::optional<RedeemItemCell::Type> kind = SameKind<RedeemItemCell::Type>(total.contentType);
        if (!kind) continue;
        if (total.contentType == Equipment) items.emplace_back(*kind, total.thirdValue, total.firstValue, total.secondValue);
        else if (total.contentType == Minion) minions.emplace_back(*kind, total.secondValue, total.firstValue, 0);
        else entries.emplace_back(*kind, total.firstValue, 0, 0);
    }
    entries.insert(entries.end(), items.begin(), items.end());
    entries.insert(entries.end(), minions.begin(), minions.end());
    return entries;
}

void BattlePassRewardViewController::RedeemAllButtonOnClick() {
    if (MiniGameScoreManager::instance) MiniGameScoreManager::instance->UpdateRewardNotiCount(0);
    std::vector<std::shared_ptr<BundleContent>> waiting;
    for (const Ref<BattlePassRewardCell>& cell : cells) std::ranges::move(cell->Claimable(), std::back_inserter(waiting));
    std::vector<ReferenceAssets::RewardEntry> entries = EntriesOf(TotalsOf(waiting));
    if (!entries.empty()) ReferenceAssets::instance->SetUpRewardView(std::move(entries), /*isTimeLimit=*/false, {});
    for (const Ref<BattlePassRewardCell>& cell : cells) cell->RedeemAll();  // afterwards, so that new cards lie above the list
}

void BattlePassRewardViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ProgressBar, UnlockPassButtonObjs, cellTemplate, CellContainer, PaidForUnlockRowTrans, PaidForUnlockPriceText, rewardInfo,
           RedeemAllButton);
    CALLS(RedeemAllButtonOnClick, PurchasePassButtonOnClick, PaidForUnlockLevel);
}

}  // namespace game
