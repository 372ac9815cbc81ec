#pragma once

#include <string>

#include "engine/core/Object.h"

// What somebody does without thinking while looking for a button.
namespace script::Hand {

// Presses it if it can be pressed within that time, and lets the screen answer.
bool Try(const std::string& name, double seconds = 1);
// The same for what may first have to be scrolled to, within the widget `list`.
bool Find(const std::string& name, const std::string& list);
bool Find(const engine::Ref<engine::Object>& widget, const std::string& list);
// Follows lessons, sees shows to their end and closes all else, until a run could be started. Throws when it can't.
void GoHome();

}  // namespace script::Hand
