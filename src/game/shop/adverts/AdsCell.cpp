#include "game/shop/adverts/AdsCell.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/AdsManager.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "game/shop/cells/ShopDrawCell.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Services.h"

namespace game {

REGISTER(AdsCell);

void AdsCell::OnCreate() { button = GetComponent<Button>(); }

// Its routines end whenever its screen is hidden.
void AdsCell::OnEnable() {
    AdsCellSetSkipAdsText();
    CheckAvailableVideo();
}

// --- Whether it can be pressed ---

void AdsCell::CheckAvailableVideo() {
    StopRoutine(polling);
    polling = StartRoutine(PollForVideo());
}

Routine AdsCell::PollForVideo() {
    co_await NextFrame();
    while (!IsFree() && !services::Get().adverts->HasVideo()) co_await RealSeconds(1);
    isVideoReady = true;
    StopRoutine(noVideoReport);
    if (isAllowToClick) button->interactable = true;
}

void AdsCell::SceneAllowToClick(bool resetForcePlay) {
    isAllowToClick = true;
    if (isVideoReady) button->interactable = true;
    else if (!noVideoReport) noVideoReport = StartRoutine(ReportNoVideo());
    if (!resetForcePlay) return;
    isForceAds = false;
    adsPlayCount = 0;
    AdsCellSetSkipAdsText();
}

void AdsCell::SceneBlockToClick() { isAllowToClick = button->interactable = false; }

Routine AdsCell::ReportNoVideo() {
    Log::Info("Ads cell video not ready: " + object->Path());
    co_await RealSeconds(2);
    DebugLogDisplayer::instance->UpdateLog("AdsCellNoVideo/", /*hide=*/true, /*completePath=*/false);
}

// --- Its look ---

bool AdsCell::IsFree() const { return PlayerSaveDataManager::instance->isSkipAds && !MustAds && !isForceAds; }

void AdsCell::AdsCellSetSkipAdsText() {
    AdsIcon->SetActive(!IsFree());
    if (FreeIcon) FreeIcon->SetActive(IsFree());
    if (const Ref<Object> notice = object->Child("AD Notice")) notice->SetActive(!IsFree());
    ShowUsesLeft();
}

void AdsCell::ShowUsesLeft() {
    if (FreeIconText && ForcePlayingCount > 0)
        FreeIconText->text = Format("({0}/{1})", ForcePlayingCount - adsPlayCount, ForcePlayingCount);
}

void AdsCell::AbilityCellInit() {
    AdsCellSetSkipAdsText();
    SceneBlockToClick();
}

void AdsCell::AbilityCellPlayFinishCallback() {
    ++adsPlayCount;
    isForceAds = isForceAdsNextTime && adsPlayCount >= ForcePlayingCount;
    AdsCellSetSkipAdsText();
}

void AdsCell::UpdateStaminaText() {
    requiredStamina = TitleViewMenuManager::requiredStamina;
    DoubleRewardStaminaText->text = "- " + ToText(requiredStamina);
}

// --- A press ---

void AdsCell::OnClickHandle(int index) {
    button->interactable = false;
    if (!DoubleRewardStaminaText) return Show(index);
    FirebaseUtility::HasInternet([self = Ref<AdsCell>(this), index, hold = ReferenceAssets::instance->HoldUI(this)](bool isOnline) {
        hold->Release();
        if (!self) return;
        if (isOnline) return self->ShowForStamina(index);
        ReferenceAssets::instance->DisplayFailureMessage("Msg_NoNetwork", /*isSuccess=*/false);
        self->button->interactable = true;
    });
}

void AdsCell::ShowForStamina(int index) {
    if (TitleViewMenuManager::IsStaminaEnough(requiredStamina, /*startGame=*/false)) return Show(index);
    button->interactable = true;
    GetStaminaView::Show();
}

void AdsCell::Show(int index) {
    const bool forcePlay = MustAds || isForceAds;
    if (drawCell) AdsManager::instance->ShowRewardedVideo(drawCell, this, forcePlay);
    else AdsManager::instance->ShowRewardedVideo(static_cast<AdsManager::RewardedContent>(index), this, forcePlay);
}

void AdsCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(AdsIcon, FreeIcon, FreeIconText, DoubleRewardStaminaText, MustAds, isForceAdsNextTime, ForcePlayingCount);
    CALLS(OnClickHandle);
}

}  // namespace game
