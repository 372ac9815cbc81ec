#pragma once

#include <memory>
#include <vector>

#include "game/events/records/LimitEventBase.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

struct BundleContent;

struct LimitIAPProduct {
    IAPManager::ProductKey productEnum = IAPManager::ProductKey::GemsXS;
    std::vector<std::shared_ptr<BundleContent>> contents;
    int purchaseLimit = 0;

    void Describe(Fields& f);
};

// A sales event, with or without a store for its own tokens.
class LimitEvent : public LimitEventBase {
public:
    DateTime RedeemEndDate;  // until then its tokens still buy
    std::vector<LimitIAPProduct> Products;
    std::vector<std::shared_ptr<MPStoreProduct>> EventMPProducts;
    int MPAdditionIndex = 0;

    // Holds, among the balances, what was earned before the events and passes were read.
    static constexpr const char* NOT_KNOWN_YET = "NotKnownYet";

    static std::shared_ptr<LimitEvent> DroppingTokens();  // now; none: no event does
    static void PayOwedTokens();                          // once the events and passes are known
    static int WithPassBonus(int tokens);

    std::string TokenName() const;  // "Harvest" for "Event_Harvest"
    bool DropsTokens() const;       // false: what it sells costs coins, or it has no store
    void ActivateMPStore();         // opens the event's balance in the save, once
    // A record that lacks the later date takes no tokens away before the other.
    DateTime GetEventEndDate() const override { return EventMPProducts.empty() ? EndDate : std::max(EndDate, RedeemEndDate); }
    void Describe(Fields& f) override;
};

}  // namespace game
