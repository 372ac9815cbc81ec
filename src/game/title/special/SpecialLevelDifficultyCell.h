#pragma once

#include "game/Prelude.h"

namespace game {

class LevelInfoData;

// One difficulty of the dungeon that is chosen. The rows serve every dungeon.
class SpecialLevelDifficultyCell : public Component {
public:
    static constexpr glm::vec4 ENOUGH{1, 1, 1, 1}, LACKING{1, 0, 0, 1};  // colours of an amount

    Ref<Text> StaminaText;
    Ref<Text> SuggestedLevelText;
    Ref<Object> DisableGrayBox;  // passes taps on
    Ref<Object> LootContainer;   // this and the next are hidden with their parents
    Ref<Text> MarqueeText;       // optional

    std::shared_ptr<LevelInfoData> data;
    int diffInt = 0;

    void Init(const std::shared_ptr<LevelInfoData>& level, int diff, const std::string& eventKey);  // without a level it hides
    void CheckAvailable();
    void CellOnClick();
    void DisableBlockOnClick() { CellOnClick(); }

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void ShowMarquee(const std::string& eventKey);
    void ShowLoot();
};

}  // namespace game
