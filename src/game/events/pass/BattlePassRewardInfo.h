#pragma once

#include "game/Prelude.h"

namespace game {

struct BundleContent;

// Tells what a reward is that can't be claimed yet.
class BattlePassRewardInfo : public Component {
public:
    Ref<Rect> InfoBoxesHolder;
    std::vector<Ref<Object>> InfoBoxes;  // by track, each beside its column

    static std::string TextFor(const BundleContent& content);  // empty where the icon says it all

    void Init() { CloseInfo(); }
    void ShowInfo(const glm::vec2& position, int passType, const std::string& content);  // as high as that point of the screen
    void CloseInfo();

    void Describe(Fields& f) override;
};

}  // namespace game
