#pragma once

#include <string>
#include <vector>

#include "services/Answer.h"

namespace services {

// Sells consumable products for money. What was paid for stays pending, across restarts, until the game confirms it.
class PurchaseStore {
public:
    struct Product {
        std::string id;
        std::string title;      // in the player's language
        std::string priceText;  // "$0.99"
        std::string currency;   // "USD"
        double price = 0;
    };
    struct Purchase {
        std::string productId;
        std::string transaction;  // unique among all purchases
        std::string payload;      // as the game gave it to Buy
    };

    virtual ~PurchaseStore() = default;

    // Answers the purchases that are still pending. Ids that the store doesn't sell are left out of its products.
    virtual void Init(std::vector<std::string> productIds, Reply<std::vector<Purchase>> reply) = 0;
    virtual const Product* Find(const std::string& id) const = 0;  // none: not on sale, or not initialised
    // Asks the player, who may cancel. After any other failure it may be pending all the same: the next Init tells.
    virtual void Buy(const std::string& productId, std::string payload, Reply<Purchase> reply) = 0;
    virtual void Confirm(const std::string& transaction) = 0;  // nothing when it isn't pending
};

}  // namespace services
