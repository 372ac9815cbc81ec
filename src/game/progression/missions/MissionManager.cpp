#include "game/progression/missions/MissionManager.h"

#include "game/SingleInstance.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/Tables.h"
#include "game/progression/missions/MissionViewController.h"

namespace game {

REGISTER(MissionManager);

void MissionManager::OnCreate() { BecomeOnlyInstance(*this); }

bool MissionManager::IsDailyKind(Mission::MissionType type) {
    return std::ranges::count(DAILY_MISSION_ENUM_INDEXES, static_cast<int>(type));
}

void MissionManager::Init() {
    PlayerSaveData& save = Save();
    if (save.m_redeemRecords.size() < Mission::MISSION_TYPE_COUNT) {
        save.m_redeemRecords.resize(Mission::MISSION_TYPE_COUNT);
        SaveChanged(save.m_redeemRecords);
        PlayerSaveDataManager::instance->Write();
    }
    maxHeroLevel = 0;
    for (const auto& [hero, level] : save.h_heroLevels) maxHeroLevel = std::max(maxHeroLevel, level + 1);
    maxLevelMisions.clear();

    missions = Tables::Get<MissionDatabase>()->missions;
    std::ranges::stable_sort(missions, {}, &Mission::requireAmount);
    missionDictionary.clear();
    for (const std::shared_ptr<Mission>& mission : missions) {
        mission->isClear = false;  // it may have been for the account before
        missionDictionary[mission->missionType].push_back(mission);
    }
    CheckAll();
}

// None for a kind that is counted elsewhere.
static int* TodaysCounter(Mission::MissionType type) {
    switch (type) {
        case Mission::MissionType::OpenChest: return &Save().m_openChestCount;
        case Mission::MissionType::PlayGame: return &Save().m_getInStageCount;
        case Mission::MissionType::DailyQuest: return &Save().m_dailyQuestClearCount;
        case Mission::MissionType::UpgradeEquipment: return &Save().m_equipmentLevelUpCount;
        case Mission::MissionType::UpgradeHeroTo: return &Save().m_heroLevelUpCount;
        default: return nullptr;
    }
}

void MissionManager::UpdateMissionStatus(Mission::MissionType type, int value) {
    if (int* counter = TodaysCounter(type)) SaveChanged(++*counter);
    PlayerSaveDataManager::instance->SaveData();
    if (instance) instance->Note(type, value);  // before the start-up has made it, its Init finds what was counted
}

void MissionManager::Note(Mission::MissionType type, int value) {
    if (type == Mission::MissionType::UpgradeHeroTo) {
        maxHeroLevel = std::max(maxHeroLevel, value + 1);
        CheckKind(Mission::MissionType::UpgradeHero);
    } else if (type == Mission::MissionType::UpgradeMinionToMax && !std::ranges::count(maxLevelMisions, value)) {
        maxLevelMisions.push_back(value);
    }
    CheckKind(type);
    CheckKind(Mission::MissionType::ClearOtherMissions);
}

void MissionManager::CheckKind(Mission::MissionType type) {
    for (const std::shared_ptr<Mission>& mission : missionDictionary.Get(type)) mission->CheckStatus();
    if (!MissionViewController::instance) return;
    MissionViewController::instance->RefreshType(type);
    MissionViewController::instance->RefreshNotiCount();
}

void MissionManager::CheckChangeDay() {
    for (const int kind : DAILY_MISSION_ENUM_INDEXES) CheckKind(static_cast<Mission::MissionType>(kind));
}

void MissionManager::DescendedMissionUpdate() {
    CheckKind(Mission::MissionType::DescendedDungeon);
    CheckKind(Mission::MissionType::ClearOtherMissions);
}

// ClearOtherMissions is the last kind, and so sees the others as they are now.
void MissionManager::CheckAll() {
    for (int kind = 0; kind < Mission::MISSION_TYPE_COUNT; ++kind) CheckKind(static_cast<Mission::MissionType>(kind));
}

}  // namespace game
