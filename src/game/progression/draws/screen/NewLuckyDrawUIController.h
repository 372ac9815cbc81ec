#pragma once

#include <deque>

#include "engine/content/Content.h"
#include "game/progression/draws/screen/DrawOrder.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"

namespace game {

class ConfirmShopButton;
class LuckyDrawLootCard;
class SubBox;
class UIWorldDrawViewControlMinion;

// The show of a draw: a little scene, then the cards one by one. They are the player's before it begins.
class NewLuckyDrawUIController : public Component {
public:
    static inline Ref<NewLuckyDrawUIController> instance;
    static constexpr int LIFTED_CARD_ORDER = 1002;  // of canvases

    // Draws at once, so that the cards are saved together with their price, and shows them: after those that are being shown.
    static void Open(const std::shared_ptr<LuckyDrawData>& pool, int count, bool isFree);

    Ref<LuckyDrawLootCard> cardTemplate;
    Ref<Object> LootCardContainer;  // for several cards
    Ref<Object> CenterTrans;        // for a single one
    glm::vec2 cardSpacing{0};
    std::vector<Ref<Object>> ParticleEffectObjects;  // this and the next two by rarity
    std::vector<Ref<Object>> UpgradeParticleEffectObjects;
    std::vector<std::shared_ptr<Picture>> LuckyDrawCardBackSprites;
    Ref<ClipPlayer> anim;
    std::vector<Ref<Object>> UIWorldPlayButtons;  // this and the next: for minions, for equipment
    std::vector<std::shared_ptr<Picture>> BGSprites;
    Ref<Image> BGView;
    Ref<Image> ColorBG;
    Ref<Image> IntroImage;  // what the little scene's camera sees
    Ref<Object> SkipButtonObj, ExitButtonObj;
    Ref<ConfirmShopButton> DrawAgainButton;
    Ref<Text> RedrawTitle;
    Ref<SubBox> GemsShopContainer;

    void StartPlayUIWorldAnim();
    void StartDrawingAnim();
    void SkipOne();
    void SkipAll();
    void DrawAgainButtonOnClick();
    void CloseGemsShop();
    void ExitButtonOnClick();

    // The next card waits for the one that opens, and for the view of a new one. Any card's view may unlock as it closes.
    void LockDisplayingNextCard();
    void UnlockNextCardDisplay();
    void PlayNormalCardOpenSFX();
    void CheckMaxDisplayRarity(int maxRarity);

    void OnCreate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    using Orders = std::deque<DrawOrder>;  // the first one is shown
    enum class Phase { Drawn, Intro, Dealing, Revealing, Ended };

    DrawOrder& Order() { return orders->front(); }
    bool IsOfMinions() { return Order().DrawPool->PoolType == LuckyDrawPool::Type::Minion; }
    void Init();
    void SetUpWithResult();
    void UISetUp();
    void DealCards();
    void LoadIntro();
    void ShowIntro();
    Routine OpenFirstCardLater();
    void OpenNextCard();
    void HideParticles();
    void ShowEndButton();
    void ShowRedrawPrice();
    void OpenGemsShop();
    void RaiseGems(bool isRaised);
    static void ReturnToTitle(const DrawOrder& shown);

    static inline std::weak_ptr<Orders> pending;  // from the first Open until the last exit
    std::shared_ptr<Orders> orders;
    Phase phase = Phase::Drawn;
    std::vector<Ref<LuckyDrawLootCard>> cards;
    int currCardIndex = 0;      // the next to open
    int nextCardAvailable = 0;  // holders of the lock
    ContentHandle intro;
    Ref<UIWorldDrawViewControlMinion> UIWorldDrawViewControl;  // none until it is loaded, and if that failed
    int gemsOrder = 0;                                         // of the title's currencies, as they were found
    BackEntry back;
    BackKeyLock backLock;
};

}  // namespace game
