#include "services/server/Rights.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/text/Texts.h"
#include "services/server/Tree.h"

namespace services {

using engine::Value;

namespace {
constexpr std::int64_t LARGEST = 64 << 10;  // bytes of one write, where no rule says otherwise

// Whoever reads a list of digits has more to do with it than its text tells.
std::int64_t SizeOf(const Value& value) {
    constexpr std::int64_t LEAST = 16;  // bytes for each value within a list or a map
    if (value.IsNull() || value.IsText()) return static_cast<std::int64_t>(value.IsNull() ? 0 : value.Text().size());
    return std::max(static_cast<std::int64_t>(value.ToJson().size()), ValuesIn(value) * LEAST);
}

bool IsRaised(const Value& before, const Value& after) {
    return before.IsNull() || (before.IsNumber() && before.Fraction() <= after.Fraction());
}
}  // namespace

std::int64_t ValuesIn(const Value& value) {
    std::int64_t count = 1;
    if (value.IsObject())
        for (const auto& [name, member] : value.Fields()) count += ValuesIn(member);
    if (value.IsArray())
        for (const Value& item : value.Items()) count += ValuesIn(item);
    return count;
}

Rights::Rights(const Value& written) {
    auto whoOf = [](const Value& text) {
        if (text.IsNull()) return Who::Operators;
        if (const auto who = engine::ValueNamed<Who>(text.Text())) return *who;
        throw std::runtime_error("rights.json: nobody is called \"" + text.Text() + "\"");
    };
    for (const auto& [path, rights] : written.Fields()) {
        const std::int64_t largest = rights["largest"].IsWhole() ? rights["largest"].Whole() : LARGEST;
        const std::int64_t most = rights["most"].IsWhole() ? rights["most"].Whole() : 0;
        rules.push_back({engine::Split(path, '/'), whoOf(rights["read"]), whoOf(rights["write"]), rights["single"] == Value(true),
                         most > 0 ? std::min(largest, most) : largest, most});
    }
}

bool Rights::Matches(const Rule& rule, const std::vector<std::string>& path, const Caller& caller) {
    if (path.size() < rule.parts.size()) return false;
    for (std::size_t i = 0; i < rule.parts.size(); ++i) {
        const std::string& part = rule.parts[i];
        const bool isOwn = part.find("$me") != std::string::npos;
        if (isOwn && caller.id.empty()) return false;
        if (part == "#" ? !engine::ParseInt(path[i])
                        : part != "*" && (isOwn ? engine::ReplaceAll(part, "$me", caller.id) : part) != path[i])
            return false;
    }
    return true;
}

std::string Rights::NodeOf(const Rule& rule, const std::vector<std::string>& path) {
    std::string node = path.front();
    for (std::size_t i = 1; i < rule.parts.size(); ++i) node += "/" + path[i];
    return node;
}

bool Rights::MayRead(const Caller& caller, const std::string& path) const {
    if (caller.isOperator) return true;
    const std::vector<std::string> parts = engine::Split(path, '/');
    return std::any_of(rules.begin(), rules.end(), [&](const Rule& rule) {
        return (rule.read == Who::Anyone || (rule.read == Who::Players && !caller.id.empty())) && Matches(rule, parts, caller);
    });
}

bool Rights::MayWrite(const Caller& caller, const std::string& path, const Value& value, Tree& tree) const {
    if (caller.isOperator) return true;
    const std::vector<std::string> parts = engine::Split(path, '/');
    return std::any_of(rules.begin(), rules.end(), [&](const Rule& rule) {
        if (!Matches(rule, parts, caller) || (rule.isSingle && parts.size() != rule.parts.size())) return false;
        if (SizeOf(value) + std::ssize(path) > rule.largest || !Allows(rule.write, caller, path, value, tree)) return false;
        return !tree.HasValueAbove(NodeOf(rule, parts));  // it is somebody else's, and a write would remove it
    });
}

// Reads each node once, however much was written below it. What is written as a whole, MayWrite has measured.
bool Rights::HaveRoom(const Caller& caller, const Changes& written, Tree& tree) const {
    if (caller.isOperator) return true;
    std::set<std::string> nodes;
    for (const auto& [path, value] : written) {
        const std::vector<std::string> parts = engine::Split(path, '/');
        for (const Rule& rule : rules) {
            if (rule.most == 0 || parts.size() == rule.parts.size() || !Matches(rule, parts, caller)) continue;
            const auto [node, isNew] = nodes.insert(NodeOf(rule, parts));
            if (isNew && SizeOf(tree.Read(*node)) > rule.most) return false;
        }
    }
    return true;
}

std::vector<std::string> Rights::OwnNodes(const std::string& id, Tree& tree) const {
    std::vector<std::string> nodes;
    for (const Rule& rule : rules) {
        if ((rule.write != Who::Players && rule.write != Who::Device) || rule.parts.front() == "Files") continue;
        const auto own = std::ranges::find_if(rule.parts, [](const std::string& part) { return part.find("$me") != std::string::npos; });
        std::vector<std::string> paths{rule.parts.front()};
        for (auto part = rule.parts.begin() + 1; own != rule.parts.end() && part <= own; ++part) {
            std::vector<std::string> longer;
            for (const std::string& path : paths)
                if (*part != "*" && *part != "#") longer.push_back(path + "/" + engine::ReplaceAll(*part, "$me", id));
                else
                    for (const std::string& key : tree.Keys(path))
                        if (*part == "*" || engine::ParseInt(key)) longer.push_back(path + "/" + key);
            paths = std::move(longer);
        }
        if (own != rule.parts.end()) nodes.insert(nodes.end(), paths.begin(), paths.end());
    }
    return nodes;
}

bool Rights::Allows(Who who, const Caller& caller, const std::string& path, const Value& value, Tree& tree) {
    const bool isPlayer = !caller.id.empty();
    switch (who) {
        case Who::Operators: return false;
        case Who::Anyone: return true;
        case Who::Players: return isPlayer;
        case Who::Device: return isPlayer && caller.isOnDevice;
        case Who::Claimant: return isPlayer && value == Value(caller.id) && (tree.Read(path).IsNull() || tree.Read(path) == value);
        case Who::Taker: {
            const std::string before = tree.Read(path).ToText();
            return isPlayer && before.find('|') == std::string::npos && value == Value(before + "|" + caller.id);
        }
        // What lies below may be any amount, and isn't read.
        case Who::Counter:
            return value.IsNumber() && !tree.HasValueBelow(path) && IsRaised(tree.Read(path), value) && !tree.HasValueAbove(path);
        case Who::Reporter:  // with the player's id in its path it wouldn't be counted as a report
            return value.IsText() && (!isPlayer || path.find(caller.id) == path.npos) && !tree.HasValueBelow(path) &&
                   tree.Read(path).IsNull() && !tree.HasValueAbove(path);
    }
    return false;
}

}  // namespace services
