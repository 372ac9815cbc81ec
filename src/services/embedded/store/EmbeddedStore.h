#pragma once

#include <map>

#include "services/PurchaseStore.h"

namespace services {

// Takes no money. It sells what content/tables/store.json lists, asks on a sheet of its own, and keeps pending purchases in
// the data folder.
class EmbeddedStore : public PurchaseStore {
public:
    void Init(std::vector<std::string> productIds, Reply<std::vector<Purchase>> reply) override;
    const Product* Find(const std::string& id) const override;
    void Buy(const std::string& productId, std::string payload, Reply<Purchase> reply) override;
    void Confirm(const std::string& transaction) override;

private:
    struct Listing {
        Product product;
        std::string titleTerm;
    };

    mutable std::map<std::string, Listing> listings;  // by id; titles follow the language
};

}  // namespace services
