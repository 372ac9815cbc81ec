#include "game/events/minigame/MiniGameScoreManager.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/events/pass/BattlePassPlayerProgressBar.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

REGISTER(MiniGameScoreManager);

void MiniGameScoreManager::OnCreate() { instance = this; }

void MiniGameScoreManager::Init() {
    cachedEvent = RankingEventManager::currLoadedEvent;
    cachedEvent->InitPersonalReward([self = Ref(this)] {
        if (self) self->ReadRecord();
    });
}

void MiniGameScoreManager::ReadRecord() {
    const auto show = [self = Ref(this)](const RankingEventManager::Record& record) {
        if (!self) return;
        SceneController::instance->HideLoadingScreen();
        self->UpdateProgressBar(record);
    };
    RankingEventManager::GetMyRecord(show, /*forceRefresh=*/true);
}

void MiniGameScoreManager::UpdateProgressBar(const RankingEventManager::Record& myRecord) {
    ProgressBar->Init(*cachedEvent, myRecord);
    BestRecordObj->SetActive(myRecord != nullptr);
    if (myRecord) BestRecordText->text = ToText(myRecord->bestRecord, "N0");
    const auto showCount = [self = Ref(this)](int count) {
        if (self) self->UpdateRewardNotiCount(count);
    };
    cachedEvent->GetPersonalRedeemableRewardCount(showCount, /*level=*/0);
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
