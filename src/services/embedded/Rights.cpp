#include "services/embedded/Rights.h"

#include <algorithm>
#include <stdexcept>

#include "engine/text/Texts.h"

namespace services {

using engine::Value;

Rights::Rights(const Value& written) {
    auto whoOf = [](const Value& text) {
        if (text.IsNull()) return Who::Operators;
        if (text.Text() == "players") return Who::Players;
        if (text.Text() == "device") return Who::Device;
        if (text.Text() == "anyone") return Who::Anyone;
        if (text.Text() == "claimant") return Who::Claimant;
        if (text.Text() == "taker") return Who::Taker;
        throw std::runtime_error("rights.json: nobody is called \"" + text.Text() + "\"");
    };
    for (const auto& [path, rights] : written.Fields())
        rules.push_back({engine::Split(path, '/'), whoOf(rights["read"]), whoOf(rights["write"])});
}

bool Rights::Matches(const Rule& rule, const std::vector<std::string>& path, const Caller& caller) {
    if (path.size() < rule.parts.size()) return false;
    for (std::size_t i = 0; i < rule.parts.size(); ++i) {
        const std::string& part = rule.parts[i];
        const bool isOwn = part.find("$me") != std::string::npos;
        if (isOwn && caller.id.empty()) return false;
        if (part != "*" && (isOwn ? engine::ReplaceAll(part, "$me", caller.id) : part) != path[i]) return false;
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

bool Rights::MayWrite(const Caller& caller, const std::string& path, const Value& before, const Value& after) const {
    if (caller.isOperator) return true;
    const std::vector<std::string> parts = engine::Split(path, '/');
    return std::any_of(rules.begin(), rules.end(), [&](const Rule& rule) {
        if (rule.write == Who::Operators || !Matches(rule, parts, caller)) return false;
        if (rule.write == Who::Anyone) return true;
        if (caller.id.empty()) return false;
        if (rule.write == Who::Players) return true;
        if (rule.write == Who::Device) return caller.isOnDevice;
        if (parts.size() != rule.parts.size()) return false;
        // Nobody has taken it yet, and the caller's id is added.
        if (rule.write == Who::Taker)
            return before.ToText().find('|') == std::string::npos && after == Value(before.ToText() + "|" + caller.id);
        // Free or its own, and it stays its own.
        return (before.IsNull() || before == Value(caller.id)) && after == Value(caller.id);
    });
}

}  // namespace services
