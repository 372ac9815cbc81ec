#include "game/progression/missions/Mission.h"

#include "engine/drawing/pictures/Picture.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/progression/missions/MissionManager.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/minions/MinionRules.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

namespace {
using Kind = Mission::MissionType;

int BitOf(int bit) { return bit >= 0 && bit < 32 ? static_cast<int>(1u << bit) : 0; }
bool HasBit(int field, int bit) { return (field & BitOf(bit)) != 0; }
}  // namespace

// --- Where it stands ---

// What a dungeon owes is shown until it is taken, also when the dungeon has closed.
void Mission::CheckStatus() {
    CheckIsClear();
    isRedeemed = CheckIsRedeemed();
    stateIndex = isRedeemed ? REDEEMED : isClear ? READY : IN_PROGRESS;
    const bool isOfDungeon = missionType == Kind::DescendedDungeon || missionType == Kind::ClearOtherMissions;
    isHidden = !IsInSeason() || !(IsKeyOpen() || (isOfDungeon && isClear && !isRedeemed));
}

bool Mission::IsKeyOpen() const {
    if (stringKey.empty()) return true;
    if (missionType == Kind::DailyTreasureEnemy)
        return std::ranges::any_of(IAPManager::instance->specialTreasureEnemyAvailableKeys,
                                   [this](const std::string& event) { return event.starts_with(stringKey); });
    if (missionType != Kind::DescendedDungeon && missionType != Kind::ClearOtherMissions) return false;

    const MapLevelSetting& levels = *MapLevelSetting::instance;
    const std::shared_ptr<DescendedLevel> dungeon = levels.descendedLevels.Get(stringKey);
    // A loop has the missions of all its stages as soon as it begins, also of those that open later.
    const std::shared_ptr<DescendedLevel> loop = dungeon ? levels.descendedLevels.Get(dungeon->parentBossLoopKey) : nullptr;
    if (!dungeon || !(loop ? loop : dungeon)->isAvailable) return false;
    return missionType != Kind::DescendedDungeon || !std::ranges::count(levels.LockedDungeonRecord.Get(stringKey), -requireAmount);
}

bool Mission::IsInSeason() const {
    const DateTime today = FirebaseUtility::GetDateTime().Date();
    return DateTime::Parse(startDate, DATE_FORM).value_or(today) <= today && today <= DateTime::Parse(endDate, DATE_FORM).value_or(today);
}

int Mission::Progress() const {
    const PlayerSaveData& save = Save();
    switch (missionType) {
        case Kind::Login: return 1;
        case Kind::OpenChest: return save.m_openChestCount;
        case Kind::UpgradeHero: return save.m_heroLevelUpCount;
        case Kind::PlayGame: return save.m_getInStageCount;
        case Kind::ClearStage: return save.normal_level;
        case Kind::UpgradeHeroTo: return MissionManager::instance->maxHeroLevel;
        case Kind::UpgradeMinionToMax: return static_cast<int>(MissionManager::instance->maxLevelMisions.size());
        case Kind::GetHero: return static_cast<int>(save.h_heroLevels.size());
        case Kind::GetMinion: return OwnMinionCount();
        case Kind::DailyQuest: return save.m_dailyQuestClearCount;
        case Kind::DescendedDungeon: return save.clearedDescendedDungeons.Get(ClearedKey());
        case Kind::ClearNightmare: return save.nightmare_level;
        case Kind::UpgradeEquipment: return save.m_equipmentLevelUpCount;
        case Kind::DailyTreasureEnemy:  // the save counts those that are left
            return stringKey.empty() ? TreasureEnemy::MAX_COUNT_PER_DAY - save.tm_todayTreasureCount
                                     : TreasureEnemy::EVENT_MAX_COUNT_PER_DAY - save.tm_todayEventTreasureCount;
        case Kind::ClearHell: return save.hell_level;
        case Kind::KillTagEnemy: {
            const auto tag = static_cast<std::size_t>(additionalRequireAmount);
            return tag < save.m_tagEnemyKillCounts.size() ? save.m_tagEnemyKillCounts[tag] : 0;
        }
        case Kind::ClearHeroTrialMode: return HasBit(save.m_trialModeClearHeroField, additionalRequireAmount);
        case Kind::ClearWorldEnd: return save.worldend_level;
        case Kind::ClearOtherMissions: return isClear ? currValue : ClearRequiredCount();
    }
    return 0;
}

int Mission::ClearRequiredCount() const {
    int count = 0;
    for (const RequiredMissionIndex& required : requiredMissionIndex)
        for (const std::shared_ptr<Mission>& other : MissionManager::instance->missionDictionary.Get(required.missionType))
            count += other->missionID == required.missionID && other->isClear;
    return count;
}

