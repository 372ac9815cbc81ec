#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

class Object;

// A load, unload, clean-up or download that goes on after the call. Poll `done`.
struct Operation {
    bool done = false;
    float progress = 0;  // 0 to 1
    std::string error;   // empty: done well, once `done`
};

// A set of root objects that comes and goes together.
class Scene {
public:
    const std::string name;
    std::vector<Ref<Object>> Roots() const;

    // Adds the scene of that name to those that are loaded; the first one becomes the active one.
    static std::shared_ptr<Operation> Load(std::string name);
    // Throws when no scene of that name is loaded.
    static std::shared_ptr<Operation> Unload(std::string name);
    // Frees the content that nothing refers to.
    static std::shared_ptr<Operation> FreeUnused();

    static Scene* Loaded(std::string_view name);    // none when it isn't loaded
    static std::vector<std::string> LoadedNames();  // in the order of loading
    static Scene* Active();                         // where new objects go
    static void SetActive(Scene& scene);
    static void OnLoaded(const Ref<Object>& owner, std::function<void(const std::string& name)> listener);

    // Makes a scene's objects when it is loaded. Content does it for every scene it holds; tests define their own.
    using Builder = std::function<void(Scene& scene)>;
    static void Define(std::string name, Builder builder);
    // Asked when no builder of that name is defined: answers none for an unknown scene.
    static inline std::function<Builder(const std::string& name)> findBuilder;
    static inline std::function<void()> freeUnusedContent;

private:
    friend class Object;
    friend class CoreAccess;
    friend class SceneWork;
    explicit Scene(std::string name) : name(std::move(name)) {}
    ~Scene();

    std::vector<Object*> roots;
};

}  // namespace engine
