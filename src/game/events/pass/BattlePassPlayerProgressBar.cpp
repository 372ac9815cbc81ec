#include "game/events/pass/BattlePassPlayerProgressBar.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/events/raid/RaidBossViewController.h"

namespace game {

REGISTER(BattlePassPlayerProgressBar);

void BattlePassPlayerProgressBar::Init(const RankingEvent& _event, const RankingEventManager::Record& record) {
    const bool isKnown = record || RankingEventManager::myRecords.contains(_event.EventKey);
    const int total = record ? record->totalRewardScore : 0, full = _event.GetProgressBarBaseValue();
    currLevel = record ? _event.GetPassLevel(total) : 0;
    const int reached = currLevel + _event.GetStartingLevel();
    isReachMax = _event.PersonalReward && reached >= _event.RowCount();
    const int value = isReachMax ? full : _event.GetProgressBarCurrValue(total);
    CurrStarAccLevelText->text = isKnown ? ToText(isReachMax ? _event.RowCount() : reached) : "?";
    CurrProgressText->text = isKnown ? Format("{0}/{1}", ToText(value, "N0"), ToText(full, "N0")) : "…";
    ProgressBarImage->fill = isKnown ? static_cast<float>(value) / static_cast<float>(std::max(full, 1)) : 0;
    if (RaidBossViewController::instance) RaidBossViewController::instance->RefreshRewardNoti();
}

void BattlePassPlayerProgressBar::Init(const BattlePassPlayerProgressBar& copyFrom) {
    currLevel = copyFrom.currLevel;
    isReachMax = copyFrom.isReachMax;
    CurrStarAccLevelText->text = copyFrom.CurrStarAccLevelText->text;
    CurrProgressText->text = copyFrom.CurrProgressText->text;
    ProgressBarImage->fill = copyFrom.ProgressBarImage->fill;
}

void BattlePassPlayerProgressBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ProgressBarImage, CurrProgressText, CurrStarAccLevelText);
}

}  // namespace game
