#include "engine/views/Views.h"

namespace engine {

template void Fields::operator()(const char*, Ref<Button>&);
template void Fields::operator()(const char*, Ref<Group>&);
template void Fields::operator()(const char*, Ref<Image>&);
template void Fields::operator()(const char*, Ref<Rect>&);
template void Fields::operator()(const char*, Ref<Text>&);
template void Fields::operator()(const char*, Ref<Toggle>&);
template void Fields::operator()(const char*, std::vector<Ref<Button>>&);
template void Fields::operator()(const char*, std::vector<Ref<Image>>&);
template void Fields::operator()(const char*, std::vector<Ref<Text>>&);

}  // namespace engine
