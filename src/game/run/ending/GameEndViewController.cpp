#include "game/run/ending/GameEndViewController.h"

#include <ranges>

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/events/records/LimitEvent.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/items/LootCard.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(GameEndViewController);

namespace {

constexpr const char* CARD_CLIP = "CardAppearAnim";
constexpr const char* LEVEL_UP_CLIP = "GameEndLevelUp";
constexpr double CARD_SECONDS = 0.8;
constexpr int COIN_ADVERT_FACTOR = 3;

void ShowOnlyChild(const Object& group, int index) {
    for (int i = 0; i < group.ChildCount(); ++i) group.Child(i)->SetActive(i == index);
}

void Pop(Object& label, const char* clip = "ShopCellOnRelease") {
    label.SetActive(true);
    label.GetComponent<ClipPlayer>()->Play(clip);
}

void HideFrom(std::size_t first, const std::vector<Ref<Object>>& labels) {
    for (const Ref<Object>& label : labels | std::views::drop(first)) label->SetActive(false);
}

void ShowFactor(Object& label, int factor) {
    Pop(label);
    label.GetComponentInChildren<Text>()->text = "x " + ToText(factor);
}

}  // namespace

void GameEndViewController::Init(bool isWin) {
    const Ref<QuestManager> run = QuestManager::instance;
    const bool isTrial = RunState::IsTrial();
    win = isWin;
    GameEndAnim->Play(win ? "VictoryAnim" : "GameOverAnim");
    if (win) ShowTitle();
    SwitchButton(ButtonType::Coin, 0);
    SwitchButton(ButtonType::Double, 0);
    for (const Ref<Object>& later : {TripleGoldButton, DoubleRewardButton, EventDropObject}) later->SetActive(false);
    NormalGameUIContainer->SetActive(!isTrial);
    NormalButtonContainer->SetActive(!isTrial);
    TrialModeButtonContainer->SetActive(isTrial);
    if (isTrial) {
        openCardCoroutine = StartRoutine(NewCardAtSkipWait());
        return;
    }

    eatenLoots = run->eatenLoots;
    for (const auto& [id, cards] : Save().p_minionCards) cachedMinionIDs.push_back(id);
    Log::Info("cachedMinionIDs.Count: " + ToText(cachedMinionIDs.size()));
    exp = run->gainPlayerExp;
    currExp = static_cast<float>(Save().pl_playerExp);
    currPlayerLevel = Save().pl_playerLevel;
    run->GrantRewards();
    ShowEventTokens();
    playerAddExpCoroutine = StartRoutine(AddPlayerExpAnimation());
    StartRoutine(CoinCountDelay());
    if (!win && RunState::IsFirstRun()) GameOverButtonText->SetTerm("Retry");
}

void GameEndViewController::ShowTitle() {
    const MapLevelSetting& levels = *MapLevelSetting::instance;
    const auto dungeon =
        RunState::Mode() == GameMode::DescendedLevel ? levels.descendedLevels.Get(levels.selectedDungeonLevelKey) : nullptr;
    const int wanted = dungeon ? dungeon->WinGameTitleIndex : 0;
    const int shown = wanted > 0 && wanted < std::ssize(WinTitleObjects) ? wanted : 0;
    for (int i = 0; i < std::ssize(WinTitleObjects); ++i) WinTitleObjects[static_cast<std::size_t>(i)]->SetActive(i == shown);
}

Routine GameEndViewController::CoinCountDelay() {
    const std::string coins = ReferenceAssets::instance->CoinText->text;  // as they were given
    co_await Seconds(0.9);
    GameEndCoinText->text = coins;
}

void GameEndViewController::ShowEventTokens() {
    const QuestManager& run = *QuestManager::instance;
    if (!run.tokenEvent) return;
    EventDropObject->SetActive(true);
    EventDropItemImage->picture = IAPManager::instance->currDropEventMPSprites.Get(run.tokenEvent->EventKey);
    PassBounsObject->SetActive(PlayerSaveDataManager::instance->isEventMPBonus);
    EventDropCountText->text = ToText(run.eventTokens);
}

// --- Experience ---

void GameEndViewController::ShowExp() {
    requiredExp = static_cast<float>(PlayerSaveDataManager::PlayerRequiredExp(currPlayerLevel));
    const bool isAtTop = currPlayerLevel >= PlayerSaveDataManager::PLAYER_MAX_LEVEL && currExp >= requiredExp - 1;
    PlayerLevelText->text = ToText(currPlayerLevel + 1);
    PlayerExpProgressImage->fill = std::min(currExp / requiredExp, 1.f);
    PlayerCurrExpText->text = ToText(RoundToInt(std::clamp(currExp, 0.f, requiredExp)));
    PlayerRequireExpText->text = ToText(RoundToInt(requiredExp));
    PlayerCurrExpText->object->Parent()->SetActive(!isAtTop);
    PlayerMaxExpGO->SetActive(isAtTop);
}

