#pragma once

#include <string>

namespace game {

// Whom a gift is for, as an operator types it: a player's id, a list's word, or "rank@1-50".
struct GiftTarget {
    enum class Kind { OnePlayer, All, ToAllTester, ToSomePlayers, ToAllTesterAccounts, ToAllTesterRewardAccounts, ToRankPlayers };

    Kind kind = Kind::OnePlayer;
    std::string playerID;             // as typed
    int firstRank = 0, lastRank = 0;  // from 1

    static bool LooksWhole(const std::string& typed);
    static GiftTarget Read(const std::string& typed);  // throws a Form::Mistake
};

}  // namespace game
