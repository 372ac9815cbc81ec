#pragma once

#include "game/Prelude.h"

namespace game {

// The little scene before the cards of a draw, of minions or of equipment. Its light hints at the best of them.
class UIWorldDrawViewControlMinion : public Component {
public:
    std::vector<Ref<Object>> RarityParticles;  // by rarity
    std::vector<Ref<Object>> LegendParticles;
    Ref<ClipPlayer> anim;
    std::string animationKey;
    Ref<Animator> DwarfAnimator;  // may be none
    std::string OpenSFXName;

    int displayRareInt = -1;

    void Init(int bestRarity);  // at its first moment, until Play
    void Play();

    // --- Events of its clip ---
    void PlayParticleEffect();
    void PlaySlamAnimation();
    void PlaySFX();
    void AnimFinish();

    void Describe(Fields& f) override;
};

}  // namespace game
