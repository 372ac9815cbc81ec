#include "engine/core/Copies.h"

#include <stdexcept>

#include "engine/core/CoreAccess.h"
#include "engine/core/Lives.h"
#include "engine/records/FieldStore.h"

namespace engine {

namespace {
using A = CoreAccess;

// For the few fields that are copied by way of a Value: links within the tree lead to the copies.
class CopyLinks : public Fields::Links {
public:
    Ref<Entity> Resolve(const Value& link) override {
        if (!link.IsEntity() || !link.EntityRef()) return nullptr;
        Entity* copy = link.EntityRef()->identity->copy;
        return copy ? Ref<Entity>(copy) : link.EntityRef();
    }
    Ref<Entity> Unwritten(const std::string&) override { return nullptr; }
    std::vector<Ref<Entity>> UnwrittenList(const std::string&) override { return {}; }
    Value Write(const Ref<Entity>& target) override { return Value(target); }
    std::shared_ptr<Asset> FindAsset(const std::string&, const std::type_info&) override { return nullptr; }
};

using Pairs = std::vector<std::pair<Component*, Component*>>;

void CopyShape(Object& from, Object& to, Pairs& pairs) {
    from.identity->copy = &to;
    A::CopyPlace(from, to);
    for (Component* component : A::ComponentsOf(from)) {
        Component* copy = to.AddComponent(component->Type()).Get();
        component->identity->copy = copy;
        pairs.emplace_back(component, copy);
    }
    for (Object* child : A::ChildrenOf(from)) CopyShape(*child, *Object::CreateTemplate(child->name, &to), pairs);
}

void ForgetCopies(Object& tree) {
    tree.identity->copy = nullptr;
    for (Component* component : A::ComponentsOf(tree)) component->identity->copy = nullptr;
    for (Object* child : A::ChildrenOf(tree)) ForgetCopies(*child);
}

void ComponentsOfTree(Object& tree, std::vector<Ref<Component>>& components) {
    for (Component* component : A::ComponentsOf(tree)) components.push_back(component);
    for (Object* child : A::ChildrenOf(tree)) ComponentsOfTree(*child, components);
}
}  // namespace

Ref<Object> Copies::Make(const Ref<Object>& original, std::string name, const Ref<Object>& parent) {
    if (!original) throw std::runtime_error("there is nothing to copy");
    Ref<Object> copy = Object::CreateTemplate(std::move(name), parent);
    struct Cleanup {
        Object& tree;
        ~Cleanup() { ForgetCopies(tree); }
    } cleanup{*original};
    Pairs pairs;
    CopyShape(*original, *copy, pairs);
    static FieldStore fields;  // its memory serves all copies
    CopyLinks links;
    for (auto [from, to] : pairs) {
        fields.Clear();
        Fields storer = Fields::Storer(fields, &links);
        from->Describe(storer);
        Fields restorer = Fields::Restorer(fields, &links);
        to->Describe(restorer);
    }
    fields.Clear();
    return copy;
}

void Copies::Discard(const Ref<Object>& tree) {
    if (!tree) return;
    for (const Ref<Object>& child : tree->Children()) Discard(child);
    A::Free(tree.Get());
}

void Copies::BringToLife(const std::vector<Ref<Object>>& trees, Scene& scene) {
    std::vector<Ref<Component>> components;
    for (const Ref<Object>& tree : trees) {
        A::EnterScene(*tree, scene);
        ComponentsOfTree(*tree, components);
    }
    for (const Ref<Object>& tree : trees) Lives::Activate(*tree, true);
    Lives::Begin(components);
}

namespace {
Ref<Object> CopyAlive(const Ref<Object>& original, const Ref<Object>& parent, Attach how, const glm::vec3* position = nullptr,
                      const glm::quat* rotation = nullptr) {
    Ref<Object> copy = Copies::Make(original, original.IsSet() ? original->name + "(Clone)" : std::string());
    // Placed before anything in it is created, so that OnCreate sees the final pose.
    A::EnterScene(*copy, parent && parent->GetScene() ? *parent->GetScene() : *Scene::Active());
    if (parent) copy->SetParent(parent, how);
    if (position) copy->SetPosition(*position);
    if (rotation) copy->SetRotation(*rotation);
    std::vector<Ref<Component>> components;
    ComponentsOfTree(*copy, components);
    Lives::Activate(*copy, !parent || parent->Active());
    Lives::Begin(components);
    return copy;
}
}  // namespace

Ref<Object> Instantiate(const Ref<Object>& original, const Ref<Object>& parent, Attach how) { return CopyAlive(original, parent, how); }

Ref<Object> Instantiate(const Ref<Object>& original, const glm::vec3& position, const glm::quat& rotation, const Ref<Object>& parent) {
    return CopyAlive(original, parent, Attach::KeepLocal, &position, &rotation);
}

}  // namespace engine
