#include "game/title/special/TrialModeViewController.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(TrialModeViewController);

void TrialModeViewController::OnStart() {
    Init();
    StatementText->SetTerm("TrialMode_DES", {ToText(LevelManager::TRIAL_ABILITY_COUNT)});
}

void TrialModeViewController::StartTrialMode() {
    if (TitleViewMenuManager::instance->IsStartingGame()) return;
    PlayerSaveDataManager::instance->currGameMode = GameMode::TrialMode;
    MapLevelSetting::instance->selectedLevelIndex = HeroViewController::instance->currID;  // whose model may still be on its way
    TitleViewMenuManager::instance->LeaveForRun();
}

void TrialModeViewController::ShowHeroDetail() { HeroViewController::instance->HeroDescriptionButtonOnClick(/*considerEquipment=*/false); }

void TrialModeViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(StatementText);
    CALLS(StartTrialMode, ShowHeroDetail);
}

}  // namespace game
