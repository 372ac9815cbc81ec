#include "game/progression/RedeemCodeData.h"

namespace game {

void RedeemCodeData::AddCard(int id, int value, bool isMinion) {
    if (isMinion) MinionCards[id] += value;
    else EquipmentDatas[id].push_back(value);
}

void RedeemCodeData::Describe(Fields& f) {
    f("RedeemType", RedeemType);
    f("GiftIconKey", GiftIconKey);
    f("Coin", Coin);
    f("Gem", Gem);
    f("PlayerExp", PlayerExp);
    f("Stamina", Stamina);
    f("Ruby", Ruby);
    f("Amethyst", Amethyst);
    f("Emerald", Emerald);
    f("Stone", Stone);
    f("ExpireDate", ExpireDate);
    f("StartDate", StartDate);
    f("EndDate", EndDate);
    f("NoEndDate", NoEndDate);
    f("ItemExpiryDate", ItemExpiryDate);
    f("MinionCards", MinionCards);
    f("EquipmentDatas", EquipmentDatas);
    f("MsgKey", MsgKey);
    f("MsgMail", MsgMail);
    f("platformIgnore", platformIgnore);
}

} // namespace game
