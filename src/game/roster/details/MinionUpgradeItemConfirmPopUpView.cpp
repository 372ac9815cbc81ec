#include "game/roster/details/MinionUpgradeItemConfirmPopUpView.h"

#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(MinionUpgradeItemConfirmPopUpView);

void MinionUpgradeItemConfirmPopUpView::Init(int rarity) {
    Rarity = rarity;
    Init();
}

void MinionUpgradeItemConfirmPopUpView::Init() {
    const bool isEpic = Rarity == MinionLevelUp::EPIC_ITEM;
    const std::string price = PlayerSaveDataManager::LongToShortString(PartyViewController::instance->UpgradeCost());
    TitleText->SetTerm(isEpic ? "EpicMinionUpgradeItemConfirmTitle" : "MinionUpgradeItemConfirmTitle");
    ConfirmDescriptionText->SetTerm(isEpic ? "EpicMinionUpgradeItemConfirmMsg" : "MinionUpgradeItemConfirmMsg", {price});
    ItemIcon->picture = ReferenceAssets::instance->MinionUpgradeItemSprite.at(Rarity);
    PopUpViewBase::Init();
}

void MinionUpgradeItemConfirmPopUpView::ConfirmUseItem() {
    PartyViewController::instance->Upgrade();
    ClosePopUp();
}

void MinionUpgradeItemConfirmPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(TitleText, ConfirmDescriptionText, ItemIcon);
    CALLS(ConfirmUseItem);
}

}  // namespace game
