#include "game/actions/summons/PuppetLine.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Line.h"
#include "engine/physics/Collider.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/displays/LightningManager.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Hero.h"
#include "game/control/input/PuppetSkillSystem.h"

namespace game {

REGISTER(PuppetLine);
REGISTER(LineToSummon);

namespace {

void Jolt(const Ref<Object>& shown, const glm::vec3& restScale, float seconds) {
    Tween::KillAll(shown);
    shown->SetLocalScale(restScale);
    Tween::ShakeScale(shown, seconds);
}

}  // namespace

void PuppetLine::OnCreate() {
    if (!master) master = GetComponentInParent<Hero>();
    oSGround = groundDisplay->LocalScale();
}

void PuppetLine::OnStart() {
    if (!master->actionManager) return SetEnabled(false);  // a model that is only looked at
    groundDisplay->SetParent(nullptr);
    groundDisplay->SetActive(true);
    oSGround = groundDisplay->LocalScale();
    SetStateImage();
}

void PuppetLine::OnDestroy() {
    if (groundDisplay) Destroy(groundDisplay);
}

void PuppetLine::OnUpdate() {
    if (master->isDying) return;
    const Ref<ActionManager> son = summonController ? summonController->FirstSon() : nullptr;
    if (!son) return lines->SetActive(false);
    if (puppetSkillSystem) return;  // which calls InRange from now on
    puppetSkillSystem = son->character->GetComponentInChildren<PuppetSkillSystem>();
    if (puppetSkillSystem) Draw();
}

void PuppetLine::InRange(bool isIn) {
    if (std::exchange(inRange, isIn) != isIn) {
        Jolt(groundDisplay, oSGround, 0.05f);
        if (groundDisplaySpriteRenderer) Tween::Fade(groundDisplaySpriteRenderer, isIn ? 0.f : 1.f, 0.2f);
        SetFollowingState(isIn ? 0 : 1);
    }
    Draw();
}

void PuppetLine::Draw() {
    const bool hasStrings = inRange && puppetHands.size() >= 2 && puppetSkillSystem && puppetSkillSystem->handPos.size() >= 2;
    lines->SetActive(hasStrings);
    if (!hasStrings) return GroundDisplayUpdate();
    for (std::size_t i = 0; const Ref<Line>& string : {lineRenderer1, lineRenderer2}) {
        string->SetPoint(0, puppetHands[i]->Position());
        string->SetPoint(1, puppetSkillSystem->handPos[i++]->Position());
    }
}

void PuppetLine::GroundDisplayUpdate() {
    if (!summonController) return Destroy(Ref<Component>(this));
    const glm::vec3 here = summonController->object->Position();
    groundDisplay->SetActive(true);
    groundDisplay->SetPosition(here);
    const Ref<ActionManager> son = summonController->FirstSon();
    if (son) groundDisplay->LookAt({son->object->Position().x, here.y, son->object->Position().z});
}

void PuppetLine::PausePuppetLine() {
    lines->SetActive(false);
    groundDisplay->SetActive(false);
}

void PuppetLine::SetStateImage() {
    if (stateImage || !puppetState || !master->HPBarRect) return;
    stateImage = Instantiate(puppetState, master->HPBarRect->object)->GetComponentInChildren<Image>();
    if (stateImage) oSState = stateImage->object->LocalScale();
}

void PuppetLine::SetFollowingState(int state) {
    SetStateImage();
    if (state == currentState || !stateImage) return;
    stateImage->picture = stateSprite.at(static_cast<std::size_t>(state));
    Jolt(stateImage->object, oSState, 0.15f);
    currentState = state;
}

void PuppetLine::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(master, summonController, lines, lineRenderer1, lineRenderer2, puppetHands, groundDisplay, groundDisplaySpriteRenderer);
    FIELDS(puppetState, stateSprite);
    CALLS(PausePuppetLine);
}

// --- LineToSummon ---

void LineToSummon::LockSummoner() {
    const Ref<ActionManager> son = summonController->FirstSon();
    if (!son) return;
    const float distance = glm::distance(object->Position(), son->object->Position());
    object->LookAt(son->object->Position());
    boxcollider->SetCenter({0, 0, distance / 2});
    boxcollider->SetSize({size, size, distance});
    CastLightingParticlue();
}

void LineToSummon::CastLightingParticlue() {
    const Ref<ActionManager> son = summonController->FirstSon();
    if (!LightningManager::instance) LightningManager::Make();
    else if (son) LightningManager::instance->CastBeam(object, son->object, 0.1f);
}

void LineToSummon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(summonController, boxcollider, size);
    CALLS(LockSummoner, CastLightingParticlue);
}

}  // namespace game
