#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"

namespace engine {

// How lives and copies reach into objects and components.
class CoreAccess {
public:
    static bool& Created(Component& c) { return c.created; }
    static bool& Announced(Component& c) { return c.announced; }
    static bool& Started(Component& c) { return c.started; }
    static std::vector<Component*>& ComponentsOf(Object& o) { return o.components; }
    static std::vector<Object*>& ChildrenOf(Object& o) { return o.children; }
    static void Detach(Object& o) {
        const glm::mat4 pose = o.World();
        const glm::quat rotation = o.Rotation();
        const glm::vec3 scale = o.WorldScale();
        if (o.parent || o.scene) o.Detach();
        o.localPosition = glm::vec3(pose[3]);
        o.localRotation = rotation;
        o.localScale = scale;
        o.world = pose;
        o.worldKnown = true;
    }
    static void SetActivity(Object& o, bool parentActive, std::vector<Ref<Component>>& changed) { o.SetActivity(parentActive, changed); }
    static Scene* SceneOf(Object& o) { return o.scene; }
    static void Forget(Object& o) { o.scene = nullptr; }
    static void Free(Object* o) {
        for (Component* component : o->components) delete component;
        delete o;
    }
    // Layer, place and active flag, for an object that is in no scene.
    static void CopyPlace(const Object& from, Object& to) {
        to.layer = from.layer;
        to.activeSelf = from.activeSelf;
        to.localPosition = from.localPosition;
        to.localRotation = from.localRotation;
        to.localScale = from.localScale;
        to.worldKnown = false;
    }
    static void EnterScene(Object& root, Scene& scene) {
        root.SetScene(&scene);
        scene.roots.push_back(&root);
    }
};

}  // namespace engine
