#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/combat/buffs/BuffType.h"

namespace game {

// One entry of a stat sheet.
struct BuffProperty {
    BuffType buffType = BuffType::None;
    float amount = 0;

    void Describe(Fields& f);
};

// A stat sheet: amounts by type, in the order they came. A type it doesn't hold reads as 0.
//
// Stored as "properties": [{"buffType": 1, "amount": 20}]. Authored content may also write
// "stats": {"Attack": 20, "MaxHP": 100}.
class PropertyContainer {
public:
    std::vector<std::shared_ptr<BuffProperty>> properties;  // each type once; call Init after filling it by hand

    PropertyContainer() = default;
    PropertyContainer(std::initializer_list<BuffProperty> entries);
    PropertyContainer(const PropertyContainer& other);  // with entries of its own
    PropertyContainer& operator=(const PropertyContainer& other);
    virtual ~PropertyContainer() = default;

    float GetTypeValue(BuffType type);
    void SetTypeValue(BuffType type, float value);
    void AddTypeValue(BuffType type, float value);
    bool IsContainBuffType(BuffType type) const;
    bool IsInited() const { return indexed > 0; }
    void Clear();
    // Holds the same entries as the source: a later change of an amount shows in both.
    void CopyPropertyContainer(const PropertyContainer& source);

    // Builds the index. Throws when a type is listed twice.
    virtual void Init();
    // Fills the list from older per-stat fields.
    virtual void ConvertToNewDataStructure() {}

    virtual void Describe(Fields& f);

protected:
    void ClearIndex();
    void BuildIndex();

private:
    int Find(BuffType type) const;
    float& Amount(BuffType type);  // appends a missing entry

    std::array<std::int8_t, BUFF_TYPE_COUNT> positions = {};  // in `properties`, counted from 1; 0: none
    int indexed = 0;                                          // entries of the index
};

}  // namespace game
