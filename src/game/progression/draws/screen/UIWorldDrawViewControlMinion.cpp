/*
 * Plays the scene before the cards and hints at the best of them. Init picks the rarity to show
 * and holds the clip at its start; Play lets it run, and the clip's own events set off the light,
 * the slam, the sound and at last AnimFinish, which hands over to the dealing of cards.
 */
#include "game/progression/draws/screen/UIWorldDrawViewControlMinion.h"

#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "game/progression/draws/screen/LuckyDrawLootCard.h"
#include "game/progression/draws/screen/NewLuckyDrawUIController.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(UIWorldDrawViewControlMinion);

void UIWorldDrawViewControlMinion::Init(int bestRarity) {
    constexpr float UNDERSTATES = 0.15f;  // so often
    ShowOnly(RarityParticles, -1);
    // In 15% of scenes a best of 3 shows as 2, or 2 as 1; the guard leaves a best of 1 or less
    // untouched.
    displayRareInt = bestRarity > LuckyDrawLootCard::RARE && Random::Value() < UNDERSTATES ? bestRarity - 1 : bestRarity;
    for (const Ref<Object>& particles : LegendParticles) particles->SetActive(displayRareInt == LuckyDrawLootCard::LEGENDARY);
    anim->Freeze(animationKey, 0);
}

void UIWorldDrawViewControlMinion::Play() { anim->Play(animationKey); }

void UIWorldDrawViewControlMinion::PlayParticleEffect() { ShowOnly(RarityParticles, displayRareInt); }

void UIWorldDrawViewControlMinion::PlaySlamAnimation() {
    if (DwarfAnimator) DwarfAnimator->Play("Salm");
}

void UIWorldDrawViewControlMinion::PlaySFX() { AudioManager::Play(OpenSFXName); }

void UIWorldDrawViewControlMinion::AnimFinish() { NewLuckyDrawUIController::instance->StartDrawingAnim(); }

void UIWorldDrawViewControlMinion::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(RarityParticles, LegendParticles, anim, animationKey, DwarfAnimator, OpenSFXName);
    CALLS(PlayParticleEffect, PlaySlamAnimation, PlaySFX, AnimFinish);
}

}  // namespace game
