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
    void ShowAmount(const std::shared_ptr<Picture>& picture, const std::string& amount);
    bool ShowUnit(bool isHero, int id);  // this and the next: true when gems come instead
    bool ShowItem(const BundleContent& content);
    void ShowDraws(int pool, int count);
    void ShowRefund(int gems);
};

}  // namespace game
