#pragma once

#include "game/Prelude.h"

namespace game {

// Asks before a face or a pose is bought with coins.
class SkinSystemConfirmBoxView : public Component {
public:
    void Init(int _price, int _heroId, int _faceId, bool _isBuyFace);
};

}  // namespace game
