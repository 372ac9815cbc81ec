#include "engine/core/Scene.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "engine/core/Lives.h"
#include "engine/core/Object.h"
#include "engine/core/SceneWork.h"
#include "engine/core/World.h"

namespace engine {

namespace {
std::vector<Scene*> scenes;  // the first holds what outlives the others
Scene* active = nullptr;
std::map<std::string, Scene::Builder> builders;

struct Listener {
    Ref<Object> owner;
    std::function<void(const std::string&)> call;
};
std::vector<Listener> listeners;

struct Job {
    enum class Kind { Load, Unload, FreeUnused } kind;
    std::string name;
    std::shared_ptr<Operation> operation;
};
std::vector<Job> jobs;

std::shared_ptr<Operation> Ask(Job::Kind kind, std::string name = {}) {
    auto operation = std::make_shared<Operation>();
    jobs.push_back({kind, std::move(name), operation});
    return operation;
}
}  // namespace

Scene::~Scene() = default;

std::vector<Ref<Object>> Scene::Roots() const { return {roots.begin(), roots.end()}; }

std::shared_ptr<Operation> Scene::Load(std::string name) { return Ask(Job::Kind::Load, std::move(name)); }

std::shared_ptr<Operation> Scene::Unload(std::string name) {
    const auto waiting =
        std::count_if(jobs.begin(), jobs.end(), [&](const Job& job) { return job.kind == Job::Kind::Unload && job.name == name; });
    const auto loaded = std::count_if(scenes.begin(), scenes.end(), [&](const Scene* scene) { return scene->name == name; });
    if (name.empty() || loaded <= waiting) throw std::runtime_error("the scene " + name + " is not loaded");
    return Ask(Job::Kind::Unload, std::move(name));
}

std::shared_ptr<Operation> Scene::FreeUnused() { return Ask(Job::Kind::FreeUnused); }

Scene* Scene::Loaded(std::string_view name) {
    for (Scene* scene : scenes)
        if (!name.empty() && scene->name == name) return scene;
    return nullptr;
}

std::vector<std::string> Scene::LoadedNames() {
    std::vector<std::string> names;
    for (const Scene* scene : scenes)
        if (!scene->name.empty()) names.push_back(scene->name);
    return names;
}

Scene* Scene::Active() {
    if (scenes.empty()) scenes.push_back(new Scene(""));
    return active ? active : scenes.front();
}

void Scene::SetActive(Scene& scene) { active = &scene; }

void Scene::OnLoaded(const Ref<Object>& owner, std::function<void(const std::string&)> listener) {
    listeners.push_back({owner, std::move(listener)});
}

void Scene::Define(std::string name, Builder builder) { builders[std::move(name)] = std::move(builder); }

int SceneCount() { return static_cast<int>(scenes.size()); }

const std::vector<Object*>& RootObjects(int scene) { return SceneWork::RootsOf(*scenes.at(static_cast<std::size_t>(scene))); }

void KeepAcrossScenes(const Ref<Object>& object) {
    if (!object) return;
    if (object->Parent()) throw std::runtime_error("only an object without a parent can outlive its scene: " + object->Path());
    Scene::Active();  // makes the first one
    SceneWork::Move(*object, *scenes.front());
}

// --- Work that waits for its moment in the frame ---

const std::vector<Object*>& SceneWork::RootsOf(const Scene& scene) { return scene.roots; }

void SceneWork::Move(Object& object, Scene& to) {
    if (object.scene == &to) return;
    std::erase(object.scene->roots, &object);
    object.SetScene(&to);
    to.roots.push_back(&object);
}

void SceneWork::Build(const std::string& name) {
    Scene::Builder builder;
    if (const auto found = builders.find(name); found != builders.end()) builder = found->second;
    else if (Scene::findBuilder) builder = Scene::findBuilder(name);
    if (!builder) throw std::runtime_error("there is no scene " + name);
    Scene::Active();
    Scene* scene = new Scene(name);
    scenes.push_back(scene);
    // Its objects are made in it, whatever scene is the active one.
    Scene* before = std::exchange(active, scene);
    try {
        builder(*scene);
    } catch (...) {
        active = before;
        End(*scene);
        throw;
    }
    if (before) active = before;
    for (const Listener& listener : std::vector<Listener>(listeners))
        if (listener.owner) World::Try(listener.owner, [&] { listener.call(name); });
    std::erase_if(listeners, [](const Listener& listener) { return !listener.owner; });
}

void SceneWork::End(Scene& scene) {
    do {  // OnDestroy may create more in it
        for (const Ref<Object>& root : scene.Roots()) Destroy(root);
        Lives::TakeOut();
    } while (!scene.roots.empty());
    Lives::FreeMemory(&scene);
    std::erase(scenes, &scene);
    if (active == &scene) active = scenes.size() > 1 ? scenes[1] : nullptr;
    delete &scene;
}

void SceneWork::Advance() {
    for (Job& job : std::exchange(jobs, {})) {
        try {
            if (job.kind == Job::Kind::Load) Build(job.name);
            else if (job.kind == Job::Kind::Unload) End(*Scene::Loaded(job.name));
            else if (Scene::freeUnusedContent) Scene::freeUnusedContent();
        } catch (const std::exception& error) {
            job.operation->error = error.what();
            World::Try("scene " + job.name, [] { throw; });
        }
        job.operation->progress = 1;
        job.operation->done = true;
    }
}

void SceneWork::EndAll() {
    while (!scenes.empty()) End(*scenes.back());
    active = nullptr;
    jobs.clear();
    listeners.clear();
}

}  // namespace engine
