// Gems, coins and experience that are gained on the title. The save has them at once; the bar only shows it.
#include "game/progression/missions/MissionViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

void MissionViewController::RedeemGetDiamond(int amount) {
    PlayerSaveDataManager::instance->UpdateGem(amount);
    diamondAnimation->Play("Gain");
}

void MissionViewController::RedeemGetCoin(int amount) {
    PlayerSaveDataManager::instance->UpdateCoin(amount);
    coinAnimation->Play("Gain");
}

void MissionViewController::RedeemGetPlayerExp(int amount) {
    if (Save().IsPlayerMaxLevel()) return;
    const int level = Save().pl_playerLevel;
    PlayerSaveDataManager::instance->GainPlayerExp(amount);
    if (!expGain) expGain = StartRoutine(ShowExpGain(level));  // one that runs goes on until it has caught up with the save
}

Routine MissionViewController::ShowExpGain(int fromLevel) {
    constexpr float WHOLE_BAR = 0.7f, LAST_FILL = 0.5f;  // seconds
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    expFill.Kill();
    for (int currLevel = fromLevel; currLevel < Save().pl_playerLevel;) {
        const int requirement = PlayerSaveDataManager::PlayerRequiredExp(currLevel);
        const float seconds = (1 - playerExpBarImage->fill) * WHOLE_BAR;
        title->UpdatePlayerExpText(requirement, requirement);
        expFill = Tween::Fill(playerExpBarImage, 1, seconds);
        co_await Seconds(seconds);

        playerExpBarAnimation->Play("LevelGain");
        co_await Seconds(playerExpBarAnimation->Length("LevelGain") + 0.15);
        playerExpBarImage->fill = 0;
        ++currLevel;
        for (const Ref<Text>& level : title->PlayerLevelText) level->text = ToText(currLevel + 1);
    }
    if (Save().pl_playerLevel > fromLevel) title->StartRoutine(title->LevelUpAddStamina());

    const int requirement = PlayerSaveDataManager::PlayerRequiredExp();
    expFill = Tween::Fill(playerExpBarImage, static_cast<float>(Save().pl_playerExp) / static_cast<float>(requirement), LAST_FILL);
    if (Save().IsPlayerMaxLevel()) title->DisplayPlayerMaxLevel();
    else title->UpdatePlayerExpText(Save().pl_playerExp, requirement);
}

}  // namespace game
