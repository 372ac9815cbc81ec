#include "engine/core/Object.h"

#include <array>
#include <cmath>

#include "engine/core/Lives.h"
#include "engine/core/Scene.h"

namespace engine {

Object::Object(std::string name) : name(std::move(name)) {}
Object::~Object() = default;

Ref<Object> Object::Create(std::string name, const Ref<Object>& parent) {
    Object* object = new Object(std::move(name));
    object->SetScene(Scene::Active());
    object->scene->roots.push_back(object);
    object->activeInTree = true;
    if (parent) object->SetParent(parent, Attach::Zero);
    return object;
}

Ref<Object> Object::CreateTemplate(std::string name, const Ref<Object>& parent) {
    Object* object = new Object(std::move(name));
    if (parent) {
        object->parent = parent.Get();
        object->worldKnown = false;
        parent->children.push_back(object);
    }
    return object;
}

Ref<Object> Object::FindAnywhere(std::string_view nameOrPath) {
    const std::size_t slash = nameOrPath.find('/');
    const std::string_view first = nameOrPath.substr(0, slash);
    auto search = [&](auto& self, Object* at) -> Object* {
        if (!at->activeInTree) return nullptr;
        if (at->name == first) {
            if (slash == std::string_view::npos) return at;
            if (Ref<Object> found = at->Child(nameOrPath.substr(slash + 1)); found && found->Active()) return found.Get();
        }
        for (Object* child : at->children)
            if (Object* found = self(self, child)) return found;
        return nullptr;
    };
    for (int scene = 0; scene < SceneCount(); ++scene)
        for (Object* root : RootObjects(scene))
            if (Object* found = search(search, root)) return found;
    return nullptr;
}

// --- Tree ---

Ref<Object> Object::Parent() const { return parent; }

Ref<Object> Object::Root() const {
    const Object* at = this;
    while (at->parent) at = at->parent;
    return const_cast<Object*>(at);
}

std::vector<Ref<Object>> Object::Children() const { return {children.begin(), children.end()}; }

Ref<Object> Object::Child(int index) const {
    return index >= 0 && index < ChildCount() ? children[static_cast<std::size_t>(index)] : nullptr;
}

Ref<Object> Object::Child(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (Object* child : children) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child;
        if (Ref<Object> found = child->Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Ref<Object> Object::FindDeep(std::string_view wanted) const {
    std::vector<const Object*> level{this};
    while (!level.empty()) {
        std::vector<const Object*> next;
        for (const Object* at : level) {
            for (Object* child : at->children) {
                if (child->name == wanted) return child;
                next.push_back(child);
            }
        }
        level = std::move(next);
    }
    return nullptr;
}

bool Object::IsUnder(const Ref<Object>& ancestor) const {
    for (const Object* at = this; at; at = at->parent)
        if (ancestor == at) return true;
    return false;
}

std::vector<Object*>& Object::Siblings() {
    static std::vector<Object*> none;
    if (parent) return parent->children;
    return scene ? scene->roots : none;
}

int Object::SiblingIndex() const {
    const auto& siblings = const_cast<Object*>(this)->Siblings();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    auto at = std::find(siblings.begin(), siblings.end(), this);
    if (at == siblings.end()) return;
    siblings.erase(at);
    const int last = static_cast<int>(siblings.size());
    siblings.insert(siblings.begin() + std::clamp(index, 0, last), this);
    Lives::TreeChanged(*this);
}

void Object::MoveToLast() { SetSiblingIndex(static_cast<int>(Siblings().size())); }

void Object::Detach() {
    Lives::TreeChanged(*this);
    auto& siblings = Siblings();
    std::erase(siblings, this);
    parent = nullptr;
}

void Object::SetParent(const Ref<Object>& next, Attach how) {
    if (!IsAlive() || (next.IsSet() && !next)) return;
    if (next && next->IsUnder(this)) throw std::runtime_error("an object can't come under itself: " + Path());
    if (parent == next.Get() && how == Attach::KeepLocal) return;

    const glm::vec3 position = Position();
    const glm::quat rotation = Rotation();
    const glm::vec3 scale = WorldScale();
    if (parent != next.Get()) {
        Detach();
        parent = next.Get();
        if (parent && parent->scene != scene) SetScene(parent->scene);
        Siblings().push_back(this);
        Lives::TreeChanged(*this);
    }
    if (how == Attach::KeepWorld) {
        const glm::vec3 outer = parent ? parent->WorldScale() : glm::vec3(1);
        for (int axis = 0; axis < 3; ++axis) localScale[axis] = outer[axis] != 0 ? scale[axis] / outer[axis] : scale[axis];
        localRotation = parent ? glm::inverse(parent->Rotation()) * rotation : rotation;
        localPosition = parent ? parent->InverseTransformPoint(position) : position;
    } else if (how == Attach::Zero) {
        localPosition = glm::vec3(0);
        localRotation = glm::quat(1, 0, 0, 0);
    }
    Moved();
    Lives::Activate(*this, !parent || parent->activeInTree);
}

void Object::DestroyChildren() {
    for (const Ref<Object>& child : Children()) Destroy(child);
}

std::string Object::Path() const { return parent ? parent->Path() + "/" + name : name; }

void Object::SetScene(Scene* next) {
    scene = next;
    for (Object* child : children) child->SetScene(next);
}

// --- Activity ---

void Object::SetActive(bool active) {
    if (!IsAlive() || activeSelf == active) return;
    activeSelf = active;
    Lives::TreeChanged(*this);
    if (scene) Lives::Activate(*this, !parent || parent->activeInTree);
}

void Object::SetActivity(bool parentActive, std::vector<Ref<Component>>& changed) {
    const bool next = parentActive && activeSelf;
    if (next == activeInTree) return;
    activeInTree = next;
    for (Component* component : components) changed.push_back(component);
    for (Object* child : children) child->SetActivity(next, changed);
}

// --- Components ---

Component* Object::Add(const ComponentType& type) {
    if (!type.make) throw std::runtime_error("an abstract component can't be added: " + type.name);
    if (!IsAlive()) return nullptr;
    Component* component = type.make();
    component->type = &type;
    component->object = this;
    components.push_back(component);
    if (scene) Lives::Begin({component});
    return component;
}

// --- Place ---

void Object::Moved() {
    if (tellsMoves) onMoved(*this);
    ++poseVersion;
    if (!worldKnown && children.empty()) return;
    worldKnown = false;
    for (Object* child : children) child->Moved();
}

const glm::mat4& Object::World() const {
    if (worldKnown) return world;
    glm::mat4 local = glm::mat4_cast(localRotation);
    local[0] *= localScale.x;
    local[1] *= localScale.y;
    local[2] *= localScale.z;
    local[3] = glm::vec4(localPosition, 1);
    world = parent ? parent->World() * local : local;
    worldKnown = true;
    return world;
}

void Object::SetLocalPosition(const glm::vec3& position) {
    if (localPosition == position) return;
    localPosition = position;
    Moved();
}

void Object::SetLocalRotation(const glm::quat& rotation) {
    localRotation = glm::normalize(rotation);
    Moved();
}

void Object::SetLocalScale(const glm::vec3& scale) {
    if (localScale == scale) return;
    localScale = scale;
    Moved();
}

void Object::SetPosition(const glm::vec3& position) { SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position); }

glm::quat Object::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }

void Object::SetRotation(const glm::quat& rotation) { SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation); }

