// Currencies and stamina.
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/widgets/Text.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

namespace {
constexpr std::int64_t MS_PER_STAMINA = 900'000;

std::int64_t Signed(std::int64_t amount, bool add) { return add ? amount : -amount; }
}  // namespace

void PlayerSaveDataManager::UpdateCoin(std::int64_t amount, bool add) {
    data->iap_coin += Signed(amount, add);
    if (TitleViewMenuManager::instance) {
        ReferenceAssets::instance->CoinText->text = LongToShortString(data->iap_coin);
        if (ShopViewController::instance) ShopViewController::instance->UpdateShopCoinCellPriceText();
    }
    SaveChanged(data->iap_coin);
}

void PlayerSaveDataManager::UpdateGem(std::int64_t amount, bool add) {
    data->iap_gem += Signed(amount, add);
    if (TitleViewMenuManager::instance) {
        ReferenceAssets::instance->GemText->text = ToText(data->iap_gem);
        if (ShopViewController::instance) ShopViewController::instance->UpdateShopCellPriceText();
    }
    SaveChanged(data->iap_gem);
}

void PlayerSaveDataManager::UpdateMinionUpgradeItem(std::int64_t amount, int Rarity, bool add) {
    if (Rarity == 0) {
        data->iap_minionUpgradeItem += Signed(amount, add);
        SaveChanged(data->iap_minionUpgradeItem);
    } else if (Rarity == 1) {
        data->iap_epicMinionUpgradeItem += Signed(amount, add);
        SaveChanged(data->iap_epicMinionUpgradeItem);
    }
}

void PlayerSaveDataManager::UpdateEnhancementStone(int amount, bool add) {
    data->eq_enhancementStone = CappedSum(data->eq_enhancementStone, add ? amount : -amount);
    if (EquipmentViewController::instance && EquipmentViewController::instance->StoneCountText)
        EquipmentViewController::instance->StoneCountText->text = "x" + LongToShortString(data->eq_enhancementStone);
    SaveChanged(data->eq_enhancementStone);
}

int PlayerSaveDataManager::MaxStamina() {
    constexpr int AT_START = 20, LAST_RAISING_LEVEL = 119, LEVELS_PER_POINT = 3;
    if (!data) return AT_START;
    return AT_START + (std::clamp(data->pl_playerLevel, 0, LAST_RAISING_LEVEL) + 1) / LEVELS_PER_POINT;
}

void PlayerSaveDataManager::GainStamina(int amount) {
    data->s_stamina += amount;
    SaveChanged(data->s_stamina);
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->SetUpStaminaBar();
    if (data->s_stamina >= MaxStamina()) StaminaIsFull();
}

void PlayerSaveDataManager::StaminaIsFull() {
    data->s_staminaTimerMS = -1;
    SaveChanged(data->s_staminaTimerMS);
    NotificationManager::instance->ClearNotification(NotificationManager::NotificationType::StaminaFull);
}

void PlayerSaveDataManager::SpendStamina() {
    if (GameManager::instance->isDebugMode) return;
    SaveChanged(data->s_stamina);
    Log::Info(Format("SpendStamina: {0} left, {1} spent", data->s_stamina, TitleViewMenuManager::requiredStamina));
    if (data->s_stamina < MaxStamina()) {
        const std::int64_t now = FirebaseUtility::GetDateTime().Milliseconds();
        if (data->s_staminaTimerMS < now) data->s_staminaTimerMS = now + (MaxStamina() - data->s_stamina) * MS_PER_STAMINA;
        else data->s_staminaTimerMS += TitleViewMenuManager::requiredStamina * MS_PER_STAMINA;
        SaveChanged(data->s_staminaTimerMS);
        NotificationManager::instance->SetNotification(NotificationManager::NotificationType::StaminaFull);
    }
}

}  // namespace game
