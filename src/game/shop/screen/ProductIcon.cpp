#include "game/shop/screen/ProductIcon.h"

#include "engine/views/Views.h"
#include "game/NotBuilt.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

REGISTER(ProductIcon);

void ProductIcon::Init(const std::shared_ptr<MPStoreProduct>& product) {
    const PartyManager& party = *PartyManager::instance;
    const Ref<Object> shown = ProductImageTrans.at(static_cast<std::size_t>(product->Type));
    shown->SetActive(true);
    if (product->Type == MPStoreProduct::ProductType::Minion && product->ID >= 0) {
        const MinionScriptData& minion = *party.minionDatabase->datas[product->ID];
        shown->Child(0)->GetComponent<Image>()->SetPicture("Icon_" + minion.Name);
        BorderImage->color = ReferenceAssets::instance->RareBorderColors.at(static_cast<std::size_t>(minion.rare));
    } else if (product->Type == MPStoreProduct::ProductType::Equipment && product->ID >= 0) {
        shown->GetComponent<Image>()->picture = party.equipmentDatabase->data[product->ID]->Icon;
        BorderImage->color = ReferenceAssets::instance->EquipmentRareColors.at(product->rareInt);
    } else {
        NotBuilt("ProductIcon.Init of other products than minions and items");
    }
}

void ProductIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ProductImageTrans, BorderImage);
}

}  // namespace game
