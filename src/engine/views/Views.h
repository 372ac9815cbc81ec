#pragma once

// All widgets, for the sources of a screen. Headers forward-declare them.

#include "engine/views/Appear.h"
#include "engine/views/Button.h"
#include "engine/views/Canvas.h"
#include "engine/views/Container.h"
#include "engine/views/Dropdown.h"
#include "engine/views/Group.h"
#include "engine/views/Image.h"
#include "engine/views/Input.h"
#include "engine/views/Joystick.h"
#include "engine/views/List.h"
#include "engine/views/Mask.h"
#include "engine/views/PointerTarget.h"
#include "engine/views/Rect.h"
#include "engine/views/ScrollView.h"
#include "engine/views/Slider.h"
#include "engine/views/Text.h"
#include "engine/views/TextField.h"
#include "engine/views/Theme.h"
#include "engine/views/Toggle.h"
