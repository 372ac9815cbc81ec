// How each widget draws itself.
#include "engine/Engine.h"
#include "engine/views/Dropdown.h"
#include "engine/views/Joystick.h"
#include "engine/views/Slider.h"
#include "engine/views/Text.h"
#include "engine/views/TextField.h"
#include "engine/views/Toggle.h"

namespace engine {

namespace {
void Stub(const char* name) {
    static bool said = false;
    if (!std::exchange(said, true)) Log::Warning(std::string("not drawn yet: ") + name);
}
} // namespace

void Text::Paint(Brush&) { Stub("Text"); }
void Image::Paint(Brush&) { Stub("Image"); }
void Button::Paint(Brush&) { Stub("Button"); }
void Toggle::Paint(Brush&) { Stub("Toggle"); }
void Slider::Paint(Brush&) { Stub("Slider"); }
void Dropdown::Paint(Brush&) { Stub("Dropdown"); }
void TextField::Paint(Brush&) { Stub("TextField"); }
void Joystick::Paint(Brush&) { Stub("Joystick"); }

} // namespace engine
