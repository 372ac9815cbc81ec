#include "game/roster/dialogs/DismantleEquippingConfirmView.h"

#include "engine/views/Views.h"
#include "game/roster/cards/CharacterIcon.h"

namespace game {

REGISTER(DismantleEquippingConfirmView);

void DismantleEquippingConfirmView::Init(const std::shared_ptr<Equipment>& item, const std::string& warningMsgKey, std::function<void()> cb,
                                         const std::vector<int>& heroes) {
    Ask(item, std::move(cb));
    WarningMsgText->SetTerm(warningMsgKey);
    EquippingObj->SetActive(!heroes.empty());
    for (const int hero : heroes) Instantiate(heroIcon, HeroIconContainer)->Init(hero, /*showType=*/true, /*onClickHandle=*/false);
}

void DismantleEquippingConfirmView::Describe(Fields& f) {
    ItemQuestion::Describe(f);
    FIELDS(WarningMsgText, EquippingObj, HeroIconContainer, heroIcon);
}

}  // namespace game
