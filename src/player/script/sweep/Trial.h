#pragma once

#include <string>
#include <vector>

#include "engine/core/Trouble.h"
#include "player/script/Script.h"
#include "player/script/sweep/Worth.h"

namespace script {

// One thing that goes wrong: the so-manieth after the mark.
struct Fault {
    int point = -1;  // -1: none
    engine::Trouble::Place place = engine::Trouble::Place::Request;
    engine::Trouble::Kind kind = engine::Trouble::Kind::None;
    std::string what;

    std::string ToText() const;  // "#3 Write User/ takes effect unanswered"
};

// A playthrough in two halves. Only the second one meets trouble.
struct Deal {
    std::string name;
    std::vector<Line> before, lines;
    bool hasAddress = false;  // the account can be used on another device

    static Deal From(const std::string& file);
};

// How a trial went on: what the player has after the calm starts that follow it.
struct Outcome {
    std::vector<Fault> points;       // all that could have gone wrong
    std::vector<Worth> steps;        // what each line of the deal has changed, without trouble
    Worth left;                      // at the end
    Worth beside;                    // then, on the server, apart from the save
    Worth onOtherDevice;             // which came first, if any
    bool isPaid = false;             // the store has taken money
    std::vector<std::string> flaws;  // crashes, exceptions, screens without a way on
};

// Plays the deal with that fault in processes of their own, which share a new folder.
Outcome Try(const Deal& deal, const Fault& fault, bool playsDeal, bool usesOtherDevice);

}  // namespace script
