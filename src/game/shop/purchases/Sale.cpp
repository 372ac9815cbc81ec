#include "game/shop/purchases/Sale.h"

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

std::string Sale::ToPayload() const { return user + "|" + eventKey + "|" + ToJson(*this); }

Sale Sale::Read(const std::string& payload) {
    const std::size_t first = payload.find('|'), second = payload.find("|{", first + 1);  // an event's key may hold a '|', too
    Sale sale;
    if (second != payload.npos) FromJson(payload.substr(second + 1), sale);
    sale.user = payload.substr(0, first);
    sale.eventKey = first == payload.npos ? "" : payload.substr(first + 1, second == payload.npos ? second : second - first - 1);
    return sale;
}

bool Sale::IsOwn() const {
    if (user == FirebaseLoginManager::userID) return true;
    return !player.empty() && (player == Save().readable_id || std::ranges::count(Save().former_ids, player) > 0);
}

void Sale::Describe(Fields& f) { FIELDS(player, day, contents, firstCharge); }

}  // namespace game
