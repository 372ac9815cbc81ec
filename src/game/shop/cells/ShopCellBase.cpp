#include "game/shop/cells/ShopCellBase.h"

#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/shell/parts/LongPressButton.h"

namespace game {

double ShopCellBase::SecondsToRefresh(Refresh refreshType) {
    const DateTime now = FirebaseUtility::GetDateTime();
    const int sinceMonday = (now.DayOfWeek() + 6) % 7;
    DateTime next = now.Date().AddDays(1);
    if (refreshType == Refresh::Weekly) next = now.Date().AddDays(7 - sinceMonday);
    if (refreshType == Refresh::Monthly) next = DateTime(now.Year(), now.Month(), 1).AddMonths(1);
    return (next - now).TotalSeconds();
}

// Red can't be read within the dark outline that white has.
void ShopCellBase::ColorPrice(const Ref<Text>& price, bool isAffordable) {
    price->color = isAffordable ? glm::vec4(1) : glm::vec4(1, 0, 0, 1);
    price->outlineColor = glm::vec4(isAffordable ? 0 : 1);
}

void ShopCellBase::OnCreate() { SetUpLongPressButton(); }

void ShopCellBase::SetUpLongPressButton() { LongPressButton::Animate(object); }

void ShopCellBase::ShowSoldOut(bool isSoldOut) {
    if (SoldOutBlockObj) SoldOutBlockObj->SetActive(isSoldOut);
}

void ShopCellBase::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(PriceText, SoldOutBlockObj);
}

}  // namespace game
