#include "game/shop/cells/ShopHeroCell.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(ShopHeroCell);

void ShopHeroCell::Init() {
    if (autoSelfRemove && !IsForSale()) return ShopViewController::instance->RemoveHeroShopCell(heroID);
    isDisplaying = true;
    ShowPrice();
}

bool ShopHeroCell::IsForSale() const {
    if (Save().h_heroLevels.contains(heroID) || std::ranges::count(FirebaseUtility::hideHeroes, heroID) > 0) return false;
    const auto hero = PartyManager::instance->heroDatabase->datas[heroID];
    return !hero || hero->unlockRequirement == UnlockRequirement::Gems;
}

void ShopHeroCell::Buy(int) {
    if (Save().h_heroLevels.contains(heroID) || !PayGems(1)) return;
    PlayerSaveDataManager::instance->UnlockHero(heroID);
    TitleViewMenuManager::instance->ShowGetNewHero(heroID);
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::SpendCurrency, {"Gem", Price, "Shop", "HeroID" + ToText(heroID)});
    ShopViewController::instance->RemoveHeroShopCell(heroID);
}

void ShopHeroCell::Explain(ConfirmToBuyController& box) {
    const std::string& name = PartyManager::instance->heroDatabase->datas[heroID]->Name;
    box.ItemImage->SetPicture("shopPop_Hero_" + name);
    box.ItemNameText->text = Translations::Get("Hero") + " - " + Translations::Get("C_" + name);
    box.ItemValueText->SetTerm(Format("C_{0}_PROMO", name));
}

void ShopHeroCell::Describe(Fields& f) {
    ShopCell::Describe(f);
    FIELDS(heroID, autoSelfRemove);
}

}  // namespace game
