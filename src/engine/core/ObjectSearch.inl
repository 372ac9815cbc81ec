// Searches for components by type; part of Object.h.
#pragma once

namespace engine {

const std::vector<Object*>& RootObjects(int sceneIndex);
int SceneCount();

template <class T> Ref<T> Object::GetComponent() const {
    for (Component* component : components)
        if (T* found = dynamic_cast<T*>(component)) return found;
    return nullptr;
}

template <class T> std::vector<Ref<T>> Object::GetComponents() const {
    std::vector<Ref<T>> found;
    for (Component* component : components)
        if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
    return found;
}

template <class T> Ref<T> Object::GetComponentInParent() const {
    for (const Object* at = this; at; at = at->parent)
        if (Ref<T> found = at->GetComponent<T>()) return found;
    return nullptr;
}

template <class T> Ref<T> Object::GetComponentInChildren() const {
    if (Ref<T> found = GetComponent<T>()) return found;
    for (const Object* child : children)
        if (Ref<T> found = child->GetComponentInChildren<T>()) return found;
    return nullptr;
}

template <class T> std::vector<Ref<T>> Object::GetComponentsInChildren(bool inactiveToo) const {
    std::vector<Ref<T>> found;
    auto visit = [&](auto& self, const Object& at) -> void {
        if (!inactiveToo && !at.Active()) return;
        for (Component* component : at.components)
            if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
        for (const Object* child : at.children) self(self, *child);
    };
    visit(visit, *this);
    return found;
}

template <class T> Ref<T> Component::GetComponent() const { return object->GetComponent<T>(); }
template <class T> Ref<T> Component::GetComponentInParent() const { return object->GetComponentInParent<T>(); }
template <class T> Ref<T> Component::GetComponentInChildren() const { return object->GetComponentInChildren<T>(); }

template <class T> std::vector<Ref<T>> FindAll(bool inactiveToo) {
    std::vector<Ref<T>> found;
    for (int scene = 0; scene < SceneCount(); ++scene)
        for (const Object* root : RootObjects(scene))
            for (Ref<T>& match : root->GetComponentsInChildren<T>(inactiveToo)) found.push_back(std::move(match));
    std::sort(found.begin(), found.end());
    return found;
}

template <class T> Ref<T> FindAny(bool inactiveToo) {
    std::vector<Ref<T>> found = FindAll<T>(inactiveToo);
    return found.empty() ? nullptr : found.front();
}

}  // namespace engine
