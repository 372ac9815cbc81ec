// Currencies and stamina.
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/widgets/Deliberate.h"
#include "engine/views/widgets/Text.h"
#include "game/cloud/database/BestKnownTime.h"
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

// A balance stops at the end of its range.
void Change(std::int64_t& balance, std::int64_t amount, bool add) {
    std::int64_t sum = 0;
    const bool isBeyond = add ? __builtin_add_overflow(balance, amount, &sum) : __builtin_sub_overflow(balance, amount, &sum);
    balance = !isBeyond ? sum : balance > 0 ? INT64_MAX : INT64_MIN;
}
}  // namespace

void PlayerSaveDataManager::UpdateCoin(std::int64_t amount, bool add) {
    Change(data->iap_coin, amount, add);
    if (TitleViewMenuManager::instance) {
        ReferenceAssets::instance->CoinText->text = LongToShortString(data->iap_coin);
        if (ShopViewController::instance) ShopViewController::instance->UpdateShopCoinCellPriceText();
    }
    SaveChanged(data->iap_coin);
}

void PlayerSaveDataManager::UpdateGem(std::int64_t amount, bool add) {
    if (!add) Deliberate::Expect("gems");
    Change(data->iap_gem, amount, add);
    if (TitleViewMenuManager::instance) {
        ReferenceAssets::instance->GemText->text = ToText(data->iap_gem);
        if (ShopViewController::instance) ShopViewController::instance->UpdateShopCellPriceText();
    }
    SaveChanged(data->iap_gem);
}

void PlayerSaveDataManager::UpdateMinionUpgradeItem(std::int64_t amount, int Rarity, bool add) {
    if (Rarity == 0) {
        Change(data->iap_minionUpgradeItem, amount, add);
        SaveChanged(data->iap_minionUpgradeItem);
    } else if (Rarity == 1) {
        Change(data->iap_epicMinionUpgradeItem, amount, add);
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
    TitleViewMenuManager::GrowStamina();
    data->s_stamina = CappedSum(data->s_stamina, amount);
    if (data->s_staminaTimerMS > 0) data->s_staminaTimerMS -= amount * MS_PER_STAMINA;
    SaveChanged(data->s_stamina, data->s_staminaTimerMS);
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->SetUpStaminaBar();
    if (data->s_stamina >= MaxStamina()) StaminaIsFull();
    else NotificationManager::instance->SetNotification(NotificationManager::NotificationType::StaminaFull);
}

void PlayerSaveDataManager::StaminaIsFull() {
    data->s_staminaTimerMS = -1;
    SaveChanged(data->s_staminaTimerMS);
    NotificationManager::instance->ClearNotification(NotificationManager::NotificationType::StaminaFull);
}

void PlayerSaveDataManager::SpendStamina() {
    const Price price = std::exchange(notedPrice, {});
    if (!price.dungeon.empty()) {
        ++data->sl_todayQuestCounts[price.dungeon];
        SaveChanged(data->sl_todayQuestCounts);
    }
    if (GameManager::instance->isDebugMode) return;
    TitleViewMenuManager::GrowStamina();
    const int paid = std::min(price.stamina, data->s_stamina);  // a late advert's price may come when all is spent
    data->s_stamina -= paid;
    SaveChanged(data->s_stamina);
    Log::Info(Format("SpendStamina: {0} left, {1} spent", data->s_stamina, paid));
    if (data->s_stamina < MaxStamina()) {
        const std::int64_t now = BestKnownTime().Milliseconds();
        if (data->s_staminaTimerMS < now) data->s_staminaTimerMS = now + (MaxStamina() - data->s_stamina) * MS_PER_STAMINA;
        else data->s_staminaTimerMS += paid * MS_PER_STAMINA;
        SaveChanged(data->s_staminaTimerMS);
        NotificationManager::instance->SetNotification(NotificationManager::NotificationType::StaminaFull);
    }
}

}  // namespace game
