#include "game/events/minigame/MiniGameScoreManager.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/events/leaderboards/Waiting.h"
#include "game/events/pass/BattlePassPlayerProgressBar.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

REGISTER(MiniGameScoreManager);

void MiniGameScoreManager::OnCreate() { instance = this; }

void MiniGameScoreManager::Init() {
    cachedEvent = RankingEventManager::currLoadedEvent;
    cachedEvent->InitPersonalReward(WhileThere(this, [this] { ReadRecord(); }));
}

void MiniGameScoreManager::ReadRecord() {
    const auto ask = [this](const RankingEventManager::RecordReply& reply) {
        RankingEventManager::GetMyRecord(cachedEvent->EventKey, RankingEvent::EventType::MiniGame, reply, /*forceRefresh=*/true);
    };
    const auto show = [this](const auto&, const RankingEventManager::Record& record) {
        SceneController::instance->HideLoadingScreen();
        UpdateProgressBar(record);
    };
    UntilKnown<RankingEventManager::Record>(ask, {this, show});
}

void MiniGameScoreManager::UpdateProgressBar(const RankingEventManager::Record& myRecord) {
    ProgressBar->Init(*cachedEvent, myRecord);
    BestRecordObj->SetActive(myRecord != nullptr);
    if (myRecord) BestRecordText->text = ToText(myRecord->bestRecord, "N0");
    cachedEvent->GetPersonalRedeemableRewardCount(WhileThere(this, [this](int count) { UpdateRewardNotiCount(count); }), /*level=*/0);
}

void MiniGameScoreManager::UpdateRewardNotiCount(int count) {
    rewardCount = std::max(count, 0);
    RewardNotiObj->SetActive(rewardCount > 0);
    RewardCountNotiText->text = ToText(rewardCount);
}

void MiniGameScoreManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ProgressBar, RewardNotiObj, RewardCountNotiText, BestRecordObj, BestRecordText);
}

}  // namespace game
