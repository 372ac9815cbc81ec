#pragma once

#include <string_view>

namespace game {

// Where equipment sits on a hero's model.
enum class EquipPos {
    Head,
    Weapon,
    Hip,
    Base,  // the unit's action manager, no point on the model
    Chest,
    Shield,
    ExtraHair,
    Face,
    VezaruPuppeteer,  // the puppeteer's puppet
    CustomExtraPos,
};
constexpr int EQUIP_POS_COUNT = 10;

}  // namespace game
