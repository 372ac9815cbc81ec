#include "game/progression/draws/odds/PatioRedeemPopUpView.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/run/items/LootCard.h"
#include "game/shell/parts/LastDay.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(PatioRedeemPopUpView);
REGISTER(PatioCell);

void PatioRedeemPopUpView::Init(const std::shared_ptr<LuckyDrawData>& data) {
    Init();
    hint->SetTerm("Patio_Hint", {LastDayBefore(data->EndDate)});
    for (const PickUpContent& entry : data->pickUpData) {
        const bool isEpicItem = data->PoolType == LuckyDrawPool::Type::Equipment && entry.rareInt > static_cast<int>(Equipment::Rare::Rare);
        if (isEpicItem || data->PoolType == LuckyDrawPool::Type::Minion) Instantiate(cellTemplate, cells)->Init(entry, data, this);
    }
}

void PatioRedeemPopUpView::CloseConfirmPopUp() {
    const Ref<PopUpViewBase> confirm = object->Parent()->GetComponentInParent<PopUpViewBase>();
    ClosePopUp();
    if (confirm) confirm->ClosePopUp();
}

void PatioRedeemPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(cellTemplate, cells, hint);
}

// --- A row ---

bool PatioCell::IsMinion() const { return data->PoolType == LuckyDrawPool::Type::Minion; }

void PatioCell::Init(const PickUpContent& pickUpContent, const std::shared_ptr<LuckyDrawData>& drawData,
                     const Ref<PatioRedeemPopUpView>& _parent) {
    content = pickUpContent;
    data = drawData;
    parent = _parent;

    const std::string term = data->PickUpTerm(content.ID);
    const bool hasTitle = IsMinion() && content.rareInt == static_cast<int>(CharacterRarity::Legendary);
    NameText->text = (hasTitle ? Translations::Get(term + "_CAREER") + " " : "") + Translations::Get(term);
    NameText->color = ReferenceAssets::instance->EquipmentRareColors.at(content.rareInt);
    Icon->Init({IsMinion() ? LootData::Type::Minion : LootData::Type::Equipment, content.ID, content.rareInt});

    const int poolCount = Save().GetDrawCount(*data), cost = ShopViewController::PICK_UP_PATIO_COUNTS.at(content.rareInt);
    RedeemButton->interactable = poolCount >= cost;
    CountText->text = Format("({0}/{1})", poolCount, cost);
}

void PatioCell::RedeemButtonOnClick() {
    if (ShopViewController::instance->CheckRedeemPickUpByDrawCount(data->GetDrawRecordKey(), content.rareInt)) {
        const std::shared_ptr<BundleContent> reward = data->GetPickUpBundleContent();
        reward->firstValue = content.ID;
        reward->secondValue = content.rareInt;
        ReferenceAssets::instance->SetUpRewardView({reward}, /*apply=*/true);
    }
    parent->CloseConfirmPopUp();
}

void PatioCell::IconOnClick() {
    if (IsMinion()) Icon->ShowLootDetail();
    else ReferenceAssets::instance->DisplayNewEquipmentView(content.ID, content.rareInt, /*showNewLabel=*/false);
}

void PatioCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(NameText, Icon, CountText, RedeemButton);
    CALLS(RedeemButtonOnClick, IconOnClick);
}

}  // namespace game
