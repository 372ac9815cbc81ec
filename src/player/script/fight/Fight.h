#pragma once

#include <string>

namespace script {

// Plays the current run as a person would who steps out of a share `care` of the red areas. Answers "won", "lost", "over" (a raid), or
// "playing" when the time is up or an object named `goal` is there. Throws when it can't get on.
std::string FightFor(double seconds, float care, const std::string& goal = {});

}  // namespace script
