#include "game/title/map/TitleViewLevelProgressBar.h"

#include "engine/content/Content.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Ease.h"
#include "engine/motion/Tween.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/run/levels/LevelReward.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/map/LevelRewardDisplayController.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/map/WorldMapViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(TitleViewLevelProgressBar);

std::string TitleViewLevelProgressBar::LevelTitleTextString(int landmark, bool forceEn) {
    return Format(forceEn ? Translations::Get("Main_Act", "English") : Translations::Get("Main_Act"), landmark + 1);
}

bool TitleViewLevelProgressBar::ChangeGameMode(int currLevel, int maxLevel) {
    maxLevelLandmark = maxLevel;
    const bool isBeyond = maxLevel < currLevel;
    if (isBeyond) {
        TitleViewMenuManager::instance->SwitchLandmarkWithImmediatedly(maxLevel - currLevel, /*immediatedly=*/false);
    } else {
        UpdateCurrIndex(currLevel);
        UpdateLevelArrow();
    }
    WorldMapViewController::instance->ChangeGameModeExtraHandle();
    return isBeyond;
}

void TitleViewLevelProgressBar::UpdateCurrIndex(int index) {
    currLandmarksIndex = index;
    UpdateBlipViews();
    UpdateTitleText();
}

void TitleViewLevelProgressBar::UpdateBlipViews() {
    UpdateEventBonus();
    if (currLandmarksIndex > maxLevelLandmark) maxLevelLandmark = MapLevelSetting::instance->GetDisplayMaxLevelLandmark();
    ProgressBarFill->fill = Progress();
    const bool isCleared = Approximately(ProgressBarFill->fill, 1);
    BossRewardObject->SetActive(!isCleared);
    if (!isCleared) BossRewardObject->GetComponent<LevelRewardDisplayController>()->Init(currLandmarksIndex);
}

float TitleViewLevelProgressBar::Progress() {
    if (currLandmarksIndex < maxLevelLandmark) return 1;
    const MainDifficulty* difficulty = MainDifficulty::Displayed();
    if (!difficulty) return 0;
    return ShareOfAct(difficulty->Reached());
}

float TitleViewLevelProgressBar::ShareOfAct(int reachedLevel) const {
    const glm::ivec2 reached = MapLevelSetting::instance->GetLevelFromInt(reachedLevel);
    if (currLandmarksIndex > reached.x) return 0;  // also the act that a clear is just opening
    return static_cast<float>(reached.y) / static_cast<float>(MapLevelSetting::instance->levelInfos.at(currLandmarksIndex)->levelCount);
}

void TitleViewLevelProgressBar::UpdateEventBonus() {
    const int modeBit = 1 << static_cast<int>(MapLevelSetting::instance->GetDisplayingGameMode());
    const auto runs = [modeBit](float PeriodBonusEvent::* bonus) {
        return std::ranges::any_of(IAPManager::instance->periodBonusEvents,
                                   [&](const auto& event) { return (event->GameModeBitField & modeBit) && (*event).*bonus > 0; });
    };
    PlayerExpBonusObj->SetActive(runs(&PeriodBonusEvent::PlayerExpBonus));
    DropRateBonusObj->SetActive(runs(&PeriodBonusEvent::DropRateBonus));
}

void TitleViewLevelProgressBar::UpdateLevelArrow() {
    for (const auto* arrows : {&LandmarkArrows, &CamLandmarkArrows}) {
        arrows->at(0)->SetActive(currLandmarksIndex > 0);
        arrows->at(1)->SetActive(currLandmarksIndex < std::min(TitleViewMenuManager::instance->currMaxLevel, maxLevelLandmark));
    }
}

void TitleViewLevelProgressBar::UpdateTitleText() {
    LevelNameText->SetTerm("Main_Landmark" + ToText(currLandmarksIndex));
    LevelTitleText->text = LevelTitleTextString(currLandmarksIndex, /*forceEn=*/false);
}

