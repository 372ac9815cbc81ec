#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class ShopItemCell;
class SubBox;

// Tells what a pass gives, and sells it.
class PeriodPassConfirmViewController : public PopUpViewBase {
public:
    Ref<Text> TitleText;
    Ref<Text> PriceText;
    Ref<Text> InfoText;
    Ref<Image> DecoImage;
    Ref<Object> DisplayDetailButton;
    Ref<Text> DetailButtonText;

    Ref<SubBox> DetailView;
    Ref<Text> DetailTitleText;
    Ref<Text> DetailText;
    std::vector<Ref<Object>> DetailDecos;  // as IAPManager::PeriodPassKey

    using PopUpViewBase::Init;
    void Init(const Ref<ShopItemCell>& cell);
    void ShowDetailView();
    void Purchase();

    void Describe(Fields& f) override;

private:
    void ShowTerms(int pass, const std::string& info, const std::string& termPrefix);

    Ref<ShopItemCell> cacheCell;
};

}  // namespace game
