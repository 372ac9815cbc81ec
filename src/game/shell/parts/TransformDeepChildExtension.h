#pragma once

#include <string_view>

#include "game/Prelude.h"

namespace game {

// The nearest object of that name, beginning with `aParent` itself; none when there is none.
Ref<Object> FindDeepChild(const Ref<Object>& aParent, std::string_view aName);
Ref<Object> FindDeepChildContainName(const Ref<Object>& aParent, std::string_view aName);

}  // namespace game
