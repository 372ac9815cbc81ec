#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include "engine/core/Component.h"
#include "engine/core/Entity.h"

namespace engine {

class Scene;

// How an object comes under another.
enum class Attach {
    KeepWorld,  // stays where it is in the world
    KeepLocal,  // keeps its local values, so moves with the new parent's frame
    Zero,       // local position and rotation become zero; local scale stays
};

// A thing in a scene: a name, a place, ordered children and components.
class Object final : public Entity {
public:
    // In the active scene, active, at the origin.
    static Ref<Object> Create(std::string name, const Ref<Object>& parent = nullptr);
    // Outside all scenes: a template, which never runs.
    static Ref<Object> CreateTemplate(std::string name, const Ref<Object>& parent = nullptr);
    // First active object of that name or path in any scene; none when there is none.
    static Ref<Object> FindAnywhere(std::string_view nameOrPath);

    std::string name;
    int layer = 0;  // 0 to 31, see Layers

    // --- Tree. What is destroyed is no longer counted. ---
    Ref<Object> Parent() const;
    Ref<Object> Root() const;                   // itself when it has no parent
    std::vector<Ref<Object>> Children() const;  // a snapshot: loops may destroy
    int ChildCount() const { return static_cast<int>(children.size()); }
    Ref<Object> Child(int index) const;                    // none when out of range
    Ref<Object> Child(std::string_view nameOrPath) const;  // "Panel/Button"; inactive ones too
    Ref<Object> FindDeep(std::string_view name) const;     // at any depth, nearest first; inactive ones too
    bool IsUnder(const Ref<Object>& ancestor) const;       // true for itself
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToLast();
    void SetParent(const Ref<Object>& parent, Attach how = Attach::KeepWorld);
    void DestroyChildren();
    std::string Path() const;  // "Canvas/Panel/Button", for messages

    // --- Activity ---
    bool ActiveSelf() const { return activeSelf; }
    bool Active() const { return activeInTree; }  // itself and all above it
    void SetActive(bool active);
    Scene* GetScene() const { return scene; }  // none for templates

    // --- Components. All searches find those that are switched off, too. Adding to a destroyed object answers none. ---
    template <class T> Ref<T> AddComponent() { return static_cast<T*>(Add(ComponentType::Of<T>())); }
    Ref<Component> AddComponent(const ComponentType& type) { return Add(type); }
    template <class T> Ref<T> GetComponent() const;
    template <class T> std::vector<Ref<T>> GetComponents() const;  // in the order they were added
    template <class T> Ref<T> GetComponentInParent() const;        // itself first, then upwards
    template <class T> Ref<T> GetComponentInChildren() const;      // itself first, then depth first
    template <class T> std::vector<Ref<T>> GetComponentsInChildren(bool inactiveToo = true) const;
    const std::vector<Component*>& Components() const { return components; }

    // --- Place: metres, x right, y up, z forward ---
    glm::vec3 Position() const { return glm::vec3(World()[3]); }
    void SetPosition(const glm::vec3& world);
    glm::quat Rotation() const;
    void SetRotation(const glm::quat& world);
    const glm::vec3& LocalPosition() const { return localPosition; }
    void SetLocalPosition(const glm::vec3& position);
    const glm::quat& LocalRotation() const { return localRotation; }
    void SetLocalRotation(const glm::quat& rotation);
    const glm::vec3& LocalScale() const { return localScale; }
    void SetLocalScale(const glm::vec3& scale);
    void SetLocalScale(float scale) { SetLocalScale(glm::vec3(scale)); }
    glm::vec3 WorldScale() const;
    glm::vec3 EulerAngles() const;  // degrees, 0 to 360: about z, then x, then y
    void SetEulerAngles(const glm::vec3& degrees);
    glm::vec3 LocalEulerAngles() const;
    void SetLocalEulerAngles(const glm::vec3& degrees);
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
    void LookAt(const glm::vec3& world, const glm::vec3& up = {0, 1, 0});  // turns z towards the point; at the point itself: stays
    void Translate(const glm::vec3& offset) { SetPosition(Position() + offset); }
    void Rotate(const glm::vec3& degrees);  // about its own axes
    glm::vec3 TransformPoint(const glm::vec3& local) const;
    glm::vec3 InverseTransformPoint(const glm::vec3& world) const;
    glm::vec3 TransformDirection(const glm::vec3& local) const { return Rotation() * local; }
    const glm::mat4& World() const;
    // Rises whenever the world pose may have changed: what follows it compares, then reads.
    std::uint32_t PoseVersion() const { return poseVersion; }
    bool tellsMoves = false;  // each change of its world pose is told to onMoved
    static inline void (*onMoved)(Object& object) = nullptr;

private:
    friend class Scene;
    friend class CoreAccess;
    friend class SceneWork;

    explicit Object(std::string name);
    ~Object() override;

    Component* Add(const ComponentType& type);
    void Moved();
    void SetActivity(bool parentActive, std::vector<Ref<Component>>& changed);
    void SetScene(Scene* next);
    void Detach();  // from its parent or its scene's roots, with its local place
    std::vector<Object*>& Siblings();

    Object* parent = nullptr;
    std::vector<Object*> children;
    std::vector<Component*> components;
    Scene* scene = nullptr;
    bool activeSelf = true;
    bool activeInTree = false;

    glm::vec3 localPosition{0};
    glm::quat localRotation{1, 0, 0, 0};
    glm::vec3 localScale{1};
    mutable glm::mat4 world{1};
    mutable bool worldKnown = true;
    std::uint32_t poseVersion = 0;
};

// The rotation of such angles in degrees: about z, then x, then y.
glm::quat RotationOf(const glm::vec3& degrees);

// Named layers. Masks have bit 1 << layer.
struct Layers {
    static int Named(std::string_view name);  // -1 for an unknown name
    static void Name(int layer, std::string name);
    static int Mask(std::initializer_list<std::string_view> names);
};

// A copy of a template or a live object with all below it. A live object's copy carries its present
// state, without listeners added at run time. "(Clone)" is added to the name; OnCreate runs inside the call.
Ref<Object> Instantiate(const Ref<Object>& original, const Ref<Object>& parent = nullptr, Attach how = Attach::KeepLocal);
Ref<Object> Instantiate(const Ref<Object>& original, const glm::vec3& position, const glm::quat& rotation,
                        const Ref<Object>& parent = nullptr);
template <class T> Ref<T> Instantiate(const Ref<T>& original, const Ref<Object>& parent = nullptr) {
    return Instantiate(original->object, parent)->template GetComponent<T>();
}

// Gone for every test, count and layout at once; OnDestroy comes at the frame's end.
void Destroy(const Ref<Object>& object);
void Destroy(const Ref<Component>& component);
void Destroy(const Ref<Object>& object, float gameSeconds);
// OnDestroy runs inside this call.
void DestroyAtOnce(const Ref<Object>& object);

// The object, which must have no parent, outlives its scene.
void KeepAcrossScenes(const Ref<Object>& object);

// All live components of a type in all scenes, in the order of creation.
template <class T> std::vector<Ref<T>> FindAll(bool inactiveToo = false);
template <class T> Ref<T> FindAny(bool inactiveToo = false);

}  // namespace engine

#include "engine/core/ObjectSearch.inl"
