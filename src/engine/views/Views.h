#pragma once

// All widgets, for the sources of a screen. Headers forward-declare them.

#include "engine/views/input/Input.h"
#include "engine/views/input/PointerTarget.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Container.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/painting/Theme.h"
#include "engine/views/widgets/Appear.h"
#include "engine/views/widgets/Button.h"
#include "engine/views/widgets/Deliberate.h"
#include "engine/views/widgets/Dropdown.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Joystick.h"
#include "engine/views/widgets/List.h"
#include "engine/views/widgets/Mask.h"
#include "engine/views/widgets/ScrollView.h"
#include "engine/views/widgets/Slider.h"
#include "engine/views/widgets/Text.h"
#include "engine/views/widgets/TextField.h"
#include "engine/views/widgets/Toggle.h"
#include "engine/views/widgets/VideoPlayer.h"

namespace engine {

// Links to the common widgets are compiled once, in Views.cpp.
extern template void Fields::operator()(const char*, Ref<Button>&);
extern template void Fields::operator()(const char*, Ref<Group>&);
extern template void Fields::operator()(const char*, Ref<Image>&);
extern template void Fields::operator()(const char*, Ref<Rect>&);
extern template void Fields::operator()(const char*, Ref<Text>&);
extern template void Fields::operator()(const char*, Ref<Toggle>&);
extern template void Fields::operator()(const char*, std::vector<Ref<Button>>&);
extern template void Fields::operator()(const char*, std::vector<Ref<Image>>&);
extern template void Fields::operator()(const char*, std::vector<Ref<Text>>&);

}  // namespace engine
