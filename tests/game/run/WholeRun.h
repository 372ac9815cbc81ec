#pragma once

#include <gtest/gtest.h>

#include "game/Play.h"
#include "game/combat/units/Hero.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/choice/SelectAbilityCell.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

// The whole game, with a player who has won act 1, on the way into a run.
class WholeRun : public testing::Test {
protected:
    void SetUp() override {
        Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt");
        NewPlayerPrefs::SetInt("AbilityTutorial", 1);
    }

    static void Enter(GameMode mode = GameMode::NormalLevel, int level = 0) {
        PlayerSaveDataManager::instance->currGameMode = mode;
        MapLevelSetting::instance->selectedLevelIndex = level;
        GameManager::instance->StartGame();
    }
    // Up to the first step on the first map, with a card that brings nobody along.
    static void Begin() {
        Enter();
        Play("until SelectAbilityView 20");
        const auto sharpEdge = std::ranges::find(Level().abilityPool, "Sharp Edge", &AbilityScriptableObject::name);
        Level().selectAbilityCells.at(1)->abilityIndex = static_cast<int>(sharpEdge - Level().abilityPool.begin());
        TakeCard();
    }
    static void TakeCard() { Play("press upperCard/cardBody/TakeButton 20; run 1"); }
    static void Defeat() {
        PartyManager::instance->SpawnedHero->HP = 0;
        PartyManager::instance->SpawnedHero->Death(/*isFall=*/false);
    }

    static bool Goes() { return GameManager::IsPlaying() && Time::scale == 1; }
    static void Earn(float exp) {
        Quest().uncalculatedExp = exp;
        Quest().EatAllCoin();
    }

    static QuestManager& Quest() { return *QuestManager::instance; }
    static LevelManager& Level() { return *LevelManager::instance; }
    static RestartGameData Stored() { return RestartGameData::Load().value(); }
    // The save as the next start would read it.
    static std::shared_ptr<PlayerSaveData> SaveOnDisk() {
        NewPlayerPrefs::Close();
        return PlayerSaveData::Read(NewPlayerPrefs::GetString("data").value());
    }
};

}  // namespace game
