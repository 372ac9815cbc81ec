#pragma once

#include "game/shell/screens/BackEntry.h"

namespace game {

class WorldMapActCell;
class WorldMapLootCardCell;

// The strip of all acts, over the world page.
class WorldMapViewController : public Component {
public:
    static inline Ref<WorldMapViewController> instance;
    static constexpr const char* GAME_MODE_BTN_ANIM_NAME = "Difficulty_Button_Enable_anim";

    Ref<Object> WorldMapViewObject;
    Ref<Image> ViewBGImage;
    std::vector<std::shared_ptr<Picture>> ViewBGSprites;  // by difficulty
    std::vector<std::shared_ptr<Picture>> CellBGSprites;  // by act
    Ref<Rect> WorldMapActCellContainer;
    Ref<WorldMapActCell> actCell;                     // template
    Ref<WorldMapLootCardCell> lootCard;               // template
    std::vector<Ref<ClipPlayer>> GameModeBtnAnims;    // by difficulty
    std::vector<Ref<Object>> GameModeBtnLockObjects;  // the same; the first is never shown
    Ref<Text> PlayButtonStaminaText;

    std::vector<Ref<WorldMapActCell>> cells;  // by act; none before Init

    void Init();
    void DisplayView();
    void HideView(bool topPanelExpand);
    void UpdateCurrAct(int index, bool closeView);
    void UpdateMaxLevelCell();
    void ChangeGameModeExtraHandle();
    void ShowGameModeUnlockRequirement(int index);
    void UpdateLanguage();
    void DisplayLevelDetailView(int level, bool isDisplayingLoot);

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    Routine CloseLater();
    void ShowDifficulty();
    void ScrollToShownAct();

    int currDisplayingGameMode = 0;
    bool isClosingView = false;
    BackEntry back;
};

}  // namespace game
