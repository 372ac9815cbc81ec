#pragma once

// The engine's core in one header, precompiled for every source file.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/Names.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "engine/records/Fields.h"
