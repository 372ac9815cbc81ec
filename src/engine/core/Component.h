#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/Entity.h"
#include "engine/core/Routine.h"
#include "engine/core/TypeName.h"

namespace engine {

class Collider;
class Component;
class Fields;
class Object;

// What the engine knows of a component's class. Content names a class once its source file has said `REGISTER(Bomb);`.
struct ComponentType {
    std::string name;
    Component* (*make)() = nullptr;
    bool updates = false;       // overrides OnUpdate
    bool lateUpdates = false;   // overrides OnLateUpdate
    bool stepsPhysics = false;  // overrides OnPhysicsStep
    int order = 0;              // lower ones are updated earlier

    template <class T> static ComponentType& Of();
    static const ComponentType* Named(std::string_view name);
    static std::vector<std::string> Names();
    static void Enter(ComponentType& type, std::string name, int order);  // for RegisterClass
};

// Behaviour of an object. Its callbacks are public, and an exception in one ends only that call.
class Component : public Entity {
public:
    Ref<Object> object;  // what it belongs to; keeps its last place and name when destroyed

    bool Enabled() const { return enabled; }
    void SetEnabled(bool on);
    bool IsActive() const;  // enabled, and its object active in the tree

    // --- Life ---
    virtual void OnCreate() {}  // once, as soon as the tree around it is bound; on inactive objects too
    virtual void OnEnable() {}  // at every switch to active, after OnCreate
    virtual void OnStart() {}   // once in a life, before the first step or update while active
    virtual void OnDisable() {}
    virtual void OnDestroy() {}      // at the end of the frame that destroyed it
    virtual void OnPhysicsStep() {}  // once for each 0.02 s of game time
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}

    // --- World and application ---
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnCollisionEnter(Collider&) {}
    virtual void OnCollisionStay(Collider&) {}
    virtual void OnCollisionExit(Collider&) {}
    virtual void OnPause(bool) {}  // the application goes to the background or returns
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

    // The authored fields and the operations that content may call by name.
    virtual void Describe(Fields& f);

    // --- Routines. They end with the component, and when its object is switched off. ---
    // Runs up to the first wait within this call. Does nothing on an inactive object.
    Routine StartRoutine(Routine routine);
    void StopRoutine(Routine& routine);  // and forgets it
    void StopRoutine(Routine&& routine) { StopRoutine(routine); }
    void StopAllRoutines();
    // Calls a described operation, or any function, after this much game time, also while the object is switched off.
    void CallLater(std::string operation, float seconds);
    void CallLater(float seconds, std::function<void()> function);

    // --- Shortcuts ---
    template <class T> Ref<T> GetComponent() const;
    template <class T> Ref<T> GetComponentInParent() const;
    template <class T> Ref<T> GetComponentInChildren() const;

    const ComponentType& Type() const { return *type; }

private:
    friend class Object;
    friend class CoreAccess;
    friend class Routines;

    const ComponentType* type = nullptr;
    bool enabled = true;
    bool created = false;
    bool announced = false;  // OnEnable has run, OnDisable is owed
    bool started = false;
    int routineCount = 0;  // that are waiting
};

template <class T> ComponentType& ComponentType::Of() {
    static ComponentType type = [] {
        ComponentType made;
        made.name = TypeName(typeid(T));
        if constexpr (!std::is_abstract_v<T>) made.make = []() -> Component* { return new T; };
        made.updates = !std::is_same_v<decltype(&T::OnUpdate), void (Component::*)()>;
        made.lateUpdates = !std::is_same_v<decltype(&T::OnLateUpdate), void (Component::*)()>;
        made.stepsPhysics = !std::is_same_v<decltype(&T::OnPhysicsStep), void (Component::*)()>;
        return made;
    }();
    return type;
}

template <std::derived_from<Component> T> bool RegisterClass(const char* name, int order = 0) {
    ComponentType::Enter(ComponentType::Of<T>(), name, order);
    return true;
}

}  // namespace engine

// Lets content name a component or a state behaviour by its class. A component's update order may follow the class.
#define REGISTER(Class, ...) \
    [[maybe_unused]] static const bool registered##Class = ::engine::RegisterClass<Class>(#Class __VA_OPT__(, ) __VA_ARGS__)
