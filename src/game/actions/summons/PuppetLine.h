#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class Hero;
class PuppetSkillSystem;
class SummonController;

// Shows a puppeteer's hold on the puppet: strings while it is within reach of the skills, else a pointer on the ground,
// and an icon at the bar.
class PuppetLine : public Component {
public:
    Ref<Hero> master;  // none: the one above it
    Ref<SummonController> summonController;
    Ref<Object> lines;  // holds the strings
    Ref<Line> lineRenderer1;
    Ref<Line> lineRenderer2;
    std::vector<Ref<Object>> puppetHands;  // the master's ends of the two
    Ref<Object> groundDisplay;
    Ref<Renderer> groundDisplaySpriteRenderer;
    Ref<Object> puppetState;                            // template of the icon
    std::vector<std::shared_ptr<Picture>> stateSprite;  // within reach, beyond it
    bool inRange = false;

    void InRange(bool isIn);
    void SetFollowingState(int state);
    void SetStateImage();
    void GroundDisplayUpdate();
    void PausePuppetLine();

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void Draw();

    Ref<PuppetSkillSystem> puppetSkillSystem;
    Ref<Image> stateImage;
    glm::vec3 oSState{1};  // scales of the icon and the pointer at rest
    glm::vec3 oSGround{1};
    int currentState = 0;
};

// Stretches a box and a flash from a summoner to its first son.
class LineToSummon : public Component {
public:
    Ref<SummonController> summonController;
    Ref<BoxCollider> boxcollider;
    float size = 1;  // metres wide and high

    void LockSummoner();
    void CastLightingParticlue();

    void Describe(Fields& f) override;
};

}  // namespace game
