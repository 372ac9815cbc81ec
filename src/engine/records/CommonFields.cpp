/*
 * Compiles the field template here for the types that records commonly use, one explicit
 * instantiation for each, which needs the template's body visible from the headers above.
 */
#include "engine/core/Object.h"
#include "engine/records/Fields.h"

namespace engine {

// A type may be instantiated explicitly just once in the whole program.
template void Fields::operator()(const char*, bool&);
template void Fields::operator()(const char*, int&);
// The field is taken by a reference that can be written through, so nothing converts: std::int64_t
// needs its own line beside int.
template void Fields::operator()(const char*, std::int64_t&);
template void Fields::operator()(const char*, float&);
template void Fields::operator()(const char*, double&);
template void Fields::operator()(const char*, std::string&);
template void Fields::operator()(const char*, Value&);
template void Fields::operator()(const char*, glm::vec2&);
template void Fields::operator()(const char*, glm::vec3&);
template void Fields::operator()(const char*, glm::vec4&);
template void Fields::operator()(const char*, std::vector<bool>&);
template void Fields::operator()(const char*, std::vector<int>&);
template void Fields::operator()(const char*, std::vector<float>&);
template void Fields::operator()(const char*, std::vector<std::string>&);
template void Fields::operator()(const char*, std::vector<glm::vec3>&);
template void Fields::operator()(const char*, std::vector<glm::vec4>&);
template void Fields::operator()(const char*, OrderedMap<int, int>&);
template void Fields::operator()(const char*, Ref<Object>&);
template void Fields::operator()(const char*, std::vector<Ref<Object>>&);

}  // namespace engine
