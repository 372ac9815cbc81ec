// The player's readable id, and save documents of older builds.
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/missions/Mission.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

void FirebaseLoginManager::GenerateID() {
    const auto failed = [this, user = userID](const Answer& answer) {
        if (answer.message == "DEADLINE_EXCEEDED" && user == userID) return GenerateID();
        FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.GenerateID Error Caught: " + answer.message +
                                            ", lastLine: First, ErrorCode: " + services::NameOf(static_cast<services::Code>(answer.code)));
    };
    const auto made = [this, failed, user = userID](const Answer& answer, const Value& fresh) {
        if (answer) AdoptID(fresh.ToText(), user);
        else failed(answer);
    };
    // An id may have been issued that never reached the local copy.
    const auto read = [this, failed, made, user = userID](const Answer& answer, const Snapshot& issued) {
        if (!answer) return failed(answer);
        if (!issued.Text().empty() && issued.Get().IsText()) return AdoptID(issued.Text(), user);
        services::Get().functions->Call("GetLatestID", {}, {this, made});
    };
    services::Get().database->Read("User/" + userID + "/readable_id", {this, read});
}

void FirebaseLoginManager::AdoptID(const std::string& id, const std::string& user) {
    // The online copy may have taken the document's place meanwhile, with an id of its own.
    if (id.empty() || user != userID || !PlayerSaveDataManager::data->readable_id.empty()) return;
    PlayerSaveDataManager::data->readable_id = id;
    std::erase(PlayerSaveDataManager::data->former_ids, id);  // the start with a new account was tried again
    auto report = [](const Answer& answer) {
        if (!answer)
            FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.GenerateID Error Caught: " + answer.message +
                                                ", lastLine: readable_id");
    };
    services::Get().database->Write("User/" + userID + "/readable_id", id, report);
    services::Get().database->Write("UserID/" + id, userID, report);
    PlayerSaveDataManager::instance->SaveData();
}

void FirebaseLoginManager::EquipHeroesAsBefore() {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    save.eq_hero_equippings.clear();
    for (const auto& [hero, level] : save.h_heroLevels) save.eq_hero_equippings[hero] = save.eq_equipings;
    SaveChanged(save.eq_hero_equippings);
}

void FirebaseLoginManager::DataStructureUpdate() {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    if (save.eq_hero_equippings.empty()) EquipHeroesAsBefore();
    if (!noLoadData && save.dataStructureVersion <= 7) EquipHeroesAsBefore();
    if (!noLoadData && save.dataStructureVersion <= 6 && save.m_redeemRecords.size() < Mission::MISSION_TYPE_COUNT) {
        save.m_redeemRecords.resize(Mission::MISSION_TYPE_COUNT);
        SaveChanged(save.m_redeemRecords);
    }
    save.dataStructureVersion = DATA_STRUCTURE_VERSION;
    SaveChanged(save.dataStructureVersion);
}

}  // namespace game
