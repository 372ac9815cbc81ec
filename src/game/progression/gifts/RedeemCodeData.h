#pragma once

#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

// A gift that waits in the gift box.
struct RedeemCodeData {
    enum class RedeemReasonType { Reward, Event, Compensation, MonthlyPassResource, MonthlyPassGemsResource };
    enum Platform { IOS = 1, ANDROID = 2, QOOAPP = 4 };

    RedeemReasonType RedeemType = RedeemReasonType::Reward;
    std::string GiftIconKey;
    int Coin = 0;
    int Gem = 0;
    int PlayerExp = 0;
    int Stamina = 0;
    int Ruby = 0;
    int Amethyst = 0;
    int Emerald = 0;
    int Stone = 0;
    DateTime ExpireDate;
    DateTime StartDate;
    DateTime EndDate;                                  // not handed out from then on
    bool NoEndDate = false;                            // never ends; can be locked
    std::string ItemExpiryDate;                        // "MM-dd-yyyy": when its minions and equipment go back; empty: they stay
    OrderedMap<int, int> MinionCards;                  // minion → cards
    OrderedMap<int, std::vector<int>> EquipmentDatas;  // definition → a rarity for each item
    std::string MsgKey;                                // a term or words, or a term and its arguments joined by "|"
    std::string MsgMail;                               // a term or words, shown with its rewards
    int platformIgnore = 0;                            // platforms that don't get it

    // --- Not stored ---
    std::string errorMsg;
    bool isRedeemed = false;
    bool isLocked = false;
    int remainSecond = 0;

    void AddCard(int id, int value, bool isMinion);  // `value`: cards of a minion, rarity of an item
    bool HasExpired() const;
    std::string Message() const;  // `MsgKey` in the player's language
    std::string Letter() const;   // `MsgMail`, too

    void Describe(Fields& f);
};

}  // namespace game
