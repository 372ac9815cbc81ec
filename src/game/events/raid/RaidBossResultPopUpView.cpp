#include "game/events/raid/RaidBossResultPopUpView.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/events/leaderboards/Waiting.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/run/flow/QuestManager.h"

namespace game {

REGISTER(RaidBossResultPopUpView);
REGISTER(RankPlayerDetailPopUpView);

void RaidBossResultPopUpView::Init(std::int64_t damage) {
    constexpr int NO_LIMIT = -1;
    constexpr auto RAID = RankingEvent::EventType::RaidBoss;
    if (!QuestManager::instance) Init();
    DamageText->text = ToText(damage, "0");
    ScoreText->text = ToText(RankingEvent::ScoreCalculate(static_cast<float>(damage), RAID, NO_LIMIT));
    RankingEventManager::UploadRecord(damage, *RaidBossViewController::cachedEvent,
                                      WhileThere(this, [this](bool isBest) { NewRecordObject->SetActive(isBest); }), NO_LIMIT);
}

void RaidBossResultPopUpView::ClosePopUp() {
    if (QuestManager::instance) QuestManager::instance->BackToTitle();
    else PopUpViewBase::ClosePopUp();
}

void RaidBossResultPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(DamageText, ScoreText, NewRecordObject);
}

void RankPlayerDetailPopUpView::Init(const RankingEventManager::Record& record) {
    data = record;
    Init();
}

void RankPlayerDetailPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    CALLS(ClosePopUpView);
}

}  // namespace game
