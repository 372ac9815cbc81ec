#pragma once

#include <string>
#include <utility>

#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"

namespace game {

using Stats = std::initializer_list<std::pair<BuffType, float>>;

// A bare unit with 100 HP and the receive rates and resistances that every row of the tables has.
template <class T = Character> Ref<T> MakeUnit(Stats stats = {}, const std::string& name = "unit") {
    const Ref<T> unit = Object::Create(name)->AddComponent<T>();
    unit->Init();
    unit->immuneTimer = 0;
    for (const auto& [type, value] : {std::pair(BuffType::MaxHP, 100.f),
                                      {BuffType::Attack, 10.f},
                                      {BuffType::Repel, 1.f},
                                      {BuffType::MeleeAttackReceiveRate, 1.f},
                                      {BuffType::RangeAttackReceiveRate, 1.f}})
        unit->InitProperty(type, value);
    for (const auto& [type, value] : stats) unit->InitProperty(type, value);
    unit->HP = unit->Final(BuffType::MaxHP);
    return unit;
}

inline std::shared_ptr<Buff> MakeBuff(std::initializer_list<BuffProperty> amounts, const std::string& name = "buff") {
    auto buff = std::make_shared<Buff>(amounts);
    buff->buffName = name;
    return buff;
}

// Lets a unit live for some time without a group.
inline void Live(const Ref<Character>& unit, double seconds) {
    World::RunUntil(
        [&] {
            if (unit) unit->CharacterUpdate();
            return false;
        },
        seconds);
}

}  // namespace game
