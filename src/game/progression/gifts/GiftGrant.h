#pragma once

#include "game/shell/screens/ReferenceAssets.h"

namespace game {

struct RedeemCodeData;

// Hands out what a gift holds, on the title. What the tables don't know is left out.
class GiftGrant {
public:
    static void ShowRedeemResult(const RedeemCodeData& gift);

private:
    explicit GiftGrant(const RedeemCodeData& gift) : gift(gift) {}
    bool List(RedeemItemCell::Type kind, int amount);  // false: there is none of it
    void GiveCurrencies();
    void GiveCards();
    void GiveMinions();
    void Lend(int minionID);
    void GiveEquipment(int id, const std::vector<int>& rarities);

    const RedeemCodeData& gift;
    std::vector<ReferenceAssets::RewardEntry> rewards;
    std::vector<std::pair<int, int>> newItems;  // definition and rarity
};

}  // namespace game
