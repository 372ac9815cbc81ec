#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

struct BundleContent;

// What was sold, as the player saw it. It travels with the purchase and is granted from there: when that is delivered, the event
// may be over, the day another one, and the account may have moved to another address.
struct Sale {
    std::string user;    // the account that pays
    std::string player;  // its readable id, which a moved account keeps
    std::string eventKey;
    DateTime day;
    std::vector<std::shared_ptr<BundleContent>> contents;  // none for passes
    int firstCharge = 0;                                   // gems are doubled for the first time under this index; 0: they aren't

    std::string ToPayload() const;
    static Sale Read(const std::string& payload);  // older games wrote only the user and the event
    bool IsOwn() const;
    void Describe(Fields& f);
};

}  // namespace game
