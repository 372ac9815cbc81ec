#pragma once

#include <deque>
#include <vector>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

// The screen at the end of a run. It gives the rewards at once, then shows them: experience first, then card by card.
class GameEndViewController : public Component {
public:
    enum class ButtonType { Coin, Double };  // the adverts that triple the coins, and that double everything, twice

    Ref<ClipPlayer> GameEndAnim;
    std::vector<Ref<Object>> WinTitleObjects;  // a descended dungeon may name another than the first
    Ref<Text> GameEndCoinText;
    Ref<Object> NormalGameUIContainer;
    Ref<Object> NormalButtonContainer;
    Ref<Object> TrialModeButtonContainer;
    Ref<Object> continueButtonGO;
    Ref<Object> SkipButton;
    Ref<Text> GameOverButtonText;

    // --- Experience ---
    Ref<Image> PlayerExpProgressImage;
    Ref<Text> PlayerCurrExpText;
    Ref<Text> PlayerRequireExpText;
    Ref<Text> PlayerLevelText;
    Ref<Object> PlayerMaxExpGO;

    // --- Loot and tokens ---
    Ref<Object> noDropTextGO;
    Ref<Object> dropCardContainer;
    Ref<Object> dropCardUIPrefab;
    Ref<Object> EventDropObject;
    Ref<Text> EventDropCountText;
    Ref<Image> EventDropItemImage;
    Ref<Object> PassBounsObject;

    // --- Adverts. Each group shows the child whose index is its state. ---
    Ref<Object> TripleGoldButton;
    Ref<Object> DoubleRewardButton;
    std::vector<Ref<Object>> DoubleRewardMultiplierText;  // in the order of Label; the two may share widgets
    std::vector<Ref<Object>> QuadRewardMultiplierText;
    Ref<ClipPlayer> GoldTextGlow;

    bool win = false;

    void Init(bool isWin);
    void SwitchButton(ButtonType type, int index);
    bool CheckCanOpenNextCard() const;
    void OpenNextCard();  // when the view of something new closes
    void SkipOpenLoot();  // first the experience, then the cards
    void BackToTitle();
    void RestartGame();

    void Describe(Fields& f) override;

private:
    enum Label { BonusLabel, GlowLabel, CoinLabel, CardLabel, TokenLabel };

    void ShowTitle();
    Routine CoinCountDelay();
    void ShowEventTokens();

    // --- Experience ---
    Routine AddPlayerExpAnimation();
    Routine PlayerExpAddIEnumerator();
    Routine ShowLevelUp();
    void ShowExp();
    void ShowSavedExp();

    // --- Cards ---
    void LayOutCards();
    bool IsNew(const LootData& loot);
    Routine OpenDroppedCard();
    Routine NewCardAtSkipWait();
    void NewCardHandle();
    void AllCardsOpened();

    // --- Adverts ---
    void ShowTripledCoins();
    void ShowExtraReward(std::vector<Ref<Object>>& taken, std::vector<Ref<Object>>& other);

    int exp = 0;        // of this run
    float currExp = 0;  // this and two below: as shown
    float requiredExp = 0;
    int currPlayerLevel = 0;
    std::vector<LootData> eatenLoots;
    std::vector<Ref<ClipPlayer>> generatedCards;
    std::size_t currCardIndex = 0;     // the next one to open
    std::vector<int> cachedMinionIDs;  // that the player had before
    std::deque<std::size_t> newLoots;  // cards of what is new, still to be shown
    double newCardDisplayTimer = 0;    // game time before which the view of something new stays open
    bool isSkipped = false;
    Routine openCardCoroutine;
    Routine playerAddExpCoroutine;
};

}  // namespace game