void GameEndViewController::ShowSavedExp() {
    currExp = static_cast<float>(Save().pl_playerExp);
    currPlayerLevel = Save().pl_playerLevel;
    ShowExp();
}

Routine GameEndViewController::AddPlayerExpAnimation() {
    ShowExp();
    co_await Seconds(1);
    LayOutCards();
    SkipButton->SetActive(true);
    co_await PlayerExpAddIEnumerator();
}

// Ever faster: the steps add up to exactly the run's experience.
Routine GameEndViewController::PlayerExpAddIEnumerator() {
    constexpr int FRAMES = 50;
    constexpr float ROUNDING = 0.01f;  // that the sum of the steps may lack
    const float increase = static_cast<float>(exp) / 2550;
    float step = static_cast<float>(exp) / 100;
    for (int frame = 0; frame < FRAMES && !PlayerMaxExpGO->ActiveSelf(); ++frame) {
        step += increase;
        currExp += step;
        ShowExp();
        while (currExp >= requiredExp - ROUNDING && currPlayerLevel < PlayerSaveDataManager::PLAYER_MAX_LEVEL) co_await ShowLevelUp();
        co_await NextFrame();
    }
    ShowSavedExp();
    if (!openCardCoroutine) openCardCoroutine = StartRoutine(OpenDroppedCard());
}

Routine GameEndViewController::ShowLevelUp() {
    const float beyond = currExp - requiredExp;
    GameEndAnim->Play(LEVEL_UP_CLIP);
    AudioManager::Play("Upgrade");
    co_await Seconds(1.2);
    ++currPlayerLevel;
    currExp = 0;
    ShowExp();
    co_await Seconds(0.9);
    currExp = beyond;
    ShowExp();
}

// --- Cards ---

void GameEndViewController::LayOutCards() {
    noDropTextGO->SetActive(eatenLoots.empty());
    for (const LootData& loot : eatenLoots) {
        const Ref<Object> card = Instantiate(dropCardUIPrefab, dropCardContainer);
        card->GetComponentInChildren<LootCard>()->Init(loot);
        if (IsNew(loot)) newLoots.push_back(generatedCards.size());
        generatedCards.push_back(card->GetComponent<ClipPlayer>());
        generatedCards.back()->Freeze(CARD_CLIP, 0);
    }
}

// True only for the first card of its kind.
bool GameEndViewController::IsNew(const LootData& loot) {
    if (loot.type == LootData::Type::Equipment) return PartyManager::instance->IsEquipmentNew(loot.value, /*isTreeID=*/true);
    if (loot.type != LootData::Type::Minion || std::ranges::count(cachedMinionIDs, loot.value)) return false;
    cachedMinionIDs.push_back(loot.value);
    return true;
}

// Up to the next card of something new, whose view opens the one after it when it closes.
Routine GameEndViewController::OpenDroppedCard() {
    while (currCardIndex < generatedCards.size()) {
        const std::size_t index = currCardIndex++;
        generatedCards[index]->Play(CARD_CLIP);
        if (const Ref<ScrollView> scroll = dropCardContainer->GetComponentInParent<ScrollView>())
            scroll->Show(generatedCards[index]->GetComponent<Rect>());
        AudioManager::Play("ButtonPress");
        co_await Seconds(CARD_SECONDS);
        if (newLoots.empty() || newLoots.front() != index) continue;
        NewCardHandle();
        newCardDisplayTimer = Time::now + 1;
        co_return;
    }
    AllCardsOpened();
}

bool GameEndViewController::CheckCanOpenNextCard() const { return newCardDisplayTimer < Time::now; }

void GameEndViewController::OpenNextCard() {
    if (playerAddExpCoroutine || openCardCoroutine) return;  // the view was one that the player opened on a card
    if (!isSkipped) {
        if (CheckCanOpenNextCard()) openCardCoroutine = StartRoutine(OpenDroppedCard());
    } else if (newLoots.empty()) {
        AllCardsOpened();
    } else {
        NewCardHandle();
    }
}

void GameEndViewController::NewCardHandle() {
    const LootData& loot = eatenLoots[newLoots.front()];
    newLoots.pop_front();
    Log::Info(Format("NewCard is Got: {0}", NameOf(loot.type)));
    ReferenceAssets& assets = *ReferenceAssets::instance;
    if (loot.type == LootData::Type::Equipment) assets.DisplayNewEquipmentView(loot.value, loot.secondValue, /*showNewLabel=*/true);
    else
        assets.DisplayNewCardView(PartyManager::instance->minionDatabase->datas[loot.value], /*showNewLabel=*/true, /*level=*/0,
                                  /*playerLevel=*/-1);
}

void GameEndViewController::SkipOpenLoot() {
    if (playerAddExpCoroutine) {
        StopRoutine(playerAddExpCoroutine);
        GameEndAnim->Freeze(LEVEL_UP_CLIP, GameEndAnim->Length(LEVEL_UP_CLIP));
        ShowSavedExp();
        return OpenNextCard();
    }
    if (std::exchange(isSkipped, true)) return OpenNextCard();  // the way on when a view of something new could not be shown
    StopRoutine(openCardCoroutine);
    for (; currCardIndex < generatedCards.size(); ++currCardIndex) generatedCards[currCardIndex]->Play(CARD_CLIP);
    openCardCoroutine = StartRoutine(NewCardAtSkipWait());
}

