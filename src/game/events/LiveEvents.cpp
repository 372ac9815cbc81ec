// The records of the live events.
#include "engine/text/Texts.h"
#include "game/NotBuilt.h"
#include "game/data/save/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/events/records/RankingEvent.h"

namespace game {

void ShopCellGenerateData::Describe(Fields& f) { FIELDS(keyString, targetParent, hideWhenBought); }

void LimitEventBase::Describe(Fields& f) {
    FIELDS(EventKey, StartDate, EndDate, UnlockDungeonKey, UnlockDungeonDifficulties, MissionListKey, SpecialTreasureEnemy,
           OpenAllDailyDungeon, ShopUIs, ShowEventPopUp);
}

void LimitIAPProduct::Describe(Fields& f) { FIELDS(productEnum, contents, purchaseLimit); }

void LimitEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(RedeemEndDate, Products, EventMPProducts, MPAdditionIndex);
}

std::string LimitEvent::TokenName() const { return EventKey.starts_with("Event_") ? Split(EventKey, '_').at(1) : EventKey; }

void LimitEvent::ActivateMPStore() {
    if (Save().mp_eventMPRecords.contains(EventKey)) return;
    Save().mp_eventMPRecords[EventKey] = 0;
    Save().mp_eventPurchaseRecords[EventKey] = {};
    SaveChanged(Save().mp_eventMPRecords, Save().mp_eventPurchaseRecords);
}

void RankingEvent::InitPersonalReward() { NotBuilt("RankingEvent.InitPersonalReward"); }
void RankingEventManager::PassBought(int) { NotBuilt("BattlePassRewardViewController.UnlockPass"); }

void PeriodBonusEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(PlayerExpBonus, DropRateBonus, GameModeBitField);
}

void RankingRewardData::Describe(Fields& f) { FIELDS(RankUpperBound, RankLowerBound, RewardContents); }

void RankingEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(ViewResultEndDate, PersonalRewardAddressableKey, RankingRewardDatas);
}

void RaidBossEvent::Describe(Fields& f) {
    RankingEvent::Describe(f);
    FIELDS(LevelInfoKey, BossID);
}

}  // namespace game