glm::vec3 Object::WorldScale() const { return parent ? parent->WorldScale() * localScale : localScale; }

glm::quat RotationOf(const glm::vec3& degrees) {
    const glm::vec3 angles = glm::radians(degrees);
    return glm::angleAxis(angles.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angles.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(angles.z, glm::vec3(0, 0, 1));
}

namespace {
float Positive(float degrees) {
    const float turned = std::fmod(degrees, 360.f);
    return turned < 0 ? turned + 360.f : turned;
}

glm::vec3 ToEuler(const glm::quat& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    const float sine = std::clamp(-m[2][1], -1.f, 1.f);
    float x = std::asin(sine), y, z;
    if (std::abs(sine) < 0.999999f) {
        y = std::atan2(m[2][0], m[2][2]);
        z = std::atan2(m[0][1], m[1][1]);
    } else {  // straight up or down: all the turn goes to y
        y = std::atan2(-m[0][2], m[0][0]);
        z = 0;
    }
    const glm::vec3 degrees = glm::degrees(glm::vec3(x, y, z));
    return {Positive(degrees.x), Positive(degrees.y), Positive(degrees.z)};
}
}  // namespace

glm::vec3 Object::EulerAngles() const { return ToEuler(Rotation()); }
void Object::SetEulerAngles(const glm::vec3& degrees) { SetRotation(RotationOf(degrees)); }
glm::vec3 Object::LocalEulerAngles() const { return ToEuler(localRotation); }
void Object::SetLocalEulerAngles(const glm::vec3& degrees) { SetLocalRotation(RotationOf(degrees)); }
void Object::Rotate(const glm::vec3& degrees) { SetLocalRotation(localRotation * RotationOf(degrees)); }

void Object::LookAt(const glm::vec3& target, const glm::vec3& up) {
    const glm::vec3 way = target - Position();
    if (glm::dot(way, way) < 1e-12f) return;
    const glm::vec3 forward = glm::normalize(way);
    glm::vec3 right = glm::cross(up, forward);
    if (glm::dot(right, right) < 1e-8f) right = Right();
    right = glm::normalize(right);
    SetRotation(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

glm::vec3 Object::TransformPoint(const glm::vec3& local) const { return glm::vec3(World() * glm::vec4(local, 1)); }

glm::vec3 Object::InverseTransformPoint(const glm::vec3& point) const {
    const glm::mat4& pose = World();
    if (std::abs(glm::determinant(glm::mat3(pose))) > 1e-20f) return glm::vec3(glm::inverse(pose) * glm::vec4(point, 1));
    return glm::inverse(Rotation()) * (point - Position());  // flat or shrunk to nothing: without its scale
}

// --- Layers ---

namespace {
std::array<std::string, 32>& LayerNames() {
    static std::array<std::string, 32> names{"Default", "TransparentFX", "IgnoreRaycast", "", "Water", "UI"};
    return names;
}
}  // namespace

int Layers::Named(std::string_view name) {
    const auto& names = LayerNames();
    const auto found = std::find(names.begin(), names.end(), name);
    return found == names.end() || name.empty() ? -1 : static_cast<int>(found - names.begin());
}

void Layers::Name(int layer, std::string name) { LayerNames().at(static_cast<std::size_t>(layer)) = std::move(name); }

int Layers::Mask(std::initializer_list<std::string_view> names) {
    int mask = 0;
    for (std::string_view name : names)
        if (const int layer = Named(name); layer >= 0) mask |= static_cast<int>(1u << layer);
    return mask;
}

}  // namespace engine
