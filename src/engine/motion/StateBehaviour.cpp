#include "engine/motion/StateBehaviour.h"

#include <map>
#include <stdexcept>

namespace engine {

namespace {
std::map<std::string, StateBehaviour::Maker, std::less<>>& Makers() {
    static std::map<std::string, StateBehaviour::Maker, std::less<>> makers;
    return makers;
}
}  // namespace

bool StateBehaviour::Enter(std::string name, Maker maker) {
    if (!Makers().emplace(name, maker).second) throw std::runtime_error("two state behaviours are named " + name);
    return true;
}

const StateBehaviour::Maker* StateBehaviour::Named(std::string_view name) {
    const auto found = Makers().find(name);
    return found == Makers().end() ? nullptr : &found->second;
}

std::shared_ptr<StateBehaviour> StateBehaviour::MakeFor(const Value& written) {
    const std::string& kind = written["behaviour"].Text();
    const Maker* maker = Named(kind);
    if (!maker) throw std::runtime_error("there is no state behaviour " + kind);
    std::shared_ptr<StateBehaviour> made = maker->make();
    made->maker = maker;
    return made;
}

}  // namespace engine
