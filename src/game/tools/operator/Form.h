#pragma once

#include <functional>
#include <limits>
#include <stdexcept>
#include <string>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "services/Answer.h"

// What an operator has typed, read strictly: a wrong value throws before anything is written.
namespace game::Form {

// Tells the operator which value is wrong.
struct Mistake : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Runs `read`, and answers its mistake; empty: there was none.
std::string MistakeOf(const std::function<void()>& read);

// Can be one part of a path: it is not empty, and can't lead to another node.
bool IsKey(std::string_view text);
bool IsBlank(std::string_view text);

// `what` is the value's name on the screen.
const std::string& Key(const std::string& text, const std::string& what);
int Whole(const std::string& text, const std::string& what, int least = std::numeric_limits<int>::min());
DateTime Date(const std::string& text, const std::string& what);
void CheckMinion(int id);
void CheckEquipment(int id, int rarity);

// The names of the tables' rows; empty for an ID without one.
std::string HeroName(int id);
std::string MinionName(int id);
std::string EquipmentName(int id);

// Why a request has failed, for an operator to read.
std::string Reason(const services::Answer& answer);

}  // namespace game::Form
