// What helps those who test the game.
#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

void GameManager::StartUploadDebugLogServer() {
    StopUploadDebugLogServer();
    UploadDebugLogToServerCoroutine = StartRoutine(UploadDebugLogToServer());
}

void GameManager::StopUploadDebugLogServer() { StopRoutine(UploadDebugLogToServerCoroutine); }

Routine GameManager::UploadDebugLogToServer() {
    const std::string folder = "TesterLog/" + ToText(Preferences::GetInt("DebugTime", 0)) + "/";
    for (;;) {
        co_await Seconds(6);
        Log::Info("FPS: " + ToText(1 / Time::pictureDelta));
        DebugLogDisplayer::instance->UpdateLog(folder, /*hide=*/true, /*completePath=*/false);
    }
}

void GameManager::DebugSetUnlockAll() {
    if (Preferences::GetInt("DeveloperAids", 0) != 1) {
        Log::Warning("The developer unlock is off: set DeveloperAids to 1 in preferences.json");
        return;
    }
    UnlockHeroes();
    UnlockMinions();
    PlayerSaveDataManager::instance->SaveUpgrade();
}

void GameManager::UnlockHeroes() {
    constexpr int ENHANCEMENT_STONES = 9999999;
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    const int level = std::max(save.pl_playerLevel - 15, 1);
    for (const std::shared_ptr<HeroScriptData>& hero : PartyManager::instance->heroDatabase->datas) {
        if (hero->ID < 1 || hero->rare == CharacterRarity::NotAvailable || save.h_heroLevels.contains(hero->ID)) continue;
        save.h_heroLevels[hero->ID] = level;
        save.eq_hero_equippings[hero->ID] = {};
    }
    save.eq_enhancementStone = ENHANCEMENT_STONES;
    SaveChanged(save.h_heroLevels, save.eq_hero_equippings, save.eq_enhancementStone);
}

void GameManager::UnlockMinions() {
    constexpr int CARDS = 100000;
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    for (const std::shared_ptr<MinionScriptData>& minion : PartyManager::instance->minionDatabase->datas)
        if (minion->ID >= 1 && minion->rare != CharacterRarity::NotAvailable && !save.p_minionLevels.contains(minion->ID))
            PartyManager::instance->AddMinionCards(minion->ID, CARDS);
    SaveChanged(save.p_minionLevels, save.p_minionCards);
}

}  // namespace game
