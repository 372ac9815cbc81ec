#include "game/run/ending/ResumeMenuViewController.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(ResumeMenuViewController);

static bool IsDungeonMode(GameMode mode) {
    return mode == GameMode::DailyLevel || mode == GameMode::DescendedLevel || mode == GameMode::BuiltLevel;
}

void ResumeMenuViewController::OnStart() {
    ResumeLevelBannerImage->object->SetActive(false);
    SceneController::instance->HideLoadingScreen();
    const RestartGameData stored = RestartGameData::Load().value();  // the start-up has removed what can't be read
    MapLevelSetting::instance->selectedLevelIndex = stored.level;
    if (IsMainMode(RunState::Mode())) ShowAct(stored);
    else if (IsDungeonMode(RunState::Mode())) ShowSpecialLevel(stored);
}

void ResumeMenuViewController::ShowAct(const RestartGameData& stored) {
    constexpr std::array TERMS{"Main_Act", "Main_ActNightmare", "Main_ActHell", "Main_ActWorldEnd"};
    const auto difficulty = static_cast<std::size_t>(std::clamp(MapLevelSetting::instance->displayingModeIndex, 0, 3));
    LevelText->SetTerm(TERMS[difficulty], {Format("{0} - {1}", stored.level + 1, stored.subLevel + 1)});
    LevelNameText->SetTerm("Main_Landmark" + ToText(stored.level));
}

void ResumeMenuViewController::ShowSpecialLevel(const RestartGameData& stored) {
    LevelText->text = Format("{0} - {1}", Translations::Get("Difficulty_" + ToText(stored.level)), stored.subLevel + 1);
    const std::shared_ptr<SpecialLevelInfoData> dungeon = MapLevelSetting::instance->Dungeon(RunState::Mode());
    if (!dungeon) return;
    LevelNameText->SetTerm(dungeon->LevelKey + "_Title");
    for (const std::string& key : {dungeon->LevelKey + "_Resume", dungeon->BannerImageKey}) {
        if (!Picture::Exists(key)) continue;
        ResumeLevelBannerImage->SetPicture(key);
        return ResumeLevelBannerImage->object->SetActive(true);
    }
}

void ResumeMenuViewController::ResumeGame() {
    AudioManager::Stop("Music");
    SceneController::instance->ChangeMainScene(SceneController::eScene::InGame, /*showLoading=*/true);
    Content::ReleaseInstance(object);
}

void ResumeMenuViewController::GiveUpRestartData() {
    if (IsDungeonMode(RunState::Mode())) {
        const GameMode displayed = MapLevelSetting::instance->GetDisplayingGameMode();
        PlayerSaveDataManager::instance->currGameMode = displayed;
        NewPlayerPrefs::SetInt("CurrGameMode", static_cast<int>(displayed));  // written together with the end of the record
    }
    TitleViewMenuManager::instance->GiveUpRestartData();
    Content::ReleaseInstance(object);
}

void ResumeMenuViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(LevelText, LevelNameText, ResumeLevelBannerImage);
    CALLS(ResumeGame, GiveUpRestartData);
}

}  // namespace game
