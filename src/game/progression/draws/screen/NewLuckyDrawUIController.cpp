/*
 * Draws first and shows afterwards: orders queue in one deque, which the static `pending` finds
 * again and the screen shares. For the front order the phase runs Drawn, Intro, Dealing,
 * Revealing, Ended; the play button, the skips, the redraw and the exit ignore calls in a wrong
 * phase. The scene's clip leads to StartDrawingAnim, then the cards open one after another as a
 * count of holds falls to 0. From Ended, a redraw goes back to SetUpWithResult with the same
 * order, and an exit drops the order and starts the next or closes the screen.
 */
#include "game/progression/draws/screen/NewLuckyDrawUIController.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/draws/screen/LuckyDrawLootCard.h"
#include "game/progression/draws/screen/UIWorldDrawViewControlMinion.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/confirm/ConfirmShopButton.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(NewLuckyDrawUIController);

void NewLuckyDrawUIController::Open(const std::shared_ptr<LuckyDrawData>& pool, int count, bool isFree) {
    DrawOrder order(pool, count, isFree);
    order.DrawCards();
    MissionManager::UpdateMissionStatus(Mission::MissionType::OpenChest, 0);
    // A show is loading or running: its deque takes the order, which comes up after the exits of
    // those before it.
    if (const std::shared_ptr<Orders> earlier = pending.lock()) return earlier->push_back(std::move(order));

    const auto orders = std::make_shared<Orders>(1, std::move(order));
    pending = orders;
    const auto fill = [orders](NewLuckyDrawUIController& screen) {
        screen.orders = orders;
        screen.Init();
    };
    OpenPopUp<NewLuckyDrawUIController>("LuckDrawMenu", ShopViewController::instance, fill, [orders] {
        // Cleared before the loop, so that an Open made from inside it starts a new deque and
        // doesn't grow the one being walked.
        pending.reset();
        for (const DrawOrder& unseen : *orders) ReturnToTitle(unseen);
    });
}

void NewLuckyDrawUIController::OnCreate() {
    instance = this;
    gemsOrder = ShopViewController::instance->TopGemsPanelCanvas->order;
}

void NewLuckyDrawUIController::OnDestroy() {
    intro.Release();
    orders.reset();
}

void NewLuckyDrawUIController::Init() {
    back.Push(this, [this] { ExitButtonOnClick(); });
    if (Order().DrawPool->PoolType != LuckyDrawPool::Type::EquipmentSet)
        RedrawTitle->SetTerm(std::string(IsOfMinions() ? "Recruit" : "Forge") + (Order().drawCount == 1 ? "x1" : "x10"));
    // The next order may be of the other kind and need the other scene. A redraw skips Init and so
    // keeps the loaded one.
    intro.Release();
    SetUpWithResult();
}

// --- Before the show ---

void NewLuckyDrawUIController::SetUpWithResult() {
    phase = Phase::Drawn;
    backLock.Set(this);
    UISetUp();
    // With no results there is nothing to deal and no best rarity to look for, so the show goes
    // straight to its end, where the exit works.
    if (Order().results.empty()) return ShowEndButton();
    DealCards();
    if (intro.IsValid()) ShowIntro();
    else LoadIntro();
}

void NewLuckyDrawUIController::UISetUp() {
    BGView->picture = BGSprites.at(IsOfMinions() ? 0 : 1);
    for (const Ref<Object>& control : {SkipButtonObj, ExitButtonObj, DrawAgainButton->object}) control->SetActive(false);
    anim->Freeze("LuckDrawResult", 0);
    RaiseGems(false);
    for (const Ref<LuckyDrawLootCard>& card : std::exchange(cards, {})) Destroy(card->object);
}

// In centred rows of about the same length: ten lie as 3, 4, 3. Very many get smaller.
void NewLuckyDrawUIController::DealCards() {
    constexpr int COLUMNS = 4;
    const int count = static_cast<int>(Order().results.size());
    // Ten cards fit 4 columns (16 places) in 3 rows. Seventeen need 5 columns and 4 rows, at a
    // scale of 4 / 5.
    int columns = COLUMNS;
    while (columns * columns < count) ++columns;
    const int rows = (count + columns - 1) / columns;
    LootCardContainer->SetLocalScale(static_cast<float>(COLUMNS) / static_cast<float>(columns));

    // Rounded shares of the count: for ten in 3 rows the rows begin at 0, 3 and 7, and the last
    // ends at 10.
    const auto firstOf = [&](int row) { return (count * row + rows / 2) / rows; };
    for (int row = 0; row < rows; ++row) {
        for (int i = firstOf(row); i < firstOf(row + 1); ++i) {
            const Ref<LuckyDrawLootCard> card = Instantiate(cardTemplate, count == 1 ? CenterTrans : LootCardContainer);
            // Offsets from the centre in half spacings: three cards get -2, 0, 2, four get -3, -1,
            // 1, 3; three rows get 2, 0, -2 from the top.
            const glm::vec2 halfSteps(2 * i + 1 - firstOf(row) - firstOf(row + 1), rows - 1 - 2 * row);
            card->object->name = i == 0 ? "LootCard" : Format("LootCard ({0})", i);
            card->GetComponent<Rect>()->SetPosition(halfSteps * cardSpacing / 2.f);
            // After SetPosition, as Init stores where the card lies.
            card->Init(Order().results[i], Order().DrawPool->minRarity);
            cards.push_back(card);
        }
    }
}

