#include "game/shop/adverts/AdsManager.h"

#include "engine/views/widgets/Deliberate.h"
#include "game/SingleInstance.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/run/choice/AngelBlessViewController.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/ending/PlayerReliveCountDownView.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "game/shop/cells/ShopDrawCell.h"
#include "game/shop/wheels/TreasureMonsterLuckyDrawWheelView.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Services.h"

namespace game {

REGISTER(AdsManager);

namespace {
using Offer = AdsManager::RewardedContent;

const char* PlacementOf(Offer offer) {
    switch (offer) {
        case Offer::GetStamina: return "Get_Stamina";
        case Offer::GameEndEarning: return "GameEnd_x3";
        case Offer::ReliveParty: return "Revive";
        case Offer::RerollAbilities: return "Reroll_Ability";
        case Offer::AngelRoom: return "AdsDragon_Skill";
        case Offer::FreeChestNormal: return "Shop_LuckyDraw";
        case Offer::SpinWheel: return "SpinWheel_InGame";
        case Offer::GameEndDouble: return "GameEnd_AllRewardx2";
        case Offer::GameEndQuad: return "GameEnd_AllRewardx4";
        default: return "DefaultRewardedVideo";
    }
}

void RepeatRunRewards(int timesTaken) {
    QuestManager::instance->gameEndViewController->SwitchButton(GameEndViewController::ButtonType::Double, timesTaken);
    PlayerSaveDataManager::instance->SaveFinshGameData(/*ExtraReward=*/true);
    PlayerSaveDataManager::instance->SpendStamina();
}

// The next run may have begun by then, and not be paid for yet.
void PayLater(PlayerSaveDataManager::Price price) {
    PlayerSaveDataManager& save = *PlayerSaveDataManager::instance;
    std::swap(save.notedPrice, price);
    save.SpendStamina();
    save.notedPrice = price;
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->SetUpStaminaBar();
}

void GivePrizeUnseen(const LuckyDrawBag& wheel) {
    if (const std::optional<int> segment = wheel.SegmentAt(Random::Value())) wheel.Contents.at(*segment).Grant();
}

// What the offer of a wheel or of the end screen would give now; none for all other offers.
std::function<void()> RewardAfterRun(Offer offer) {
    const Ref<QuestManager> run = QuestManager::instance;
    if (offer == Offer::SpinWheel) return [wheel = run->tmDrawWheelView->SubWheel->bag] { GivePrizeUnseen(*wheel); };
    if (!run || !run->gameEndViewController) return {};
    RunTakings takings = run->Takings();
    if (offer == Offer::GameEndEarning) return [coins = 2 * takings.coins] { PlayerSaveDataManager::instance->UpdateCoin(coins); };
    if (offer != Offer::GameEndDouble && offer != Offer::GameEndQuad) return {};
    if (offer == Offer::GameEndQuad) takings.exp *= 2;
    return [takings, event = run->tokenEvent, tokens = run->eventTokens * run->BonusCount,
            price = PlayerSaveDataManager::instance->notedPrice] {
        takings.Give();
        PayLater(price);
        if (!event) return;
        Save().mp_eventMPRecords[event->EventKey] += tokens;
        SaveChanged(Save().mp_eventMPRecords);
    };
}
}  // namespace

void AdsManager::OnCreate() { BecomeOnlyInstance(*this); }

void AdsManager::OnStart() {
    const Ref<AdsManager> self = this;
    services::Get().adverts->Init(APP_KEY, {.rewarded = [self] { self->RewardedVideoAdRewardedEvent(); },
                                            .closed = [self] { self->Closed(); },
                                            .failed = [self](int code) { self->FailToShowCallback(code); }});
}

void AdsManager::OnPause(bool paused) { services::Get().adverts->Pause(paused); }

// --- Showing ---

void AdsManager::ShowRewardedVideo(const Ref<ShopDrawCell>& cell, const Ref<AdsCell>& adsCell, bool forcePlay) {
    if (isShowing) return;
    cachedDrawCell = cell;
    ShowRewardedVideo(Offer::FreeChestNormal, adsCell, forcePlay);
}

void AdsManager::ShowRewardedVideo(Offer rewardType, const Ref<AdsCell>& adsCell, bool forcePlay) {
    if (isShowing) return;
    Deliberate::Expect("time for an advert");
    StopRoutine(afterClose);
    currReward = rewardType;
    cachedAdsCell = adsCell;
    offeredIn = QuestManager::instance;
    offeredTo = PlayerSaveDataManager::data;
    if (rewardType == Offer::AngelRoom) angel = LevelManager::instance->AngelBlessView;
    rewardElsewhere = rewardType == Offer::FreeChestNormal ? cachedDrawCell->FreeDrawElsewhere() : RewardAfterRun(rewardType);
    if (rewardType == Offer::ReliveParty) QuestManager::instance->playerReliveView->StopPlayerReliveCountDown(/*gameOver=*/false);
    if (PlayerSaveDataManager::instance->isSkipAds && !forcePlay) Reward();
    else if (!services::Get().adverts->HasVideo()) FailToShowCallback(std::nullopt);
    else StartRoutine(ShowRewardedVideoCore());
}

Routine AdsManager::ShowRewardedVideoCore() {
    constexpr double QUIET = 2;  // real seconds before the video
    isShowing = true;
    time.Set(this);
    AudioManager::instance->StopLevelMusic(/*isPuase=*/true);
    AudioManager::instance->SetMusicOff();
    AudioManager::instance->SetSFXOff();
    block = ReferenceAssets::instance->HoldUI(this, ReferenceAssets::Cover::Black);
    co_await RealSeconds(QUIET);
    services::Get().adverts->Show(PlacementOf(currReward));
}

void AdsManager::HideBlock() {
    isShowing = false;
    time.Release();
    if (SettingMenuManager::isSoundOn) AudioManager::instance->SetSFXOn();
    if (SettingMenuManager::isMusicOn) {
        AudioManager::instance->SetMusicOn();
        AudioManager::instance->ContinueMusic();
    }
    if (block && ReferenceAssets::instance) block = ReferenceAssets::instance->HoldUI(this);  // until the reward is granted or lost
    if (cachedAdsCell) cachedAdsCell->CheckAvailableVideo();
}

// --- How it ends ---

void AdsManager::FailToShowCallback(std::optional<int> code) {
    Log::Info("ads -- fail to show.");
    if (code) ReferenceAssets::instance->DisplayFailureMessage("Msg_FailToShowAdsWithCode", *code, /*isSuccess=*/false);
    else ReferenceAssets::instance->DisplayFailureMessage("Msg_FailToShowAds", /*isSuccess=*/false);
    HideBlock();
    GoOn();
    currReward = Offer::None;
}

void AdsManager::Closed() {
    HideBlock();
    afterClose = StartRoutine(OfferReviveAgainUnlessRewarded());
}

// The reward may still come, however late: only the next offer takes its place. The revive offer was closed for the advert, and the run
// would stand still for good without a new one.
Routine AdsManager::OfferReviveAgainUnlessRewarded() {
    constexpr double GRACE = 0.5;  // real seconds
    co_await RealSeconds(GRACE);
    GoOn();
}

void AdsManager::GoOn() {
    block.reset();
    if (currReward == Offer::ReliveParty && QuestManager::instance) QuestManager::instance->playerReliveView->RestartReliveCountDown();
}

void AdsManager::RewardedVideoAdRewardedEvent() {
    Log::Info("ads -- watched ads");
    StartRoutine(RewardWhenClosed());
}

Routine AdsManager::RewardWhenClosed() {
    constexpr double PATIENCE = 1, LOG_AFTER = 2;  // real seconds
    const double since = Time::real;
    while (isShowing) {
        if (Time::real - since > PATIENCE && !std::exchange(sentFinished, true)) {
            Log::Info("ads -- reward time out: " + NameOf(currReward));
            co_await RealSeconds(LOG_AFTER);
            DebugLogDisplayer::instance->UpdateLog("AdsCellRewardTimeOut/", /*hide=*/true, /*completePath=*/false);
        }
        co_await NextFrame();
    }
    StopRoutine(afterClose);
    AudioManager::instance->SetAfterAds();
    Reward();
}

void AdsManager::Reward() {
    block.reset();
    const Offer reward = std::exchange(currReward, Offer::None);
    if (reward == Offer::None || offeredTo != PlayerSaveDataManager::data) return;  // or another game has taken its place
    Log::Info("ads -- rewarding: " + NameOf(reward));
    Grant(reward);
    PlayerSaveDataManager::instance->WritePending();  // a kill would lose what can't be watched for again
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::WatchAds, {NameOf(reward)});
}

