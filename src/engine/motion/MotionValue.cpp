#include "engine/motion/MotionValue.h"

namespace engine {

namespace {
std::vector<const MotionValue*>& All() {
    static std::vector<const MotionValue*> all;
    return all;
}
}  // namespace

// They live as long as the process: statics of the components' source files.
MotionValue::MotionValue(std::string name, int numbers, Test test, Get get, Set set)
    : name(std::move(name)), numbers(numbers), test(test), get(std::move(get)), set(std::move(set)) {
    All().push_back(this);
}

std::optional<MotionValue::Access> MotionValue::Find(const Ref<Entity>& target, std::string_view name) {
    if (!target) return std::nullopt;
    const Ref<Component> one = target.As<Component>();
    const std::vector<Component*> components = one ? std::vector<Component*>{one.Get()} : target.As<Object>()->Components();
    for (Component* component : components)
        for (const MotionValue* value : All())
            if (value->name == name && value->test(*component)) return Access{component, value};
    return std::nullopt;
}

}  // namespace engine
