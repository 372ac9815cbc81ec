#include "services/Database.h"

namespace services {

using engine::Value;

Snapshot::Snapshot(std::string key, Value value)
    : key(std::move(key)), whole(std::make_shared<const Value>(std::move(value))), value(whole.get()) {}

const Value& Snapshot::Get() const {
    static const Value NOTHING;
    return value ? *value : NOTHING;
}

std::vector<Snapshot> Snapshot::Children() const {
    std::vector<Snapshot> children;
    auto add = [&](std::string name, const Value& child) {
        if (child.IsNull()) return;
        Snapshot& added = children.emplace_back();
        added.key = std::move(name);
        added.whole = whole;
        added.value = &child;
    };
    if (Get().IsObject()) {
        for (const auto& [name, child] : Get().Fields()) add(name, child);
    } else if (Get().IsArray()) {
        for (std::size_t i = 0; i < Get().Items().size(); ++i) add(std::to_string(i), Get().Items()[i]);
    }
    return children;
}

Snapshot Snapshot::Child(std::string_view path) const {
    const std::size_t slash = std::min(path.find('/'), path.size());
    if (slash == 0 && !path.empty()) return Child(path.substr(1));
    const std::string name(path.substr(0, slash));
    Snapshot found;
    found.key = name;
    for (const Snapshot& child : Children())
        if (child.key == name) found = child;
    return slash == path.size() ? found : found.Child(path.substr(slash + 1));
}

}  // namespace services
