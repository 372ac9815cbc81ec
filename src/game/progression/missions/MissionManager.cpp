#include "game/progression/missions/MissionManager.h"

#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/progression/gifts/GiftBoxViewController.h"
#include "game/progression/missions/Mission.h"
#include "game/progression/missions/MissionViewController.h"

namespace game {

REGISTER(MissionManager);
REGISTER(MissionViewController);
REGISTER(GiftBoxViewController);

void Mission::Describe(Fields& f) {
    FIELDS(missionDescription, missionType, requireAmount, additionalRequireAmount, isDailyMission, subID, isEvent, stringKey, rewardType,
           rewardAmount, rewardSubAmount, startDate, endDate, canShowMoreThanOne);
}

void EventMissionList::Describe(Fields& f) { FIELDS(missions); }

void MissionManager::OnCreate() { BecomeOnlyInstance(*this); }
void MissionManager::Init() { NotBuilt("MissionManager.Init"); }
void MissionManager::CheckChangeDay() { NotBuilt("MissionManager.CheckChangeDay"); }
void MissionManager::DescendedMissionUpdate() { NotBuilt("MissionManager.DescendedMissionUpdate"); }
void MissionManager::UpdateMissionStatus(Mission::MissionType, int) { NotBuilt("MissionManager.UpdateMissionStatus"); }

void MissionViewController::OnCreate() { instance = this; }
void MissionViewController::RefreshAllCell() { NotBuilt("MissionViewController.RefreshAllCell"); }

void GiftBoxViewController::OnCreate() { instance = this; }
void GiftBoxViewController::Refresh() { NotBuilt("GiftBoxViewController.Refresh"); }

void MissionViewController::Init() { NotBuilt("MissionViewController.Init"); }
void MissionViewController::RefreshPage() { NotBuilt("MissionViewController.RefreshPage"); }
void MissionViewController::RefreshCellText() { NotBuilt("MissionViewController.RefreshCellText"); }

void MissionViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(missionCellRef, notiIcon);
}

}  // namespace game
