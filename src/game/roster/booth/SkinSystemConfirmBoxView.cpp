#include "game/roster/booth/SkinSystemConfirmBoxView.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/parts/LevelUpLook.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"

namespace game {

REGISTER(SkinSystemConfirmBoxView);

void SkinSystemConfirmBoxView::Init(int _price, int _heroId, int _faceId, bool _isBuyFace) {
    price = _price;
    heroId = _heroId;
    faceId = _faceId;
    isBuyFace = _isBuyFace;
    const std::string& hero = PartyManager::instance->heroDatabase->datas[heroId]->Name;
    const std::string item = Translations::Get((isBuyFace ? "Skin_Face_" : "Skin_Pose_") + hero + "_" + ToText(faceId));
    LevelUpLook::ShowPrice(BottomText, price);
    desc->SetTerm("Skin_ConfirmBuy_Text", {BottomText->text, item});
    GetComponent<SubBox>()->Show();
}

void SkinSystemConfirmBoxView::BuyButtonOnClick() {
    if (!object->ActiveSelf()) return;
    if (Save().iap_coin < price) {
        return ReferenceAssets::instance->DisplayFailureMessage("Msg_CoinNotEnough", /*isSuccess=*/false);
    }
    HideView();
    if (isBuyFace) BuyFace();
    else BuyPose();
}

void SkinSystemConfirmBoxView::BuyFace() {
    const int definition = EquipmentViewController::FaceToEquipmentId(heroId, faceId);
    if (definition <= 0 || !PartyManager::instance->equipmentDatabase->data.Has(definition)) {
        Log::Error(Format("Skin Face -- can't find equipment datatree from face. (hero: {0} | face: {1})", heroId, faceId));
        return ReferenceAssets::instance->DisplayFailureMessage("PurchaseFailed", /*isSuccess=*/false);
    }
    PlayerSaveDataManager::instance->UpdateCoin(price, /*add=*/false);
    PartyManager::instance->AddEquipment(definition, static_cast<int>(Equipment::Rare::Mythic), /*expiryDate=*/"", /*level=*/0,
                                         /*count=*/1);
    EquipmentViewController::instance->PostBuyFace(heroId, faceId, definition);
}

void SkinSystemConfirmBoxView::BuyPose() {
    PlayerSaveDataManager::instance->UpdateCoin(price, /*add=*/false);
    Save().eq_skinPose[heroId][faceId] = 1;
    SaveEntryChanged(Save().eq_skinPose, heroId);
    EquipmentViewController::instance->PostBuyPose(faceId);
}

void SkinSystemConfirmBoxView::HideView() { GetComponent<SubBox>()->Close(); }

void SkinSystemConfirmBoxView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(desc, BottomText);
    CALLS(BuyButtonOnClick, HideView);
}

}  // namespace game
