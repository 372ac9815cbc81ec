#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/records/Value.h"

namespace script {

// What a save is worth to its player: balances, and of each collection how many there are and their levels together. What
// chance gives differs between two runs, how much it is doesn't.
using Worth = std::map<std::string, std::int64_t>;
Worth WorthOf(const engine::Value& save);
// What the server keeps for that account beside its save: passes, gifts, results.
Worth WorthBeside(const std::string& user);

// `to` without `from`; what is equal is left out.
Worth Difference(const Worth& to, const Worth& from);
Worth Sum(Worth of, const Worth& more);
std::string ToText(const Worth& worth);  // "eq_equipments held +1, iap_gem -150"

}  // namespace script
