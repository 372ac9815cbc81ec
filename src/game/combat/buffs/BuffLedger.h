#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/combat/buffs/PropertyContainer.h"

namespace game {

class Buff;

// Remembers what each buff has put on the stat sheets of a unit or group, so that it comes off exactly as it went on,
// whatever has happened to the buff's record since.
class BuffLedger {
public:
    // Adds the amount to the sheet. SPRate multiplies: by 1 + amount. Without a sheet it is only remembered.
    void Put(const std::shared_ptr<Buff>& buff, BuffType type, float amount, PropertyContainer* sheet);
    // Takes the latest amount of that type off again. False: the buff holds none.
    bool Take(const std::shared_ptr<Buff>& buff, BuffType type);
    int Count(const std::shared_ptr<Buff>& buff, BuffType type) const;
    std::optional<float> Latest(BuffType type) const;  // the amount that came last
    // The types that a buff holds, in the order they came, each once.
    std::vector<BuffType> TypesOf(const std::shared_ptr<Buff>& buff) const;
    // Puts what another one holds of a type on the sheets that stand for its own.
    void CopyFrom(const BuffLedger& other, BuffType type, float factor,
                  const std::vector<std::pair<PropertyContainer*, PropertyContainer*>>& sheets);

private:
    struct Entry {
        std::shared_ptr<Buff> buff;
        BuffType type;
        float amount;
        PropertyContainer* sheet;
    };
    struct Original {  // what a sheet held before the first buff
        PropertyContainer* sheet;
        BuffType type;
        float amount;
    };
    void Refresh(PropertyContainer& sheet, BuffType type);

    std::vector<Entry> entries;
    std::vector<Original> originals;
};

}  // namespace game