void NewLuckyDrawUIController::LoadIntro() {
    UIWorldDrawViewControl = nullptr;
    const auto show = [this](const ContentHandle& made) {
        constexpr int PIXELS = 900;
        if (!made.Failed()) {
            UIWorldDrawViewControl = made.GetObject()->GetComponent<UIWorldDrawViewControlMinion>();
            IntroImage->picture = made.GetObject()->GetComponentInChildren<Camera>()->target = Picture::Blank(PIXELS, PIXELS);
        }
        ShowIntro();
    };
    intro = Content::Instantiate(IsOfMinions() ? "UIWorld_MinPool" : "UIWorld_EQPool", nullptr, this, show);
}

void NewLuckyDrawUIController::ShowIntro() {
    constexpr glm::vec4 BLAZE(1, 0.2f, 0, 1), DARK(0, 0, 0, 1);
    // Shown even without a scene; StartPlayUIWorldAnim then goes straight to the cards.
    ShowOnly(UIWorldPlayButtons, IsOfMinions() ? 0 : 1);
    if (!UIWorldDrawViewControl) return;
    UIWorldDrawViewControl->object->SetActive(true);
    UIWorldDrawViewControl->Init(std::ranges::max(Order().results, {}, &LuckyDrawResult::rareInt).rareInt);
    // The scene may understate the best rarity by one. With a best of 3 shown as 2, a back of 3
    // would give it away, so it drops to 2 and climbs again when it opens.
    CheckMaxDisplayRarity(UIWorldDrawViewControl->displayRareInt);
    ColorBG->color = UIWorldDrawViewControl->displayRareInt == LuckyDrawLootCard::LEGENDARY ? BLAZE : DARK;
}

void NewLuckyDrawUIController::CheckMaxDisplayRarity(int maxRarity) {
    for (const Ref<LuckyDrawLootCard>& card : cards) card->ShowBack(std::min(card->displayingRarity, maxRarity));
}

// --- The show ---

void NewLuckyDrawUIController::StartPlayUIWorldAnim() {
    if (phase != Phase::Drawn) return;
    phase = Phase::Intro;
    ShowOnly(UIWorldPlayButtons, -1);
    if (UIWorldDrawViewControl) UIWorldDrawViewControl->Play();
    else StartDrawingAnim();
}

void NewLuckyDrawUIController::StartDrawingAnim() {
    if (phase != Phase::Intro) return;
    phase = Phase::Dealing;
    AudioManager::Play("DrawCardChangeView");
    anim->Play("LuckDrawResult");
    // After SkipAll the count is left above 0, so a redraw has to start it afresh.
    nextCardAvailable = currCardIndex = 0;
    StartRoutine(OpenFirstCardLater());
}

Routine NewLuckyDrawUIController::OpenFirstCardLater() {
    co_await Seconds(2.75);
    if (UIWorldDrawViewControl) UIWorldDrawViewControl->object->SetActive(false);  // nobody sees its picture any more
    // Skips are refused until now, so a card has been opened whenever SkipOne or SkipAll reads
    // currCardIndex - 1.
    phase = Phase::Revealing;
    OpenNextCard();
}

void NewLuckyDrawUIController::OpenNextCard() {
    Log::Info("NewLuckyDrawUIController OpenNextCard: " + ToText(currCardIndex));
    HideParticles();
    if (currCardIndex == std::ssize(cards)) return ShowEndButton();
    // The opening card's own hold. It is set, not added, because a card cut short by SkipOne never
    // gives its hold back.
    nextCardAvailable = 1;
    SkipButtonObj->SetActive(true);
    cards[currCardIndex++]->Open();
}

void NewLuckyDrawUIController::LockDisplayingNextCard() {
    Log::Info("LockDisplayingNextCard");
    ++nextCardAvailable;
}

void NewLuckyDrawUIController::UnlockNextCardDisplay() {
    // For a new card the count goes 1, 2 with its view, 1 when the card is done and 0 when the
    // view closes. After SkipAll the phase is Ended, and late unlocks open nothing.
    if (phase == Phase::Revealing && --nextCardAvailable == 0) OpenNextCard();
}

void NewLuckyDrawUIController::PlayNormalCardOpenSFX() { AudioManager::Play("DrawCardOpen"); }

