#pragma once

#include "game/shop/icons/ProductIcon.h"

namespace game {

// A slot that shows a reward with its amount, or nothing.
class ExpeditionItemIcon : public ProductIcon {
public:
    static constexpr glm::vec4 colorNone{75 / 255.f, 75 / 255.f, 70 / 255.f, 1};

    Ref<Image> CellBG;
    Ref<Text> AmountText;
    Ref<Object> displayNone;
    Ref<Object> displayBundle;

    void Init(const BundleContent& given) override;
    void ShowEmpty();
    void GemImageHandle(int) override {}

    void Describe(Fields& f) override;

private:
    void SetFilled(bool isFilled);
};

}  // namespace game
