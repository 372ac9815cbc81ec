#pragma once

#include "game/Prelude.h"

namespace game {

// Asks before a face or a pose is bought with coins. Its object is a SubBox.
class SkinSystemConfirmBoxView : public Component {
public:
    Ref<Text> desc;
    Ref<Text> BottomText;  // the price, on the button

    void Init(int _price, int _heroId, int _faceId, bool _isBuyFace);
    void BuyButtonOnClick();
    void HideView();

    void Describe(Fields& f) override;

private:
    void BuyFace();
    void BuyPose();

    int price = 0;  // coins
    int heroId = 0;
    int faceId = 0;  // or the pose
    bool isBuyFace = false;
};

}  // namespace game
