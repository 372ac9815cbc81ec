#pragma once

#include "game/events/leaderboards/RankingEventManager.h"
#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// A short result that uploads a damage, without a difficulty's limit. A raid run has an end panel of its own instead.
class RaidBossResultPopUpView : public PopUpViewBase {
public:
    Ref<Text> DamageText;
    Ref<Text> ScoreText;
    Ref<Object> NewRecordObject;

    using PopUpViewBase::Init;
    void Init(std::int64_t damage);
    void ClosePopUp() override;  // in a run it leads to the title

    void Describe(Fields& f) override;
};

// A frame for a player's record. It shows nothing of its own.
class RankPlayerDetailPopUpView : public PopUpViewBase {
public:
    RankingEventManager::Record data;

    using PopUpViewBase::Init;
    void Init(const RankingEventManager::Record& record);
    void ClosePopUpView() { ClosePopUp(); }

    void Describe(Fields& f) override;
};

}  // namespace game
