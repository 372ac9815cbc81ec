/*
 * Draws a prize from a bag and plays the spin that shows it. StartDrawing picks the segment, locks
 * the buttons and the back key, grants the prize and starts Spin, which only acts out a result
 * that is already settled. Spin turns the wheel, lets icons fly to the balance, updates that
 * balance and ends in OnRotateAnimationComplete, where subclasses choose what follows. The bag
 * must be set before Init, which fills the segments from it.
 */
#include "game/shop/wheels/LuckyBagDrawWheelView.h"

#include "engine/content/Content.h"
#include "engine/motion/Tween.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

using WheelPrize = LuckyDrawBagContent::RewardType;

void LuckyBagDrawWheelView::Init() {
    back.Push(this, [this] { CloseView(); });
    for (int type = 0; type < std::ssize(AmountTexts); ++type) ShowBalance(static_cast<WheelPrize>(type));
    FillSegments();
}

void LuckyBagDrawWheelView::FillSegments() {
    // The container needs a child for each prize, in the order of Contents, since the drawn index
    // also picks the cell and the angle.
    for (int segment = 0; segment < std::ssize(bag->Contents); ++segment) {
        const LuckyDrawBagContent& prize = bag->Contents.at(segment);
        CellOf(segment)->Child("picture")->GetComponent<Image>()->picture = prize.itemImage;
        CellOf(segment)->Child("amount")->GetComponent<Text>()->text = "x" + PlayerSaveDataManager::LongToShortString(prize.amount);
        // A chance of 0.125 is shown as 12.5%, and one of 0.2 as 20%.
        CellOf(segment)->Child("chance")->GetComponent<Text>()->text = ToText(prize.percentage * 100, "0.#") + "%";
    }
}

void LuckyBagDrawWheelView::ShowBalance(WheelPrize type) {
    const PlayerSaveData& save = Save();
    // The order must match RewardType, whose value is the index. A type beyond the five makes at()
    // throw.
    const std::array<std::int64_t, 5> balances{save.iap_gem, save.iap_coin, save.eq_enhancementStone, save.mp_equipmentMP,
                                               save.mp_minionMP};
    const std::int64_t balance = balances.at(static_cast<std::size_t>(type));
    AmountTexts.at(static_cast<std::size_t>(type))->text =
        type == WheelPrize::Coin ? PlayerSaveDataManager::LongToShortString(balance) : ToText(balance);
}

bool LuckyBagDrawWheelView::StartDrawing() {
    // Without a segment it returns before anything is locked, granted or started, so a caller may
    // undo its own payment.
    const std::optional<int> segment = bag->SegmentAt(Random::Value());
    if (!segment) {
        Log::Error("No result is drew");
        return false;
    }
    SetSpinning(true);
    // The save holds the prize from here on, but its text stays old until Spin calls ShowBalance.
    // Showing that balance earlier would give the result away.
    bag->Contents.at(*segment).Grant();
    StartRoutine(Spin(*segment));
    return true;
}

// Calls belong in pairs: a subclass that overrides OnRotateAnimationComplete has to see to the
// release itself, or the back key stays held and the buttons hidden.
void LuckyBagDrawWheelView::SetSpinning(bool isSpinning) {
    if (isSpinning) backKey.Set(this);
    else backKey.Release();
    BackButtonObj->SetActive(!isSpinning);
    DrawButtonObj->SetActive(!isSpinning);
}

Routine LuckyBagDrawWheelView::Spin(int segment) {
    constexpr float SEGMENT = 45, TURNS = 2160;                                    // degrees
    constexpr float TURNING = 3, SHRINKING = 0.25f, FLYING = 0.9f, PULSE = 0.15f;  // seconds
    // A copy, so that the steps after each wait don't depend on the bag's list.
    const LuckyDrawBagContent prize = bag->Contents.at(segment);
    // With rareFX 3 this is 0.15, so the cell grows to 1.4 times its size in 0.4 seconds.
    const float grandeur = 0.05f * static_cast<float>(prize.rareFX);
    // The wheel starts where the last spin left it and makes six turns on the way. From segment 2
    // to 5 it runs from 90 to 225 - 2160 = -1935 degrees, which looks the same as 225, where the
    // next spin begins without a jump.
    const float from = SEGMENT * static_cast<float>(std::exchange(lastResultInt, segment)),
                to = SEGMENT * static_cast<float>(segment) - TURNS;
    AudioManager::Play("WheelSpin");
    Tween::Value(this, from, to, TURNING, [this](float angle) { WheelTrans->SetLocalEulerAngles({0, 0, angle}); }).RealTime();
    co_await RealSeconds(TURNING);

    const Ref<Object> cell = CellOf(segment);
    const float growth = 0.25f + grandeur;  // and as many seconds
    AudioManager::Play("WheelWin");
    Tween::Scale(cell, 1 + growth, growth).RealTime();
    co_await RealSeconds(growth);
    Tween::Scale(cell, 1, SHRINKING).RealTime();
    FlyRewards(prize, cell->Position());
    // FLYING equals the length of the sequence in FlyRewards, 0.2 + 0.3 + 0.4 seconds, so the
    // balance icon pulses as the prizes arrive. Change them together.
    co_await RealSeconds(FLYING);

    const Ref<Object> icon = RewardIconTrans.at(static_cast<std::size_t>(prize.type));
    Tween::Scale(icon, 1.1f + grandeur, PULSE).RealTime();
    co_await RealSeconds(PULSE);
    Tween::Scale(icon, 1, PULSE).RealTime();
    ShowBalance(prize.type);
    OnRotateAnimationComplete();
}

void LuckyBagDrawWheelView::FlyRewards(const LuckyDrawBagContent& prize, const glm::vec3& from) {
    const Ref<Object> effect = Content::GetTemplate("RewardFly_" + NameOf(prize.type));
    const glm::vec3 target = RewardIconTrans.at(static_cast<std::size_t>(prize.type))->Position();
    // With rareFX 3 the reach is 50: a draw of 0 gives -50 and one of 0.5 gives 0. Each axis draws
    // for itself.
    const auto scatter = [reach = static_cast<float>(10 * prize.rareFX + 20)] { return (2 * Random::drawing.NextReal() - 1) * reach; };
    for (int i = 0; i < prize.rareFX; ++i) {
        const Ref<Object> icon = Instantiate(effect, object);
        icon->GetComponent<Canvas>()->order = Canvas::AS_PARENT;  // its own lies below pop-ups
        icon->SetPosition(from);
        icon->SetLocalScale(0);
        // Join runs the move along with the scaling before it, so both take the same 0.3 seconds.
        // Each icon destroys itself at the end.
        Sequence(icon)
            .Interval(0.2f)
            .Append(Tween::Scale(icon, 1, 0.3f))
            .Join(Tween::Move(icon, from + glm::vec3{scatter(), scatter(), 0}, 0.3f))
            .Append(Tween::Move(icon, target, 0.4f))
            .Call([icon] { Destroy(icon); })
            .RealTime();
    }
}

void LuckyBagDrawWheelView::CloseView() {
    back.Pop();
    // An instance that Content doesn't take back is destroyed here.
    if (!Content::ReleaseInstance(object)) Destroy(object);
}

void LuckyBagDrawWheelView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(bag, WheelTrans, DrawWheelItemsContainer, AmountTexts, RewardIconTrans, BackButtonObj, DrawButtonObj);
    CALLS(DrawButtonOnClick, CloseView);
}

}  // namespace game
