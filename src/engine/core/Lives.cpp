#include "engine/core/Lives.h"

#include <algorithm>
#include <deque>

#include "engine/core/Component.h"
#include "engine/core/CoreAccess.h"
#include "engine/core/Object.h"
#include "engine/core/Routines.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"

namespace engine {

namespace {
using A = CoreAccess;

// Components of one callback, earlier orders first, then by creation.
struct UpdateList {
    std::vector<Component*> entries;
    std::vector<Component*> now;  // a snapshot: those called may change the list
    bool sorted = true;

    void Add(Component* component) {
        if (!entries.empty() && Later(entries.back(), component)) sorted = false;
        entries.push_back(component);
    }
    static bool Later(const Component* a, const Component* b) {
        if (a->Type().order != b->Type().order) return a->Type().order > b->Type().order;
        return a->identity->number > b->identity->number;
    }
    template <class F> void Each(F call) {
        if (!std::exchange(sorted, true)) std::sort(entries.begin(), entries.end(), [](auto* a, auto* b) { return Later(b, a); });
        now = entries;  // memory goes at the frame's end at the earliest
        for (Component* component : now)
            if (component->IsActive() && A::Started(*component)) World::Try(component->object, [&] { call(*component); });
    }
    void DropDead() {
        std::erase_if(entries, [](Component* component) { return !component->IsAlive(); });
    }
};

UpdateList updates, lateUpdates, physicsSteps;
std::vector<Ref<Component>> unstarted;  // that have become active since the last start

struct Destroyed {
    Object* object = nullptr;
    Component* component = nullptr;  // alone, its object lives on
    const Scene* scene = nullptr;
    double takenOut = 0;  // game time
};
std::vector<Destroyed> toTakeOut;
std::deque<Destroyed> kept;  // taken out; their memory waits for the last reference, or long enough
}  // namespace

void Lives::Begin(const std::vector<Ref<Component>>& components) {
    for (const Ref<Component>& component : components) {
        if (!component || A::Created(*component)) continue;
        A::Created(*component) = true;
        World::Try(component->object, [&] { component->OnCreate(); });
        if (!component) continue;
        const ComponentType& type = component->Type();
        if (type.updates) updates.Add(component.Get());
        if (type.lateUpdates) lateUpdates.Add(component.Get());
        if (type.stepsPhysics) physicsSteps.Add(component.Get());
        TreeChanged(*component->object);
        Announce(component);
    }
}

void Lives::Announce(const Ref<Component>& component) {
    if (!component || !A::Created(*component)) return;
    const bool active = component->IsActive();
    if (A::Announced(*component) == active) return;
    A::Announced(*component) = active;
    if (active && !A::Started(*component)) unstarted.push_back(component);
    World::Try(component->object, [&] { active ? component->OnEnable() : component->OnDisable(); });
}

void Lives::Activate(Object& object, bool parentActive) {
    std::vector<Ref<Component>> changed;
    A::SetActivity(object, parentActive, changed);
    if (!changed.empty()) TreeChanged(object);
    for (const Ref<Component>& component : changed) {
        Announce(component);
        if (component && !component->object->Active()) component->StopAllRoutines();
    }
}

void Lives::Start() {
    // What starts may create more, which starts in the same frame.
    for (int round = 0; round < 100 && !unstarted.empty(); ++round) {
        std::vector<Ref<Component>> now = std::exchange(unstarted, {});
        std::sort(now.begin(), now.end());
        for (const Ref<Component>& component : now) {
            if (!component || !component->IsActive() || std::exchange(A::Started(*component), true)) continue;
            World::Try(component->object, [&] { component->OnStart(); });
        }
    }
}

void Lives::Update() {
    updates.Each([](Component& component) { component.OnUpdate(); });
}
void Lives::LateUpdate() {
    lateUpdates.Each([](Component& component) { component.OnLateUpdate(); });
}
void Lives::PhysicsStep() {
    physicsSteps.Each([](Component& component) { component.OnPhysicsStep(); });
}

void Lives::Kill(Object& object) {
    if (!object.IsAlive()) return;
    const Scene* scene = A::SceneOf(object);
    A::Detach(object);
    auto mark = [](auto& self, Object& at) -> void {
        at.identity->alive = false;
        for (Component* component : A::ComponentsOf(at)) {
            component->identity->alive = false;
            component->StopAllRoutines();
        }
        for (Object* child : A::ChildrenOf(at)) self(self, *child);
    };
    mark(mark, object);
    toTakeOut.push_back({&object, nullptr, scene});
}

void Lives::Kill(Component& component) {
    if (!component.IsAlive()) return;
    component.identity->alive = false;
    component.StopAllRoutines();
    std::erase(A::ComponentsOf(*component.object), &component);
    TreeChanged(*component.object);
    toTakeOut.push_back({nullptr, &component, A::SceneOf(*component.object)});
}

namespace {
void End(Component& component) {
    if (std::exchange(A::Announced(component), false)) World::Try(component.object, [&] { component.OnDisable(); });
    if (std::exchange(A::Created(component), false)) World::Try(component.object, [&] { component.OnDestroy(); });
}

void EndTree(Object& object, const Scene* scene) {
    for (Component* component : std::vector<Component*>(A::ComponentsOf(object))) End(*component);
    for (Object* child : std::vector<Object*>(A::ChildrenOf(object))) {
        EndTree(*child, scene);
    }
    for (Object* child : std::vector<Object*>(A::ChildrenOf(object))) A::Detach(*child);
    A::Forget(object);
    kept.push_back({&object, nullptr, scene, Time::now});
}
}  // namespace

void Lives::TakeOut() {
    while (!toTakeOut.empty()) {  // OnDestroy may destroy more
        for (const Destroyed& entry : std::exchange(toTakeOut, {})) {
            if (entry.component) {
                End(*entry.component);
                kept.push_back({nullptr, entry.component, entry.scene, Time::now});
            } else {
                EndTree(*entry.object, entry.scene);
            }
        }
    }
}

static bool IsUnused(const Destroyed& entry) {
    if (entry.component) return entry.component->identity->refs == 0;
    // Every component refers to its object, which doesn't count.
    const auto& components = A::ComponentsOf(*entry.object);
    return entry.object->identity->refs == components.size() &&
           std::all_of(components.begin(), components.end(), [](Component* c) { return c->identity->refs == 0; });
}

// A view and its parts refer to each other, so their last reference never goes, and a scene may stay for days.
static bool IsForgotten(const Destroyed& entry) {
    constexpr double LONGEST_READ = 1800;  // seconds: whoever still reads the last values of what is gone does so within a run
    return Time::now - entry.takenOut > LONGEST_READ;
}

void Lives::FreeMemory(const Scene* endedScene, std::size_t most) {
    if (kept.empty()) return;
    std::erase_if(unstarted, [](const Ref<Component>& component) { return !component; });
    std::vector<Destroyed> free;
    for (std::size_t left = std::min(kept.size(), most); left > 0; --left) {
        const Destroyed entry = kept.front();
        kept.pop_front();
        if (IsUnused(entry) || IsForgotten(entry) || (endedScene && entry.scene == endedScene)) free.push_back(entry);
        else kept.push_back(entry);
    }
    if (free.empty()) return;
    updates.DropDead();
    lateUpdates.DropDead();
    physicsSteps.DropDead();
    for (const Destroyed& entry : free) {
        if (entry.component) delete entry.component;
        else A::Free(entry.object);
    }
}

void ReleaseIdentity(Identity* identity) {
    if (!identity->memory) delete identity;
}

// --- Component ---

bool Component::IsActive() const { return enabled && IsAlive() && object->Active() && object; }

void Component::SetEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    Lives::TreeChanged(*object);
    if (created) Lives::Announce(this);
}

