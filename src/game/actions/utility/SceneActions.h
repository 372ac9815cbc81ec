#pragma once

#include <string>
#include <vector>

#include "game/actions/core/CharactorAction.h"

// Actions that change something around their unit instead of fighting.
namespace game {

// Sets a trigger of some animator.
class AnimatorAction : public CharactorAction {
public:
    Ref<Animator> animator;
    std::string trigger;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Dims or brightens a light.
class LightAction : public CharactorAction {
public:
    Ref<Light> mainlight;
    float internsity = 0;  // the strength that it goes to
    float time = 0.5f;     // seconds

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Fades surfaces and pictures to another colour.
class EnvironmentalAction : public CharactorAction {
public:
    std::vector<Ref<Renderer>> changesColor;
    glm::vec4 targetColor{1};
    std::vector<Ref<WorldPicture>> spritesR;
    glm::vec4 targetColorSprite{1};
    float speed = 0;  // seconds that it takes

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Switches objects, all the same way.
class SetGameObjectActiveAction : public CharactorAction {
public:
    std::vector<Ref<Object>> targets;
    bool tf = false;  // on

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

struct SetGameObjectActive {
    Ref<Object> target;
    bool SetActive = false;

    void Describe(Fields& f);
};

// Switches objects, each its own way.
class ChangeGameObjectActiveAction : public CharactorAction {
public:
    std::vector<SetGameObjectActive> targets;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Raises its event some time after a cast. Casts in between are ignored.
class TimeCountAction : public CharactorAction {
public:
    float TimeLimit = 0;  // seconds
    Event<> ActionWhenTimesUp;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    Routine Count();

    Routine counting;
};

// For situations that are all animation, or all chain.
class EmptyAction : public CharactorAction {
public:
    void Cast(const Ref<Character>&) override {}
};

// Keeps the place in a unit's actions of something that its behaviour tree does.
class PandaAction : public EmptyAction {
public:
    Ref<BehaviourTree> pandaBehaviour;

    void Describe(Fields& f) override;
};

}  // namespace game
