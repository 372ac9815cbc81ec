#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

// A week of the token store.
struct MPStoreData {
    DateTime StartDate;
    DateTime EndDate;
    std::vector<std::shared_ptr<MPStoreProduct>> Products;
    int MpStoreIndex = 0;

    std::string GetStoreRecordKey() const;
};

}  // namespace game