// --- After a clear ---

void TitleViewLevelProgressBar::StartClearLevelAnim() { StartRoutine(ClearLevelAnim()); }

Routine TitleViewLevelProgressBar::ClearLevelAnim() {
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    const int cleared = Save().notRedeemLevel;
    title->HoldForLevelClear(true);
    co_await Seconds(0.1);
    if (cleared != ActEnd(currLandmarksIndex)) {
        co_await FillTo(ShareOfAct(cleared));
        co_return title->EndRedeemLevelHandle();
    }

    const LevelReward prize = MapLevelSetting::instance->GetLevelReward(currLandmarksIndex);
    co_await FillTo(1);
    BossBlipAnim->Play("BossBlip");
    AudioManager::Play("Victory");
    title->isRedeemingLevel = true;
    maxLevelLandmark = std::min(maxLevelLandmark + 1, title->currMaxLevel);

    const bool isGems = prize.reward && prize.reward->contentType == BundleContent::ContentType::Gem;
    if (isGems) co_await FlyGems(prize.reward->firstValue);
    else co_await Seconds(4);

    bool hasView = false;
    title->HoldForLevelClear(false);  // the reward's view has to be touched
    FirebaseLoginManager::instance->CatchUp([&] { hasView = prize.reward && HandOut(prize); });
    if (!hasView) title->DisplayNextLandmarkAnim();
}

Routine TitleViewLevelProgressBar::FillTo(float fill) {
    constexpr float SECONDS = 0.75f;
    Tween::Fill(ProgressBarFill, std::min(fill, 1.f), SECONDS);
    co_await Seconds(SECONDS);
}

Routine TitleViewLevelProgressBar::FlyGems(int amount) {
    constexpr int GEMS_AN_ICON = 50;
    const ContentHandle icon = Content::Load("RewardFly_Gem", this);
    SceneController::instance->releaseList.push_back(icon);
    co_await Seconds(3.4);
    while (icon.IsValid() && !icon.IsDone()) co_await NextFrame();

    const glm::vec3 counter = ReferenceAssets::instance->GemText->object->Position();
    for (int flown = 0; icon.GetObject() && flown < amount / GEMS_AN_ICON; ++flown) {
        const Ref<Object> gem = Instantiate(icon.GetObject(), BossBlipAnim->object);
        gem->SetPosition(BossRewardObject->Position());
        Tween::Move(gem, counter, 0.6f).Ease(Ease::InOutQuad).Then([gem] {
            AudioManager::Play("CoinCollect");
            Destroy(gem);
        });
        co_await Seconds(0.1);
    }
    co_await Seconds(1);
}

// True: a view shows the reward, and the flow goes on when that closes.
bool TitleViewLevelProgressBar::HandOut(const LevelReward& prize) {
    using Type = BundleContent::ContentType;
    BundleContent reward = *prize.reward;
    if (reward.contentType == Type::Hero) {  // who has joined at the end of the run already
        TitleViewMenuManager::instance->ShowGetNewHero(reward.firstValue);
        return true;
    }

    // In one step with the grant, so that ending the game here can't bring the reward twice.
    TitleViewMenuManager::instance->UpdateWinLevelDataCore();
    if (reward.contentType == Type::Minion || reward.contentType == Type::Equipment) {
        reward.contentType = Type::SpecificPoolDraw;  // from the pool that holds just that
        reward.firstValue = prize.actualDrawPool;
        reward.secondValue = 1;
    }
    const std::size_t owed = Save().owedDraws.size();
    reward.Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    return reward.contentType == Type::SpecificPoolDraw && Save().owedDraws.size() == owed;  // a draw that can't begin stays owed
}

void TitleViewLevelProgressBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(LevelTitleText, LevelNameText, ProgressBarFill, BossRewardObject, BossBlipAnim, LandmarkArrows, CamLandmarkArrows,
           PlayerExpBonusObj, DropRateBonusObj);
}

}  // namespace game
