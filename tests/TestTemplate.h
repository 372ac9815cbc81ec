#pragma once

#include <string>

#include "engine/core/Object.h"

// A template that content doesn't own, and which is freed at the test's end.
engine::Ref<engine::Object> TestTemplate(std::string name);
