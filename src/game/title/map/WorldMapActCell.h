#pragma once

#include "game/Prelude.h"

namespace game {

class LevelDropRateScriptableObject;
class LevelInfoData;
class LongPressButton;

// An act on the world map: with its reward until it is cleared, then with what drops in it.
class WorldMapActCell : public Component {
public:
    Ref<Rect> CellBoxObject;
    Ref<Object> CurrSelectedObject;
    Ref<Object> LockLevelViewObject;
    Ref<LongPressButton> longPressButton;
    Ref<ClipPlayer> LongPressAnim;
    Ref<Text> ActText;
    Ref<Text> LevelNameText;
    Ref<Image> CellBGImage;
    Ref<Object> DropLootPanelObject;
    Ref<Object> DropLootContainer;
    Ref<Object> RewardPanelObject;
    std::vector<Ref<Object>> BossRewards;                // a chest, the card of a minion or item, that of a hero, gems
    std::vector<std::shared_ptr<Picture>> ChestSprites;  // plain, fine

    std::shared_ptr<LevelInfoData> data;

    // Of an act on the displayed difficulty; none when it has no table.
    static std::shared_ptr<LevelDropRateScriptableObject> DropTable(const LevelInfoData& act);

    void Init(const std::shared_ptr<LevelInfoData>& levelData);
    void UpdateLockState();
    void UpdateCellText();
    void UpdateCurrSelectedObject();
    void SetUpDropLoot();
    void SetBossReward();
    void CellOnClick();
    void InfoButtonOnClick();

    void Describe(Fields& f) override;

private:
    std::shared_ptr<LevelDropRateScriptableObject> dropData;  // whose cards are there
};

}  // namespace game
