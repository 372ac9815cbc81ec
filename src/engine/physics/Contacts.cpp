#include "engine/physics/Contacts.h"

#include <algorithm>

#include "engine/navigation/Agent.h"
#include "engine/physics/Body.h"
#include "engine/physics/Simulation.h"
#include "engine/physics/Space.h"

namespace engine {

namespace {
// Bodies rest on what carries them a little above or below: these keep the contact steady.
constexpr float REST_ENTER = 0.005f, REST_STAY = 0.02f;  // metres

std::vector<std::shared_ptr<Contact>> contacts;
std::uint64_t lookNumber = 0;

enum class Moment { Enter, Stay, Exit };

void Tell(Component& component, Moment moment, bool trigger, Collider& other) {
    if (moment == Moment::Enter) trigger ? component.OnTriggerEnter(other) : component.OnCollisionEnter(other);
    else if (moment == Moment::Stay) trigger ? component.OnTriggerStay(other) : component.OnCollisionStay(other);
    else trigger ? component.OnTriggerExit(other) : component.OnCollisionExit(other);
}

void TellObject(const Ref<Object>& object, Moment moment, bool trigger, Collider& other) {
    if (!object || (moment != Moment::Exit && !object->Active())) return;
    for (Component* component : std::vector<Component*>(object->Components()))  // memory goes at the frame's end at the earliest
        if (component->IsAlive()) World::Try(object, [&] { Tell(*component, moment, trigger, other); });
}

void TellSide(Contact::Side& side, const Contact::Side& other, Moment moment, bool trigger) {
    TellObject(side.collider->object, moment, trigger, *other.collider);
    if (side.bodyObject.IsSet()) TellObject(side.bodyObject, moment, trigger, *other.collider);
}

void TellExit(Contact& contact) {
    for (int i = 0; i < 2; ++i)
        if (std::exchange(contact.sides[i].told, false)) TellSide(contact.sides[i], contact.sides[1 - i], Moment::Exit, contact.trigger);
}

void End(const std::shared_ptr<Contact>& contact) {
    if (std::exchange(contact->over, true)) return;
    for (const Contact::Side& side : contact->sides)
        if (side.collider->proxy) std::erase(side.collider->proxy->contacts, contact);
    if (!contact->telling) TellExit(*contact);
}

// Everyone hears of an enter, even when the first who did switched off the other's collider; the exit follows then.
void TellEnter(Contact& contact) {
    if (contact.silent) return;
    contact.telling = true;
    for (int i = 0; i < 2; ++i) {
        const Ref<Object>& object = contact.sides[i].collider->object;
        if (!object || !object->Active()) continue;
        contact.sides[i].told = true;
        TellSide(contact.sides[i], contact.sides[1 - i], Moment::Enter, contact.trigger);
    }
    contact.telling = false;
    if (contact.over) TellExit(contact);
}

// What moves a collider; none for fixed ones.
Ref<Object> MoverOf(const Collider& collider, const Ref<Body>& body) {
    if (body) return body->object;
    const Ref<Agent> agent = collider.object->GetComponentInParent<Agent>();
    return agent ? agent->object : nullptr;
}

// A contact that begins, unless the two have nothing to do with each other.
std::shared_ptr<Contact> Begin(Space::Proxy& a, Space::Proxy& b) {
    if (a.number > b.number) return Begin(b, a);  // the older one hears first
    const bool trigger = a.collider->IsTrigger() || b.collider->IsTrigger();
    if (!trigger && !Simulation::AnyMoving()) return nullptr;
    const Ref<Body> bodyA = a.collider->AttachedBody(), bodyB = b.collider->AttachedBody();
    if (!trigger && !(bodyA && !bodyA->kinematic) && !(bodyB && !bodyB->kinematic)) return nullptr;

    auto contact = std::make_shared<Contact>();
    contact->trigger = trigger;
    contact->silent = MoverOf(*a.collider, bodyA) == MoverOf(*b.collider, bodyB);
    contact->sides[0].collider = a.collider;
    contact->sides[1].collider = b.collider;
    if (bodyA && bodyA->object != a.collider->object) contact->sides[0].bodyObject = bodyA->object;
    if (bodyB && bodyB->object != b.collider->object) contact->sides[1].bodyObject = bodyB->object;
    a.contacts.push_back(contact);
    b.contacts.push_back(contact);
    return contact;
}

std::shared_ptr<Contact> Between(const Space::Proxy& a, const Space::Proxy& b) {
    const Space::Proxy& fewer = a.contacts.size() <= b.contacts.size() ? a : b;
    const Collider* other = &fewer == &a ? b.collider : a.collider;
    for (const auto& contact : fewer.contacts)
        if (contact->sides[0].collider == other || contact->sides[1].collider == other) return contact;
    return nullptr;
}

// Compares whom a collider touches now with whom it touched before.
void Look(Space::Proxy& at, std::vector<std::shared_ptr<Contact>>& begun, std::vector<std::shared_ptr<Contact>>& ended) {
    static std::vector<Space::Proxy*> near;
    near.clear();
    ++lookNumber;
    Space::Near(at.shape.center, at.shape.Reach() + glm::vec3(REST_STAY), near);
    if (near.size() > 2) std::sort(near.begin(), near.end(), [](auto* a, auto* b) { return a->number < b->number; });
    for (Space::Proxy* other : near) {
        if (other == &at || !other->started || !other->collider->IsAlive() || !Space::Meet(at.layer, other->layer)) continue;
        const bool trigger = at.collider->IsTrigger() || other->collider->IsTrigger();
        std::shared_ptr<Contact> contact = Between(at, *other);
        if (contact && contact->trigger != trigger) continue;  // ends now; the new kind begins with the next step
        if (!Touch(at.shape, other->shape, trigger ? 0 : contact ? REST_STAY : REST_ENTER)) continue;
        if (!contact) {
            contact = Begin(at, *other);
            if (!contact) continue;
            begun.push_back(contact);
        }
        contact->seen = lookNumber;
    }
    for (const auto& contact : at.contacts) {
        if (contact->seen == lookNumber) continue;
        ended.push_back(contact);
        if (!contact->Dead() && contact->trigger != (contact->sides[0].collider->IsTrigger() || contact->sides[1].collider->IsTrigger()))
            at.changed = true;
    }
}

void Step() { Contacts::Step(); }
const FrameHook contactsHook(Stage::Physics, 20, &Step);
const FrameHook forget(Stage::Shutdown, 0, [] { contacts.clear(); });
}  // namespace

void Contacts::Step() {
    Space::Refresh();
    static std::vector<Space::Proxy*> changed;
    changed.clear();
    for (Space::Proxy* proxy : Space::All()) {
        const int layer = proxy->collider->object->layer;
        if (layer != proxy->layer) proxy->changed = true;
        proxy->layer = layer;
        if (proxy->changed && proxy->started && proxy->collider->IsAlive()) changed.push_back(proxy);
    }
    std::sort(changed.begin(), changed.end(), [](auto* a, auto* b) { return a->number < b->number; });

    std::vector<std::shared_ptr<Contact>> begun, ended;
    for (Space::Proxy* proxy : changed) proxy->changed = false;
    for (Space::Proxy* proxy : changed) Look(*proxy, begun, ended);
    for (const auto& contact : contacts)
        if (!contact->over && contact->Dead()) ended.push_back(contact);

    // From here on anything may be switched off or destroyed.
    for (const auto& contact : ended) End(contact);
    std::erase_if(contacts, [](const auto& contact) { return contact->over; });
    const std::vector<std::shared_ptr<Contact>> staying = contacts;
    contacts.insert(contacts.end(), begun.begin(), begun.end());
    for (const auto& contact : begun)
        if (!contact->over) TellEnter(*contact);
    for (const auto& contact : staying)
        for (int i = 0; i < 2; ++i)
            if (!contact->over && contact->sides[i].told)
                TellSide(contact->sides[i], contact->sides[1 - i], Moment::Stay, contact->trigger);
}

void Contacts::EndAll(Collider& collider) {
    if (!collider.proxy) return;
    for (const auto& contact : std::vector(collider.proxy->contacts)) End(contact);
}

}  // namespace engine
