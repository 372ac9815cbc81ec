#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/motion/AnimatorController.h"
#include "engine/motion/StateBehaviour.h"

namespace engine {

class Posing;

// Runs the states of a controller on its object and moves the object's parts. What is asked of it takes effect in the
// animators' part of the frame. Names that the controller doesn't know do no harm.
class Animator : public Component {
public:
    std::shared_ptr<ClipSet> clips;  // its own motions, looked up before the controller's
    std::string avatar;              // names the kind of model, for those who ask
    float speed = 1;
    bool realTime = false;
    bool keepsState = false;  // while switched off; otherwise it starts afresh

    const std::shared_ptr<AnimatorController>& Controller() const { return controller; }
    void SetController(std::shared_ptr<AnimatorController> next);  // starts afresh

    // --- Parameters. A trigger stays set until a transition uses it or it is reset. ---
    bool Has(std::string_view name) const;  // is it declared?
    bool GetBool(std::string_view name) const { return Get(name) != 0; }
    int GetInteger(std::string_view name) const { return static_cast<int>(Get(name)); }
    float GetFloat(std::string_view name) const { return Get(name); }
    void SetBool(std::string_view name, bool value) { Set(name, value ? 1.f : 0.f); }
    void SetInteger(std::string_view name, int value) { Set(name, static_cast<float>(value)); }
    void SetFloat(std::string_view name, float value) { Set(name, value); }
    void SetTrigger(std::string_view name) { Set(name, 1); }
    void ResetTrigger(std::string_view name) { Set(name, 0); }

    // --- States ---
    // From its start, or from `time` plays into it, without blending.
    void Play(std::string_view state, float time = 0, int layer = 0);
    StateInfo State(int layer = 0) const;  // the one it is in, or passes to
    bool IsIn(std::string_view state, int layer = 0) const { return State(layer).name == state; }
    bool IsBlending(int layer = 0) const;
    int LayerCount() const;
    void SetLayerWeight(int layer, float weight);  // 0 to 1
    void Restart();                                // afresh, with first values
    void Rebind();                                 // after parts of its object were added or replaced

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    friend class Motions;
    struct Layer;
    float Get(std::string_view name) const;
    void Set(std::string_view name, float value);
    void Prepare();  // its layers and parts, for the present controller
    void Reset();
    void Advance(double delta);
    void AdvanceLayer(Layer& layer, double delta);
    bool Take(Layer& layer, const std::vector<AnimatorController::Transition>& transitions, bool toItself);
    void Enter(Layer& layer, int state, double time, float blend);
    bool IsOpen(const Layer& layer, const AnimatorController::Transition& transition) const;
    void Show(Layer& layer, float blend, bool anew);  // the clip that its state asks for now
    void Pose();
    std::shared_ptr<const Clip> ClipNamed(const std::string& name) const;
    Layer* At(int layer) const;  // none for a layer that it doesn't have
    double PaceOf(const Layer& layer) const;
    StateInfo InfoOf(const Layer& layer) const;

    std::shared_ptr<AnimatorController> controller;
    std::shared_ptr<AnimatorController> prepared;  // that `layers` belong to
    std::shared_ptr<ClipSet> preparedClips;
    std::shared_ptr<Posing> posing;
    std::vector<float> values;  // of the parameters
    std::shared_ptr<std::vector<Layer>> layers;
};

}  // namespace engine
