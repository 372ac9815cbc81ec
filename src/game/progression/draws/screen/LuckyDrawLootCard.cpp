/*
 * Opens one drawn card, from the back it pretends to have to its real face. Init must come first,
 * as it keeps the result and the resting place; Open then runs a coroutine that takes a short path
 * below EPIC and a long one, RiseAndClimb and BurstOpen, from EPIC up. Both end in the screen's
 * unlock, which brings the next card. SkipOpenAnim stops that coroutine, so its caller must move
 * the show on.
 */
#include "game/progression/draws/screen/LuckyDrawLootCard.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/progression/draws/screen/NewLuckyDrawUIController.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(LuckyDrawLootCard);

// A LEGENDARY looks real half the time, EPIC in 0.5 * 0.8 = 40% and RARE in 0.5 * 0.2 = 10% of
// cases; an EPIC looks RARE in 30%. Lower ones stay as they are.
static int PretendedRarity(int real) {
    using Card = LuckyDrawLootCard;
    if (real == Card::LEGENDARY && Random::Value() < 0.5f) return Random::Value() < 0.2f ? Card::RARE : Card::EPIC;
    if (real == Card::EPIC && Random::Value() < 0.3f) return Card::RARE;
    return real;
}

void LuckyDrawLootCard::Init(const LuckyDrawResult& result, int minDisplayRarity) {
    data = result;
    // The card must already lie in its row here: BurstOpen and PutBack bring it back to this spot.
    place = object->LocalPosition();
    LootCard::Init({result.DrawType, result.ID, result.rareInt});
    CardFrameImage->color = ReferenceAssets::instance->EquipmentRareColors.at(result.rareInt);
    // The pool's minimum lifts the pretence, and the real rarity caps it last: a 3 that pretends 1
    // with a minimum of 2 shows 2, a 1 with that minimum stays 1.
    ShowBack(std::min(std::max(PretendedRarity(result.rareInt), minDisplayRarity), result.rareInt));
}

void LuckyDrawLootCard::ShowBack(int rarity) {
    displayingRarity = rarity;
    CardBackImage->picture = NewLuckyDrawUIController::instance->LuckyDrawCardBackSprites.at(rarity);
}

// --- Opening ---

void LuckyDrawLootCard::Open() { reveal = StartRoutine(StartOpenIEnumerator()); }

Routine LuckyDrawLootCard::StartOpenIEnumerator() {
    if (data.rareInt < EPIC) {
        anim->Play("CardAppear_com");
        co_await Seconds(0.5);
        AudioManager::Play("CollectCard");
        co_await Seconds(0.6);
        // The view takes its own hold before the unlock below, so the next card waits until it is
        // closed too.
        if (data.isCardNew) ShowNewCardView();
    } else {
        co_await RiseAndClimb();
        co_await BurstOpen();
    }
    ShowEndEffect();
    NewLuckyDrawUIController::instance->UnlockNextCardDisplay();
}

Routine LuckyDrawLootCard::RiseAndClimb() {
    const Ref<NewLuckyDrawUIController> screen = NewLuckyDrawUIController::instance;
    canvas->order = NewLuckyDrawUIController::LIFTED_CARD_ORDER;
    anim->Play("CardRotate");
    mySequence = Sequence(this);
    mySequence.Append(Tween::MoveLocal(object, glm::vec3(0), 0.5f)).Join(Tween::Scale(object, 0.8f, 0.5f));
    mySequence.Append(Tween::Scale(object, 0.6f, 0.2f));
    co_await Seconds(0.7);

    ShowOnly(screen->ParticleEffectObjects, displayingRarity);
    co_await Seconds(0.55);
    // A LEGENDARY behind a RARE back climbs twice, at speeds 1.5 and 2; a back that is already
    // true skips the loop.
    for (float speed = 1.5f; displayingRarity < data.rareInt; speed += 0.5f) {
        co_await Seconds(0.4);
        ShowOnly(screen->UpgradeParticleEffectObjects, displayingRarity);
        ShowBack(displayingRarity + 1);
        ShowOnly(screen->ParticleEffectObjects, displayingRarity);
        anim->PlayFrom("CardRotate", anim->Seconds(), speed);
        co_await Seconds(0.55);
    }
}

Routine LuckyDrawLootCard::BurstOpen() {
    WhiteCover->object->SetActive(true);
    mySequence = Sequence(this);
    mySequence.Append(Tween::Scale(object, data.rareInt == EPIC ? 2.5f : 3, 0.5f)).Join(Tween::Fade(WhiteCover, 1, 0.5f));
    mySequence.Append(Tween::Fade(WhiteCover, 0, 0.5f));
    mySequence.Append(Tween::Scale(object, 2, 0.5f));
    mySequence.Append(Tween::Scale(object, 1, 0.5f)).Join(Tween::MoveLocal(object, place, 0.5f));
    co_await Seconds(0.5);

    NewLuckyDrawUIController::instance->PlayNormalCardOpenSFX();
    // By now the cover is fully white and hides the jump to the clip's last frame.
    anim->Freeze("CardAppear_com", anim->Length("CardAppear_com"));
    co_await Seconds(0.5);
    if (data.isCardNew) ShowNewCardView();
    co_await Seconds(1);
    PutBack();
}

// The sequence has to die first, or its tweens would move and scale the card again after the
// reset.
void LuckyDrawLootCard::PutBack() {
    mySequence.Kill();
    canvas->order = Canvas::AS_PARENT;
    object->SetLocalPosition(place);
    object->SetLocalScale(1);
    WhiteCover->color.a = 0;
}

void LuckyDrawLootCard::ShowNewCardView() {
    NewLuckyDrawUIController::instance->LockDisplayingNextCard();
    if (data.DrawType != LootData::Type::Minion)
        return ReferenceAssets::instance->DisplayNewEquipmentView(data.ID, data.rareInt, /*showNewLabel=*/true);
    const auto& minion = PartyManager::instance->minionDatabase->datas[data.ID];
    ReferenceAssets::instance->DisplayNewCardView(minion, /*showNewLabel=*/true, /*level=*/0, /*playerLevel=*/-1);
}

void LuckyDrawLootCard::ShowEndEffect() {
    for (const Ref<Object>& effect : LegendEffect) effect->SetActive(data.rareInt == LEGENDARY);
    EpicEffect->SetActive(data.rareInt == EPIC);
    NewObject->SetActive(data.isCardNew);
}

// --- Skipping ---

void LuckyDrawLootCard::SkipOpenAnim(bool skipAllAnim) {
    StopRoutine(reveal);
    PutBack();
    // A card whose back is still active has yet to turn, so it gets the short reveal; one already
    // turned goes straight to its end state.
    if (!skipAllAnim && CardBackImage->object->ActiveSelf()) {
        reveal = StartRoutine(OpenShortly());
        return;
    }
    ShowBack(data.rareInt);
    anim->Freeze("CardAppear_com", anim->Length("CardAppear_com"));
    ShowEndEffect();
}

Routine LuckyDrawLootCard::OpenShortly() {
    anim->Play("CardAppear_com");
    co_await Seconds(SHORT_REVEAL / 2);
    ShowBack(data.rareInt);
    co_await Seconds(SHORT_REVEAL / 2);
    ShowEndEffect();
}

void LuckyDrawLootCard::Describe(Fields& f) {
    LootCard::Describe(f);
    FIELDS(CardBackImage, WhiteCover, EpicEffect, LegendEffect, NewObject, canvas);
}

}  // namespace game
