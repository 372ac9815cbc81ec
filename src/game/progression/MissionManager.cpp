#include "game/progression/MissionManager.h"

#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/progression/GiftBoxViewController.h"
#include "game/progression/MissionViewController.h"

namespace game {

static const ComponentType& type = ComponentType::Register<MissionManager>("MissionManager");
static const ComponentType& view = ComponentType::Register<MissionViewController>("MissionViewController");
static const ComponentType& giftBox = ComponentType::Register<GiftBoxViewController>("GiftBoxViewController");

void Mission::Describe(Fields& f) {
    f("missionDescription", missionDescription);
    f("missionType", missionType);
    f("requireAmount", requireAmount);
    f("additionalRequireAmount", additionalRequireAmount);
    f("isDailyMission", isDailyMission);
    f("subID", subID);
    f("isEvent", isEvent);
    f("stringKey", stringKey);
    f("rewardType", rewardType);
    f("rewardAmount", rewardAmount);
    f("rewardSubAmount", rewardSubAmount);
    f("startDate", startDate);
    f("endDate", endDate);
    f("canShowMoreThanOne", canShowMoreThanOne);
}

void EventMissionList::Describe(Fields& f) { f("missions", missions); }

void MissionManager::OnCreate() { BecomeOnlyInstance(*this); }
void MissionManager::Init() { NotBuilt("MissionManager.Init"); }
void MissionManager::CheckChangeDay() { NotBuilt("MissionManager.CheckChangeDay"); }
void MissionManager::DescendedMissionUpdate() { NotBuilt("MissionManager.DescendedMissionUpdate"); }
void MissionManager::UpdateMissionStatus(Mission::MissionType, int) { NotBuilt("MissionManager.UpdateMissionStatus"); }

void MissionViewController::OnCreate() { instance = this; }
void MissionViewController::RefreshAllCell() { NotBuilt("MissionViewController.RefreshAllCell"); }

void GiftBoxViewController::OnCreate() { instance = this; }
void GiftBoxViewController::Refresh() { NotBuilt("GiftBoxViewController.Refresh"); }

} // namespace game
