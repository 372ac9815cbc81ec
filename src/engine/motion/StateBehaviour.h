#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/records/Fields.h"

namespace engine {

class Animator;

// What an animator tells of a state that it is in.
struct StateInfo {
    std::string_view name;
    float time = 0;    // in plays of its clip: 1 after the first, and on
    float length = 0;  // seconds of one play at the present speed
    int layer = 0;
};

// Something that happens in a state of an animator. Each animator has its own copy of those that its controller
// authors; what is described is authored. Its source file says `REGISTER(CastBehaviour);`.
class StateBehaviour {
public:
    virtual ~StateBehaviour() = default;

    virtual void OnEnter(Animator&, const StateInfo&) {}
    virtual void OnUpdate(Animator&, const StateInfo&) {}  // every frame in the state, from the one after OnEnter
    virtual void OnExit(Animator&, const StateInfo&) {}    // before the next state's OnEnter
    virtual void Describe(Fields&) {}

    void Remove() { removed = true; }  // hears nothing more, until the animator gets another controller
    bool Removed() const { return removed; }

    struct Maker {
        std::shared_ptr<StateBehaviour> (*make)();
        std::shared_ptr<StateBehaviour> (*copy)(const StateBehaviour&);
    };
    static const Maker* Named(std::string_view name);                      // none for an unknown name
    static std::shared_ptr<StateBehaviour> MakeFor(const Value& written);  // of the kind that its "behaviour" names
    std::shared_ptr<StateBehaviour> Copy() const { return maker->copy(*this); }
    static bool Enter(std::string name, Maker maker);  // for RegisterClass

private:
    const Maker* maker = nullptr;
    bool removed = false;
};

template <std::derived_from<StateBehaviour> T> bool RegisterClass(const char* name) {
    const auto make = [] { return std::shared_ptr<StateBehaviour>(static_cast<StateBehaviour*>(new T())); };
    const auto copy = [](const StateBehaviour& other) {
        return std::shared_ptr<StateBehaviour>(static_cast<StateBehaviour*>(new T(static_cast<const T&>(other))));
    };
    return StateBehaviour::Enter(name, {make, copy});
}

}  // namespace engine
