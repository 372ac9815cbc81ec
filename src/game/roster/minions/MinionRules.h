#pragma once

#include "game/Prelude.h"
#include "game/combat/buffs/PropertyContainer.h"

namespace game {

// The next level of an owned minion, as the save stands now.
struct MinionLevelUp {
    static constexpr int NO_ITEM = -1, LEGENDARY_ITEM = 0, EPIC_ITEM = 1;

    static MinionLevelUp Of(int id);

    std::int64_t price = 0;  // coins
    int cardsNeeded = 0;     // 0: it has its highest level
    int cardsHeld = 0;
    int item = NO_ITEM;  // that would take the place of the cards, which are too few
    std::int64_t itemsHeld = 0;

    bool IsMaxLevel() const { return cardsNeeded == 0; }
    std::string Refusal() const;  // a term; empty: it can be had
};

int OwnMinionCount();          // different ones, without those that are only lent
bool IsOnExpedition(int id);   // it has set off, and isn't claimed yet
bool HasMinionForFreePlace();  // in the party

// What the passives of the party's minions give to all of it: shares, by TeamBonusView's rows.
struct TeamBonus {
    static constexpr int NO_ROW = -1, COIN_KEY = 8, POTION_KEY = 9, IN_GAME_EXP_KEY = 10;

    static std::map<int, float> Sums();
    static int DropItemToIndex(const std::string& itemKey);
    static int BuffTypeToIndex(BuffType type);
};

}  // namespace game
