// The week's token store.
#include "game/shop/screen/ShopViewController.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/schedule/ShopAvailableSetting.h"
#include "game/shop/tokens/MPStoreCell.h"
#include "game/shop/tokens/MPStoreData.h"

namespace game {

// The week has usually begun before this screen was there.
Routine ShopViewController::WaitForMPStore() {
    const Ref<IAPManager> schedule = IAPManager::instance;
    while (!schedule->shopAvailableSetting) co_await NextFrame();
    SetMPStore(schedule->IsMPStoreAvailable ? schedule->mpStoreDatas.at(0) : nullptr);
}

void ShopViewController::SetMPStore(const std::shared_ptr<MPStoreData>& week) {
    using Token = MPStoreProduct::MPType;
    if (mpStoreWeek && week != mpStoreWeek) CloseConfirmPopUp();  // its cell is about to sell something else
    for (const auto& [token, section] : MPStoreObjects) section->SetActive(false);
    MPStoreClosedObj->SetActive(true);
    const std::shared_ptr<ShopAvailableSetting> setting = IAPManager::instance->shopAvailableSetting;
    mpStoreWeek = setting ? week : nullptr;
    if (!mpStoreWeek) return;
    mpStoreTimer = (week->EndDate - FirebaseUtility::GetDateTime()).TotalSeconds();

    const auto fill = [&](Token token, const std::vector<Ref<MPStoreCell>>& cells, bool isHidden) {
        std::size_t next = 0;
        for (const std::shared_ptr<MPStoreProduct>& product : week->Products)
            if (product->mpType == token && next < cells.size() && !isHidden) cells[next++]->Init(product, "");
        MPStoreObjects.at(static_cast<int>(token))->SetActive(next > 0);
        if (next > 0) MPStoreClosedObj->SetActive(false);
        for (; next < cells.size(); ++next) cells[next]->object->SetActive(false);
    };
    fill(Token::Minion, MPStoreMinionCells, setting->isHideMinionMPStore);
    fill(Token::Equipment, MPStoreEquipmentCells, setting->isHideEquipmentMPStore);
    fill(Token::Emerald, MPStoreEmeraldCells, setting->isHideEmeraldMPStore);
}

void ShopViewController::UpdateMPCountText() {
    MPMinionText->text = ": " + ToText(Save().mp_minionMP, "N0");
    MPEquipmentText->text = ": " + ToText(Save().mp_equipmentMP, "N0");
    MPEmeraldText->text = ": " + ToText(Save().mp_emarald, "N0");
    UpdateShopCellPriceText();
}

}  // namespace game