void NewLuckyDrawUIController::HideParticles() {
    ShowOnly(ParticleEffectObjects, -1);
    ShowOnly(UpgradeParticleEffectObjects, -1);
}

void NewLuckyDrawUIController::SkipOne() {
    if (phase != Phase::Revealing || cards[currCardIndex - 1]->data.isCardNew) return;
    cards[currCardIndex - 1]->SkipOpenAnim(/*skipAllAnim=*/true);
    OpenNextCard();
}

void NewLuckyDrawUIController::SkipAll() {
    if (phase != Phase::Revealing) return;
    for (int i = currCardIndex - 1; i < std::ssize(cards); ++i) cards[i]->SkipOpenAnim(/*skipAllAnim=*/false);
    HideParticles();
    ShowEndButton();
    for (const Ref<Object>& control : {ExitButtonObj, DrawAgainButton->object})
        control->GetComponent<Deliberate>()->BeginIn(LuckyDrawLootCard::SHORT_REVEAL);
}

// --- After it ---

void NewLuckyDrawUIController::ShowEndButton() {
    phase = Phase::Ended;
    SkipButtonObj->SetActive(false);
    ExitButtonObj->SetActive(true);
    backLock.Release();
    if (Order().isFreeDraw || Order().results.empty()) return;
    // Before ShowRedrawPrice, which puts the lowered price beside the full one.
    Order().LowerPrice();
    ShowRedrawPrice();
    RaiseGems(true);
}

void NewLuckyDrawUIController::ShowRedrawPrice() {
    DrawAgainButton->object->SetActive(true);
    DrawAgainButton->DrawAgainInit(Order().FullPrice(), Order().redrawPrice);
}

void NewLuckyDrawUIController::RaiseGems(bool isRaised) {
    constexpr int OVER_POP_UPS = 1001;
    ShopViewController::instance->TopGemsPanelCanvas->order = isRaised ? OVER_POP_UPS : gemsOrder;
}

void NewLuckyDrawUIController::DrawAgainButtonOnClick() {
    if (phase != Phase::Ended) return;
    // Both checks come before the payment, so an ended pool or too few gems costs nothing.
    if (Order().DrawPool->HasEnded()) {
        DrawAgainButton->object->SetActive(false);
        return ReferenceAssets::instance->DisplayFailureMessage("RankingEventEndedMessage", /*isSuccess=*/false);
    }
    if (Save().iap_gem < Order().redrawPrice) return OpenGemsShop();
    PlayerSaveDataManager::instance->UpdateGem(Order().redrawPrice, /*add=*/false);
    Order().DrawCards();
    SetUpWithResult();
}

void NewLuckyDrawUIController::OpenGemsShop() {
    const Ref<Object> slot = GemsShopContainer->object->FindDeep("slot");
    if (slot->ChildCount() == 0) Instantiate(ShopViewController::instance->GemsShopContainerObj, slot)->Child("header")->SetActive(false);
    GemsShopContainer->Show();
}

void NewLuckyDrawUIController::CloseGemsShop() {
    GemsShopContainer->Close();
    ShowRedrawPrice();
}

void NewLuckyDrawUIController::ExitButtonOnClick() {
    if (phase != Phase::Ended) return;
    // Moved out before the pop, because ReturnToTitle needs it once the queue has let it go.
    const DrawOrder shown = std::move(Order());
    orders->pop_front();
    RaiseGems(false);
    if (orders->empty()) {
        // With the phase off Ended, a second press of the exit does nothing while the screen goes
        // away. `pending` is cleared so that a new Open gets its own screen.
        phase = Phase::Drawn;
        pending.reset();
        Content::ReleaseInstance(object);
        back.Pop();
    } else {
        Init();
    }
    // Static and fed from a local, so it works though the screen may be released by now.
    ReturnToTitle(shown);
}

// Whatever has waited for the show goes on.
void NewLuckyDrawUIController::ReturnToTitle(const DrawOrder& shown) {
    TitleViewMenuManager::instance->DisplayNextLandmarkAnim();
    if (shown.DrawPool->PoolType != LuckyDrawPool::Type::Minion) EquipmentViewController::instance->Refresh();
    TitleViewMenuManager::instance->GoOnAfterShow();
}

void NewLuckyDrawUIController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cardTemplate, LootCardContainer, CenterTrans, cardSpacing, ParticleEffectObjects, UpgradeParticleEffectObjects,
           LuckyDrawCardBackSprites, anim, UIWorldPlayButtons, BGSprites, BGView, ColorBG, IntroImage);
    FIELDS(SkipButtonObj, ExitButtonObj, DrawAgainButton, RedrawTitle, GemsShopContainer);
    CALLS(StartPlayUIWorldAnim, SkipOne, SkipAll, DrawAgainButtonOnClick, CloseGemsShop, ExitButtonOnClick);
}

}  // namespace game
