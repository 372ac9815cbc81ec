/*
 * Changes how a unit looks or which form it fights in, together with the buff that AddBuff casts.
 * The colour and model actions cast the buff first and then swap materials, objects or the avatar,
 * passing over references that are not set. Particle materials can return after a time.
 * TransformAction goes the other way: it moves the unit over to another action manager and
 * animator, sets its movement flags and health bar, and casts the buff last.
 */
#include "game/actions/utility/FormActions.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/motion/Animator.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/enemies/BasicAI.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"

namespace game {

REGISTER(ChangeFormAction);
REGISTER(ChangeModelAction);
REGISTER(ChangeParticleMatAction);
REGISTER(TransformAction);

namespace {

// Works slot by slot only if there are several materials and several renderers; otherwise
// info.material goes on the one renderer, and a single entry in the list is not used. Slots
// without a material of their own are switched off: with three slots and the list A, empty, the
// first gets A and the other two vanish.
void Recolour(const MeshChangeInfo& info) {
    const std::vector<Ref<Renderer>> slots = info.renderer->object->GetComponentsInChildren<Renderer>();
    if (info.multipleNewMaterials.size() <= 1 || slots.size() <= 1) return info.renderer->SetMaterial(info.material);
    for (std::size_t i = 0; i < slots.size(); ++i) {
        if (i < info.multipleNewMaterials.size() && info.multipleNewMaterials[i]) slots[i]->SetMaterial(info.multipleNewMaterials[i]);
        else slots[i]->SetEnabled(false);
    }
}

}  // namespace

// --- Colours ---

void MeshChangeInfo::Describe(Fields& f) { FIELDS(renderer, material, multipleNewMaterials); }

void ChangeFormAction::Cast(const Ref<Character>& target) {
    AddBuff::Cast(target);
    if (characterRenderer && newMaterial) characterRenderer->SetMaterial(newMaterial);
    if (newGameObject) newGameObject->SetActive(true);
    for (const MeshChangeInfo& info : meshChangeInfos)
        if (info.renderer) Recolour(info);
}

void ChangeFormAction::Describe(Fields& f) {
    AddBuff::Describe(f);
    FIELDS(characterRenderer, newMaterial, newGameObject, meshChangeInfos);
}

void ParticleChangeInfo::Describe(Fields& f) { FIELDS(particle, originalMaterial, newMaterial); }

void ChangeParticleMatAction::Cast(const Ref<Character>& target) {
    AddBuff::Cast(target);
    for (const ParticleChangeInfo& info : particleChangeInfos)
        if (info.particle) info.particle->SetMaterial(info.newMaterial);
    // A cast while the change back is pending doesn't start a second wait, so the old materials
    // return changeTime after the first cast. With changeTime 0 or less the new ones stay.
    if (changeTime > 0 && !changingBack) changingBack = StartRoutine(ChangeBack());
}

Routine ChangeParticleMatAction::ChangeBack() {
    co_await Seconds(changeTime);
    // Puts back the authored originalMaterial, not whatever the particle had before the cast.
    for (const ParticleChangeInfo& info : particleChangeInfos)
        if (info.particle) info.particle->SetMaterial(info.originalMaterial);
}

void ChangeParticleMatAction::Describe(Fields& f) {
    AddBuff::Describe(f);
    FIELDS(particleChangeInfos, changeTime);
}

// --- Models ---

void ChangeModelAction::Cast(const Ref<Character>& target) {
    AddBuff::Cast(target);
    if (NewModelObj) NewModelObj->SetActive(true);
    // The current model is hidden only if there is another to show, so the unit stays visible
    // without one.
    if (NewModelObj && CurrentModelObj) CurrentModelObj->SetActive(false);
    if (newAvatar.empty()) return;
    character->charAnim->avatar = newAvatar;
    // The animator has to be bound again after its avatar changes, or it would go on driving the
    // bones of the old model.
    character->charAnim->Rebind();
}

void ChangeModelAction::Describe(Fields& f) {
    AddBuff::Describe(f);
    FIELDS(CurrentModelObj, NewModelObj, newAvatar);
}

void TransformAction::Cast(const Ref<Character>& target) {
    // Comes first, so that the health bar and the buff meet a unit that already uses the new form.
    SwapForm();
    character->allowForceBacking = AllowForceBacking;
    character->allowForceMoving = AllowForceMoving;
    character->ignoreFollowingPointWhenBattle = IgnoreFollowingPointWhenBattle;
    character->InitHpBar();
    if (character.As<Boss>() && QuestManager::instance) QuestManager::instance->BossRecoverHPAnim();
    character->CallLater(hapticDelay, [seconds = shakeTime] {  // on the unit: this action has just been switched off
        if (CameraController::instance) CameraController::instance->LongShake(seconds, 0.8f);
    });
    AddBuff::Cast(target);
}

// Moves the unit from its present action manager to targetForm, which has to be set and have an
// Animator on its own object. The unit's animator, its manager and the manager of its AI have to
// change together, or the AI would go on commanding the form that was switched off. The old
// manager is held in a local because its actionBelongs is still needed after the swap.
void TransformAction::SwapForm() {
    const Ref<ActionManager> before = character->actionManager;
    before->object->SetActive(false);
    targetForm->object->SetActive(true);
    character->charAnim = targetForm->GetComponent<Animator>();
    character->actionManager = targetForm;
    if (const Ref<BasicAI> ai = character->GetComponent<BasicAI>()) ai->actionManager = targetForm;
    // Only a form that has not been set up gets its data here, so going back to one used before
    // keeps its state. Enemies pass their level, others -1.
    if (!targetForm->Inited) {
        targetForm->actionBelongs = before->actionBelongs;
        targetForm->InitActionData(character.As<Enemy>() ? character->level : -1);
    }
    character->ReCalculateBuff(BuffType::ActionSpeed);  // tells the new animator its pace
}

void TransformAction::Describe(Fields& f) {
    AddBuff::Describe(f);
    FIELDS(targetForm, AllowForceBacking, AllowForceMoving, IgnoreFollowingPointWhenBattle, hapticDelay, shakeTime);
}

}  // namespace game
