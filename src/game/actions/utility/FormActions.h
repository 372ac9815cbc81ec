#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/actions/buffs/AddBuff.h"

namespace game {

class ActionManager;

struct MeshChangeInfo {
    Ref<Renderer> renderer;
    std::shared_ptr<Material> material;
    // Two or more: one for the renderer and one for each below it, in the order of the tree. Those left without one are hidden.
    std::vector<std::shared_ptr<Material>> multipleNewMaterials;

    void Describe(Fields& f);
};

// Gives its buff and recolours the unit.
class ChangeFormAction : public AddBuff {
public:
    Ref<Renderer> characterRenderer;
    std::shared_ptr<Material> newMaterial;
    Ref<Object> newGameObject;  // is switched on
    std::vector<MeshChangeInfo> meshChangeInfos;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Gives its buff and shows another model.
class ChangeModelAction : public AddBuff {
public:
    Ref<Object> CurrentModelObj;
    Ref<Object> NewModelObj;
    std::string newAvatar;  // of the unit's animator

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

struct ParticleChangeInfo {
    Ref<Renderer> particle;
    std::shared_ptr<Material> originalMaterial;
    std::shared_ptr<Material> newMaterial;

    void Describe(Fields& f);
};

// Gives its buff and recolours effects.
class ChangeParticleMatAction : public AddBuff {
public:
    std::vector<ParticleChangeInfo> particleChangeInfos;
    float changeTime = 0;  // seconds from the first cast until they change back; 0: never

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    Routine ChangeBack();

    Routine changingBack;
};

// Swaps the unit's model, with its animator and its actions, for another one, and gives its buff.
class TransformAction : public AddBuff {
public:
    Ref<ActionManager> targetForm;
    bool AllowForceBacking = false;
    bool AllowForceMoving = false;
    bool IgnoreFollowingPointWhenBattle = false;
    float hapticDelay = 2.5f;  // seconds until the camera shakes
    float shakeTime = 5;       // seconds

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    void SwapForm();
};

}  // namespace game