// What made the offer may have gone with its scene meanwhile.
void AdsManager::Grant(Offer reward) {
    if (reward == Offer::GetStamina) GetStaminaView::GetStanima();
    if (reward == Offer::FreeChestNormal && cachedDrawCell) return cachedDrawCell->FreeChestDraw();
    const Ref<QuestManager> run = QuestManager::instance;
    if (!run || run != offeredIn) return rewardElsewhere ? rewardElsewhere() : void();
    switch (reward) {
        case Offer::GameEndEarning: return run->SaveInGameCoin(3, /*showAds=*/false);
        case Offer::ReliveParty: return run->PlayerReliveCore();
        case Offer::RerollAbilities: LevelManager::instance->RerollAbility(); return cachedAdsCell->AbilityCellPlayFinishCallback();
        case Offer::AngelRoom: return angel->ClearSelf(/*isSelect=*/true);
        case Offer::SpinWheel: return run->tmDrawWheelView ? run->tmDrawWheelView->SpinSubWheel() : rewardElsewhere();
        case Offer::GameEndDouble: return RepeatRunRewards(1);
        case Offer::GameEndQuad: run->gainPlayerExp *= 2; return RepeatRunRewards(2);
        default: return;
    }
}

void AdsManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(APP_KEY);
}

}  // namespace game
