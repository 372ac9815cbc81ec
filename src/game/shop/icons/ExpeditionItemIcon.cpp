#include "game/shop/icons/ExpeditionItemIcon.h"

#include "engine/views/Views.h"
#include "game/data/rewards/RewardLook.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

REGISTER(ExpeditionItemIcon);

void ExpeditionItemIcon::Init(const std::shared_ptr<MPStoreProduct>& product) {
    displayBundle->SetActive(product != nullptr);
    displayNone->SetActive(product == nullptr);
    BorderImage->color = glm::vec4(1);
    cachedProduct = product;
    if (product) ProductIcon::Init(product);
    else ShowOnly(ProductImageTrans, -1);
    CellBG->color = product ? BorderImage->color : colorNone;
    AmountText->text = product ? product->Look().caption : "";
}

void ExpeditionItemIcon::Describe(Fields& f) {
    ProductIcon::Describe(f);
    FIELDS(CellBG, AmountText, displayNone, displayBundle);
}

}  // namespace game
