#pragma once

#include "game/Prelude.h"

namespace game {

class ConfirmToBuyController;
struct BundleContent;

// One of the things that a purchase gives.
class BundleItemCard : public Component {
public:
    Ref<Image> BorderImage;
    Ref<Image> BGImage;
    Ref<Image> ContentImage;
    Ref<Text> AmountText;
    Ref<Image> EnhancementStoneIcon;  // beside the amount: the gems that come in place of what is owned

    // `confirmPopUp`, which may be none, then says so.
    void Init(const BundleContent& content, const Ref<ConfirmToBuyController>& confirmPopUp);

    void Describe(Fields& f) override;

private:
    void ShowOwnedHero(int id, const Ref<ConfirmToBuyController>& confirmPopUp);
    static bool IsOwnedSkin(int id);
    void ShowRefund(int gems);
};

}  // namespace game
