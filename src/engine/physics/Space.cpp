/*
 * Keeps the colliders that are switched on in a bounding volume tree, so that those near a box or
 * a line are found without looking at the rest. A move or change just puts the proxy on a stale
 * list; Refresh, which both searches call first, takes the new shapes. Leaves are somewhat larger
 * than their shapes, so small moves leave the tree alone. The searches give candidates by bounding
 * volume, which still need an exact test.
 */
#include "engine/physics/Space.h"

#include <algorithm>
#include <unordered_map>

namespace engine {

namespace {
constexpr float SLACK = 0.15f;  // metres that a collider may move before the tree changes

// `stack` is working memory that Near uses again and again, so two searches must not run at once.
struct Places {
    btDbvt tree;
    std::vector<Space::Proxy*> all;
    std::vector<Space::Proxy*> stale;
    std::unordered_map<const Object*, std::vector<Space::Proxy*>> byObject;
    btAlignedObjectArray<const btDbvtNode*> stack;
};
Places& P() {
    static Places places;
    return places;
}

btDbvtVolume VolumeOf(const Shape& shape, float slack) {
    return btDbvtVolume::FromCE(Bt(shape.center), Bt(shape.Reach() + glm::vec3(slack)));
}

void MarkStale(Space::Proxy& proxy) {
    // The flag keeps a proxy from being listed twice.
    if (std::exchange(proxy.stale, true)) return;
    P().stale.push_back(&proxy);
}

// Told once after each refresh; the next one switches it on again.
void Moved(Object& object) {
    object.tellsMoves = false;
    const auto found = P().byObject.find(&object);
    if (found == P().byObject.end()) return;
    for (Space::Proxy* proxy : found->second) MarkStale(*proxy);
}

struct Collector : btDbvt::ICollide {
    std::vector<Space::Proxy*>& found;
    explicit Collector(std::vector<Space::Proxy*>& found) : found(found) {}
    void Process(const btDbvtNode* leaf) override { found.push_back(static_cast<Space::Proxy*>(leaf->data)); }
};
}  // namespace

void Space::Add(Collider& collider) {
    // A second Add changes nothing, as Remove does without a proxy.
    if (collider.proxy) return;
    Object::onMoved = &Moved;
    auto* proxy = new Proxy;
    proxy->collider = &collider;
    proxy->number = collider.identity->number;
    proxy->shape = collider.WorldShape();
    btDbvtVolume volume = VolumeOf(proxy->shape, SLACK);
    proxy->leaf = P().tree.insert(volume, proxy);
    proxy->layer = collider.object->layer;
    collider.proxy = proxy;
    P().all.push_back(proxy);
    P().byObject[&*collider.object].push_back(proxy);
    collider.object->tellsMoves = true;
}

void Space::Remove(Collider& collider) {
    Proxy* proxy = std::exchange(collider.proxy, nullptr);
    if (!proxy) return;
    Places& places = P();
    places.tree.remove(proxy->leaf);
    std::erase(places.all, proxy);
    // Otherwise the next Refresh would use a deleted proxy.
    if (proxy->stale) std::erase(places.stale, proxy);
    const Object& object = *collider.object;  // which may be destroyed, but still stands
    const auto found = places.byObject.find(&object);
    std::erase(found->second, proxy);
    // An empty entry would outlive its object, whose address a new one may get.
    if (found->second.empty()) places.byObject.erase(found);
    delete proxy;
}

void Space::Changed(Collider& collider) {
    if (collider.proxy) MarkStale(*collider.proxy);
}

void Space::Refresh() {
    // The list is emptied before the work, so marks made meanwhile wait for the next Refresh.
    for (Proxy* proxy : std::exchange(P().stale, {})) {
        proxy->stale = false;
        proxy->changed = true;
        proxy->shape = proxy->collider->WorldShape();
        btDbvtVolume volume = VolumeOf(proxy->shape, 0);
        // The bare shape is held against the leaf with its slack: a collider 0.1 m from where its
        // leaf was fitted keeps it, at 0.2 m the leaf is fitted anew. Moves add up, as the leaf
        // stays behind.
        if (!proxy->leaf->volume.Contain(volume)) {
            volume = VolumeOf(proxy->shape, SLACK);
            P().tree.update(proxy->leaf, volume);
        }
        proxy->collider->object->tellsMoves = true;
        // Simulation compares this to see whether a solid part is out of date.
        ++proxy->version;
    }
}

// Adds to `found` without clearing it first.
void Space::Near(const glm::vec3& center, const glm::vec3& reach, std::vector<Proxy*>& found) {
    Refresh();
    Collector collector(found);
    P().tree.collideTVNoStackAlloc(P().tree.m_root, btDbvtVolume::FromCE(Bt(center), Bt(reach)), P().stack, collector);
}

void Space::Along(const glm::vec3& from, const glm::vec3& to, std::vector<Proxy*>& found) {
    Refresh();
    Collector collector(found);
    btDbvt::rayTest(P().tree.m_root, Bt(from), Bt(to), collector);
}

const std::vector<Space::Proxy*>& Space::All() { return P().all; }

}  // namespace engine