// A dungeon's record has two bits for each difficulty: cleared, and its mission redeemed. One that an earlier season has left unpaid comes
// before the one in use.
std::string Mission::ClearedKey() const {
    for (const auto& [key, record] : Save().clearedDescendedDungeons) {
        const bool isOfIt = key == stringKey || key.starts_with(stringKey + "_");  // "Event_Parade1_2" in the second season
        if (isOfIt && HasBit(record, 2 * requireAmount) && !HasBit(record, 2 * requireAmount + 1)) return key;
    }
    return MapLevelSetting::instance->ClearedKey(stringKey);
}

void Mission::CheckIsClear() {
    currValue = Progress();
    isClear = missionType == Kind::DescendedDungeon ? HasBit(currValue, 2 * requireAmount) : currValue >= requireAmount;
}

// --- Its reward ---

// The others of a kind are redeemed in the order of their targets, so that the highest one tells it for all.
bool Mission::IsRememberedByID() const {
    if (missionType == Kind::ClearHeroTrialMode || missionType == Kind::DescendedDungeon || isDailyMission) return false;
    return missionType == Kind::ClearOtherMissions || missionType == Kind::KillTagEnemy || canShowMoreThanOne;
}

bool Mission::CheckIsRedeemed() const {
    const auto kind = static_cast<std::size_t>(missionType);
    if (kind >= Save().m_redeemRecords.size()) return false;
    const int record = Save().m_redeemRecords[kind];
    if (IsRememberedByID()) return std::ranges::count(Save().m_redeemedMissionID, missionID);
    if (isDailyMission) return HasBit(record, subID);
    if (missionType == Kind::ClearHeroTrialMode) return HasBit(record, additionalRequireAmount);
    if (missionType == Kind::DescendedDungeon) return HasBit(currValue, 2 * requireAmount + 1);
    return record >= requireAmount;
}

void Mission::SetRedeemed() {
    PlayerSaveData& save = Save();
    if (IsRememberedByID()) {
        save.m_redeemedMissionID.push_back(missionID);
        return SaveChanged(save.m_redeemedMissionID);
    }
    if (missionType == Kind::DescendedDungeon && !isDailyMission) {
        save.clearedDescendedDungeons[ClearedKey()] |= BitOf(2 * requireAmount + 1);
        return SaveChanged(save.clearedDescendedDungeons);
    }
    int& record = save.m_redeemRecords.at(static_cast<std::size_t>(missionType));
    if (isDailyMission) record |= BitOf(subID);
    else if (missionType == Kind::ClearHeroTrialMode) record |= BitOf(additionalRequireAmount);
    else record = requireAmount;
    SaveChanged(save.m_redeemRecords);
}

void Mission::Redeem() {
    CheckStatus();
    if (!IsReady()) return;
    SetRedeemed();
    CheckStatus();
    GiveReward();
}

void Mission::GiveReward() {
    PartyManager& party = *PartyManager::instance;
    switch (rewardType) {
        case RewardType::Diamond: return MissionViewController::instance->RedeemGetDiamond(rewardAmount);
        case RewardType::PlayerExp: return MissionViewController::instance->RedeemGetPlayerExp(rewardAmount);
        case RewardType::Equipment:
            party.AddEquipment(rewardAmount, rewardSubAmount, /*expiryDate=*/"", /*level=*/0, /*count=*/1);
            if (party.IsEquipmentNew(rewardAmount, /*isTreeID=*/true))
                ReferenceAssets::instance->DisplayNewEquipmentView(rewardAmount, rewardSubAmount, /*showNewLabel=*/true);
            return EquipmentViewController::instance->Refresh();
        case RewardType::Minion:
            if (!party.AddMinionCards(rewardAmount, 1))
                ReferenceAssets::instance->DisplayNewCardView(party.minionDatabase->datas[rewardAmount], /*showNewLabel=*/true, 0, -1);
            return SaveChanged(Save().p_minionCards, Save().p_minionLevels);
    }
}

void Mission::RequiredMissionIndex::Describe(Fields& f) { FIELDS(missionType, missionID); }

void Mission::Describe(Fields& f) {
    FIELDS(missionDescription, missionType, requireAmount, additionalRequireAmount, requiredMissionIndex, isDailyMission, subID, isEvent,
           stringKey, rewardType, rewardAmount, rewardSubAmount, startDate, endDate, canShowMoreThanOne, missionIconSprite);
}

void EventMissionList::Describe(Fields& f) { FIELDS(missions); }

}  // namespace game