void Component::Describe(Fields& f) { FIELDS(enabled); }

namespace {
std::map<std::string, ComponentType*, std::less<>>& TypesByName() {
    static std::map<std::string, ComponentType*, std::less<>> types;
    return types;
}
}  // namespace

void ComponentType::Enter(ComponentType& type, std::string name, int order) {
    type.name = name;
    type.order = order;
    if (!TypesByName().emplace(std::move(name), &type).second) throw std::runtime_error("two component types are named " + type.name);
}

const ComponentType* ComponentType::Named(std::string_view name) {
    const auto found = TypesByName().find(name);
    return found == TypesByName().end() ? nullptr : found->second;
}

std::vector<std::string> ComponentType::Names() {
    std::vector<std::string> names;
    for (const auto& [name, type] : TypesByName()) names.push_back(name);
    return names;
}

// --- Destroying ---

void Destroy(const Ref<Object>& object) {
    if (object) Lives::Kill(*object);
}

void Destroy(const Ref<Component>& component) {
    if (component) Lives::Kill(*component);
}

void Destroy(const Ref<Object>& object, float gameSeconds) {
    if (!object) return;
    Routines::AddLater({nullptr, [object] { Destroy(object); }, Time::now + gameSeconds});
}

void DestroyAtOnce(const Ref<Object>& object) {
    if (!object) return;
    Lives::Kill(*object);
    Lives::TakeOut();
}

}  // namespace engine
