#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

// What an operator sets outside the build, in the file that --settings names. docs/operating.md tells of it.
struct OperatorSettings {
    static OperatorSettings current;

    std::string email;                   // of the operator's account
    std::vector<std::string> userNames;  // who may stand in the log of sent gifts; empty: any name
    std::vector<int> MinionMPRecords;    // minions of past token stores, oldest first
    Value gift;                          // fields of the GiftForm

    static void Read(const std::string& json);  // throws when it can't
    static std::string Password();              // from the environment, never from a file; empty: it has to be typed

    void Describe(Fields& f);
};

}  // namespace game
