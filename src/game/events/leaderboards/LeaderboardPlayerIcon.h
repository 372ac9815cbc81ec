#pragma once

#include "game/Prelude.h"

namespace engine {
class Image;
class Rect;
}  // namespace engine

namespace game {

// A player's avatar in its frame.
class LeaderboardPlayerIcon : public Component {
public:
    Ref<Image> IconImage;
    Ref<Rect> IconImageRectTrans;

    void IconRefresh();  // shows the player's own

    void Describe(Fields& f) override;
};

}  // namespace game
