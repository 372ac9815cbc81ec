#include "game/shop/adverts/GetStaminaView.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(GetStaminaView);

namespace {
constexpr int REFILL_GEMS = 10;
constexpr int REFILL = TitleViewMenuManager::STAMINA_REFILL_AMOUNT;
}  // namespace

void GetStaminaView::Show() {
    if (instance) instance->OpenView();
    else OpenPopUp<GetStaminaView>("StaminaRewardVideoView", ReferenceAssets::instance, [](GetStaminaView& view) { view.OpenView(); });
}

void GetStaminaView::OpenView() {
    object->SetActive(true);
    object->SetSiblingIndex(object->Parent()->ChildCount() - 1);
    UpdateUI();
    back.Push(this, [this] { ClosePopUp(); });
}

void GetStaminaView::UpdateUI() {
    const int currCount = Save().s_todayGetStaminaCount;
    RemainText->SetTerm("Msg_remainingToday", {ToText(currCount)});
    if (currCount > 0) GetStaminaButton->SceneAllowToClick(/*resetForcePlay=*/false);
    else GetStaminaButton->SceneBlockToClick();
    GetStaminaButton->AdsCellSetSkipAdsText();
    BuyStaminaPriceText->color = Save().iap_gem >= REFILL_GEMS ? glm::vec4(1) : glm::vec4(1, 0, 0, 1);
}

void GetStaminaView::GetStanima() {
    --Save().s_todayGetStaminaCount;
    SaveChanged(Save().s_todayGetStaminaCount);
    AddStamina();
    if (instance) instance->ClosePopUp();
}

void GetStaminaView::BuyStanima() {
    if (Save().iap_gem < REFILL_GEMS) return ReferenceAssets::instance->DisplayFailureMessage("Msg_GemNotEnough", /*isSuccess=*/false);
    AddStamina();
    ClosePopUp();
    PlayerSaveDataManager::instance->UpdateGem(REFILL_GEMS, /*add=*/false);
}

void GetStaminaView::AddStamina() {
    TitleViewMenuManager::GrowStamina();
    if (TitleViewMenuManager::instance) return TitleViewMenuManager::instance->StaminaRefill(/*levelupRefill=*/false);
    Log::Info(Format("StaminaRefill --> stamina: {0} | maxStamina: {1}", Save().s_stamina, PlayerSaveDataManager::MaxStamina()));
    Save().s_stamina = CappedSum(Save().s_stamina, REFILL);
    Save().s_staminaTimerMS -= std::int64_t{REFILL} * TitleViewMenuManager::SECOND_PER_STAMINA * 1000;
    SaveChanged(Save().s_stamina, Save().s_staminaTimerMS);
    NotificationManager::instance->SetNotification(NotificationManager::NotificationType::StaminaFull);
}

void GetStaminaView::ClosePopUp() {
    object->SetActive(false);
    back.Pop();
}

void GetStaminaView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(GetStaminaButton, RemainText, BuyStaminaPriceText);
    CALLS(BuyStanima, ClosePopUp);
}

}  // namespace game
