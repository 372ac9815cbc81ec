// The records of the live events.
#include "game/NotBuilt.h"
#include "game/data/BundleContent.h"
#include "game/events/LimitEvent.h"
#include "game/events/PeriodBonusEvent.h"
#include "game/events/RankingEvent.h"

namespace game {

void ShopCellGenerateData::Describe(Fields& f) {
    f("keyString", keyString);
    f("targetParent", targetParent);
    f("hideWhenBought", hideWhenBought);
}

void LimitEventBase::Describe(Fields& f) {
    f("EventKey", EventKey);
    f("StartDate", StartDate);
    f("EndDate", EndDate);
    f("UnlockDungeonKey", UnlockDungeonKey);
    f("UnlockDungeonDifficulties", UnlockDungeonDifficulties);
    f("MissionListKey", MissionListKey);
    f("SpecialTreasureEnemy", SpecialTreasureEnemy);
    f("OpenAllDailyDungeon", OpenAllDailyDungeon);
    f("ShopUIs", ShopUIs);
    f("ShowEventPopUp", ShowEventPopUp);
}

void LimitIAPProduct::Describe(Fields& f) {
    f("productEnum", productEnum);
    f("contents", contents);
    f("purchaseLimit", purchaseLimit);
}

void LimitEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    f("RedeemEndDate", RedeemEndDate);
    f("Products", Products);
    f("EventMPProducts", EventMPProducts);
    f("MPAdditionIndex", MPAdditionIndex);
}

void LimitEvent::ActivateMPStore() { NotBuilt("LimitEvent.ActivateMPStore"); }

void PeriodBonusEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    f("PlayerExpBonus", PlayerExpBonus);
    f("DropRateBonus", DropRateBonus);
    f("GameModeBitField", GameModeBitField);
}

void RankingRewardData::Describe(Fields& f) {
    f("RankUpperBound", RankUpperBound);
    f("RankLowerBound", RankLowerBound);
    f("RewardContents", RewardContents);
}

void RankingEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    f("ViewResultEndDate", ViewResultEndDate);
    f("PersonalRewardAddressableKey", PersonalRewardAddressableKey);
    f("RankingRewardDatas", RankingRewardDatas);
}

void RaidBossEvent::Describe(Fields& f) {
    RankingEvent::Describe(f);
    f("LevelInfoKey", LevelInfoKey);
    f("BossID", BossID);
}

} // namespace game
