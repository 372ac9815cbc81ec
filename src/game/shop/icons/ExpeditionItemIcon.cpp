#include "game/shop/icons/ExpeditionItemIcon.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

REGISTER(ExpeditionItemIcon);

static std::string AmountOf(const MPStoreProduct& product) {
    using Kind = MPStoreProduct::ProductType;
    switch (product.Type) {
        case Kind::Gem:
        case Kind::EnhancementStone:
        case Kind::Ruby:
        case Kind::Amethyst:
        case Kind::PlayerExp:
        case Kind::Emerald: return ToText(product.ID);
        case Kind::Coin: return PlayerSaveDataManager::LongToShortString(product.ID);
        case Kind::LuckyDrawPool: return "x" + ToText(product.rareInt);
        default: return {};
    }
}

void ExpeditionItemIcon::Init(const std::shared_ptr<MPStoreProduct>& product) {
    displayBundle->SetActive(product != nullptr);
    displayNone->SetActive(product == nullptr);
    BorderImage->color = glm::vec4(1);
    cachedProduct = product;
    if (product) ProductIcon::Init(product);
    else ShowOnly(ProductImageTrans, -1);
    CellBG->color = product ? BorderImage->color : colorNone;
    AmountText->text = product ? AmountOf(*product) : "";
}

void ExpeditionItemIcon::Describe(Fields& f) {
    ProductIcon::Describe(f);
    FIELDS(CellBG, AmountText, displayNone, displayBundle);
}

}  // namespace game
