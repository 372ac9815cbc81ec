#include "services/embedded/Rights.h"

#include <algorithm>
#include <stdexcept>

#include "engine/text/Texts.h"
#include "services/embedded/Tree.h"

namespace services {

using engine::Value;

namespace {
bool IsTooLarge(const std::string& path, const Value& value) {
    constexpr std::size_t LARGEST = 1 << 20;  // bytes
    return path.size() + (value.IsText() ? value.Text().size() : value.ToJson().size()) > LARGEST;
}

bool IsRaised(const Value& before, const Value& after) {
    return before.IsNull() || (before.IsNumber() && before.Fraction() <= after.Fraction());
}
}  // namespace

Rights::Rights(const Value& written) {
    auto whoOf = [](const Value& text) {
        if (text.IsNull()) return Who::Operators;
        if (text.Text() == "players") return Who::Players;
        if (text.Text() == "device") return Who::Device;
        if (text.Text() == "anyone") return Who::Anyone;
        if (text.Text() == "claimant") return Who::Claimant;
        if (text.Text() == "taker") return Who::Taker;
        if (text.Text() == "counter") return Who::Counter;
        if (text.Text() == "reporter") return Who::Reporter;
        throw std::runtime_error("rights.json: nobody is called \"" + text.Text() + "\"");
    };
    for (const auto& [path, rights] : written.Fields())
        rules.push_back({engine::Split(path, '/'), whoOf(rights["read"]), whoOf(rights["write"]), rights["single"] == Value(true)});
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
        // A save is as large as it is.
        return Allows(rule.write, caller, path, value, tree) && (rule.write == Who::Device || !IsTooLarge(path, value));
    });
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
        case Who::Counter: return value.IsNumber() && IsRaised(tree.Read(path), value) && !tree.HasValueAbove(path);
        case Who::Reporter: return !value.IsNull() && tree.Read(path).IsNull() && !tree.HasValueAbove(path);
    }
    return false;
}

}  // namespace services
