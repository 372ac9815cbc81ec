#include "game/shell/parts/TransformDeepChildExtension.h"

#include <deque>

namespace game {

template <class F> static Ref<Object> FindNearest(const Ref<Object>& start, const F& matches) {
    std::deque<Ref<Object>> open{start};
    while (!open.empty()) {
        const Ref<Object> next = open.front();
        open.pop_front();
        if (!next) continue;
        if (matches(next->name)) return next;
        for (const Ref<Object>& child : next->Children()) open.push_back(child);
    }
    return nullptr;
}

Ref<Object> FindDeepChild(const Ref<Object>& aParent, std::string_view aName) {
    return FindNearest(aParent, [&](const std::string& name) { return name == aName; });
}

Ref<Object> FindDeepChildContainName(const Ref<Object>& aParent, std::string_view aName) {
    return FindNearest(aParent, [&](const std::string& name) { return name.find(aName) != std::string::npos; });
}

}  // namespace game