Routine GameEndViewController::NewCardAtSkipWait() {
    co_await Seconds(CARD_SECONDS);
    if (newLoots.empty()) AllCardsOpened();
    else NewCardHandle();
}

void GameEndViewController::AllCardsOpened() {
    constexpr int PHASE_WITH_ADVERTS = 2;
    if (continueButtonGO->ActiveSelf()) return;
    SkipButton->SetActive(false);
    continueButtonGO->SetActive(true);
    if (RunState::IsTrial() || Save().t_tutorialPhase < PHASE_WITH_ADVERTS || TitleViewMenuManager::requiredStamina <= 0) return;
    TripleGoldButton->SetActive(QuestManager::instance->inGameCoin > 0);
    DoubleRewardButton->SetActive(!eatenLoots.empty());
    for (const Ref<Object>& group : {TripleGoldButton, DoubleRewardButton})
        if (group->ActiveSelf()) group->Child("offer")->GetComponent<AdsCell>()->SceneAllowToClick(/*resetForcePlay=*/false);
}

// --- Adverts ---

void GameEndViewController::SwitchButton(ButtonType type, int index) {
    if (type == ButtonType::Coin) {
        if (index > 0 && QuestManager::instance->inGameCoin <= 0) return;
        if (index > 0) ShowTripledCoins();
        return ShowOnlyChild(*TripleGoldButton, index);
    }
    if (index == 1) ShowExtraReward(DoubleRewardMultiplierText, QuadRewardMultiplierText);
    if (index == 2) ShowExtraReward(QuadRewardMultiplierText, DoubleRewardMultiplierText);
    if (index == 0)
        for (const auto* labels : {&DoubleRewardMultiplierText, &QuadRewardMultiplierText}) HideFrom(GlowLabel, *labels);
    ShowOnlyChild(*DoubleRewardButton, index);
    const Ref<Object> shown = DoubleRewardButton->Child(index);
    const Ref<AdsCell> offer = shown->GetComponent<AdsCell>();
    if (offer) offer->UpdateStaminaText();
    if (index != 1) return;
    Pop(*shown);
    offer->SceneAllowToClick(/*resetForcePlay=*/false);
}

void GameEndViewController::ShowTripledCoins() {
    GoldTextGlow->Play("Effect_Rotate_Fade");
    const Ref<Object> quad = QuadRewardMultiplierText.at(CoinLabel);
    ShowFactor(quad->ActiveSelf() ? *quad : *DoubleRewardMultiplierText.at(CoinLabel),
               QuestManager::instance->BonusCount * COIN_ADVERT_FACTOR);
}

// Before the reward is given once more.
void GameEndViewController::ShowExtraReward(std::vector<Ref<Object>>& taken, std::vector<Ref<Object>>& other) {
    StopRoutine(playerAddExpCoroutine);
    ShowSavedExp();
    exp = QuestManager::instance->gainPlayerExp;  // the second time it is twice as much
    playerAddExpCoroutine = StartRoutine(PlayerExpAddIEnumerator());

    const int factor = QuestManager::instance->BonusCount * 2;
    HideFrom(GlowLabel, other);
    Pop(*taken.at(GlowLabel), "ExtraReward_glow");
    taken.at(BonusLabel)->GetComponentInChildren<Text>()->text = ToText(factor);
    for (const Label label : {CardLabel, TokenLabel}) ShowFactor(*taken.at(label), factor);
    const bool isTripled = !TripleGoldButton->Child("offer")->ActiveSelf();
    if (QuestManager::instance->inGameCoin > 0) ShowFactor(*taken.at(CoinLabel), isTripled ? factor * COIN_ADVERT_FACTOR : factor);
}

// --- Leaving ---

void GameEndViewController::BackToTitle() { QuestManager::instance->BackToTitle(); }

void GameEndViewController::RestartGame() { LevelManager::instance->RestartGame(); }

void GameEndViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(GameEndAnim, WinTitleObjects, GameEndCoinText, NormalGameUIContainer, NormalButtonContainer, TrialModeButtonContainer);
    FIELDS(continueButtonGO, SkipButton, GameOverButtonText);
    FIELDS(PlayerExpProgressImage, PlayerCurrExpText, PlayerRequireExpText, PlayerLevelText, PlayerMaxExpGO);
    FIELDS(noDropTextGO, dropCardContainer, dropCardUIPrefab, EventDropObject, EventDropCountText, EventDropItemImage, PassBounsObject);
    FIELDS(TripleGoldButton, DoubleRewardButton, DoubleRewardMultiplierText, QuadRewardMultiplierText, GoldTextGlow);
    CALLS(SkipOpenLoot, BackToTitle, RestartGame);
}

}  // namespace game
