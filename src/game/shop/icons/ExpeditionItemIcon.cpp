#include "game/shop/icons/ExpeditionItemIcon.h"

#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(ExpeditionItemIcon);

void ExpeditionItemIcon::SetFilled(bool isFilled) {
    displayBundle->SetActive(isFilled);
    displayNone->SetActive(!isFilled);
    BorderImage->color = glm::vec4(1);
}

void ExpeditionItemIcon::Init(const BundleContent& given) {
    SetFilled(true);
    ProductIcon::Init(given);
    CellBG->color = BorderImage->color;
    AmountText->text = LookOf(given).caption;
}

void ExpeditionItemIcon::ShowEmpty() {
    SetFilled(false);
    reward = nullptr;
    ShowOnly(ProductImageTrans, -1);
    CellBG->color = colorNone;
    AmountText->text.clear();
}

void ExpeditionItemIcon::Describe(Fields& f) {
    ProductIcon::Describe(f);
    FIELDS(CellBG, AmountText, displayNone, displayBundle);
}

}  // namespace game
