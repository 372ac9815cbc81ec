#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/core/Ref.h"

namespace engine {

class Component;
class Value;

// Operations that content may call on every component, beside those that it describes. Entered once, at the start.
using CommonOperation = std::function<void(const Ref<Component>& caller, const Value& argument)>;
std::map<std::string, CommonOperation>& CommonOperations();

}  // namespace engine
