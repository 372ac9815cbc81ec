#pragma once

#include <string>

// The programs that cameras draw with, in OpenGL's own language.
namespace engine::shaders {

extern const char* const LIGHT;  // before SOLID_FRAGMENT and GROUND_FRAGMENT, and before SOLID_VERTEX where SHADED is defined
extern const char* const SOLID_VERTEX;
extern const std::string SOLID_FRAGMENT;
extern const char* const SHADED_FRAGMENT;  // with SOLID_VERTEX
extern const char* const GROUND_FRAGMENT;  // with SOLID_VERTEX
extern const char* const SHADOW_FRAGMENT;  // with SOLID_VERTEX
extern const char* const RIM_FRAGMENT;     // with SOLID_VERTEX
extern const char* const VEIL_FRAGMENT;    // with SOLID_VERTEX
extern const char* const QUAD_VERTEX;
extern const std::string QUAD_FRAGMENT;
extern const char* const RIBBON_VERTEX;
extern const char* const RIBBON_FRAGMENT;
extern const char* const SCREEN_VERTEX;     // covers the whole frame
extern const std::string PATTERN_FRAGMENT;  // with SCREEN_VERTEX: a layer of Patterns
extern const char* const SKY_FRAGMENT;
extern const char* const VIGNETTE_FRAGMENT;

}  // namespace engine::shaders
