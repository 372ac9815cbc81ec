#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

// Who has played on a copy of the save: by turn the version that it stored last. A turn is what a device plays from a start of the game
// to its end, or until it goes on with the online copy, such as "DEVICE:k3x9q2", so that a device whose data is a copy of another's is told
// apart. Older games name the device alone, which newer ones therefore do, too.
using Turns = OrderedMap<std::string, int>;

struct SaveCopies {
    Turns here, online;
    std::string device;      // this one
    bool isNewest = true;    // the account was on this device last, and the version here is as high
    bool isDamaged = false;  // some of the copy here was lost
};

enum class GoesOn { Here, Online, Ask };
// The player is asked only where each copy was played on without the other.
GoesOn WhichGoesOn(const SaveCopies& copies);

void NoteTurn(Turns& turns, const std::string& device, const std::string& start, int version);

}  // namespace game
