#include "game/progression/gifts/RedeemCodeData.h"

namespace game {

void RedeemCodeData::AddCard(int id, int value, bool isMinion) {
    if (isMinion) MinionCards[id] += value;
    else EquipmentDatas[id].push_back(value);
}

void RedeemCodeData::Describe(Fields& f) {
    FIELDS(RedeemType, GiftIconKey, Coin, Gem, PlayerExp, Stamina, Ruby, Amethyst, Emerald, Stone, ExpireDate, StartDate, EndDate,
           NoEndDate, ItemExpiryDate, MinionCards, EquipmentDatas, MsgKey, MsgMail, platformIgnore);
}

}  // namespace game
