#include "game/combat/buffs/PropertyContainer.h"

#include <stdexcept>

namespace game {

void BuffProperty::Describe(Fields& f) { FIELDS(buffType, amount); }

PropertyContainer::PropertyContainer(std::initializer_list<BuffProperty> entries) {
    for (const BuffProperty& entry : entries) properties.push_back(std::make_shared<BuffProperty>(entry));
    BuildIndex();
}

PropertyContainer::PropertyContainer(const PropertyContainer& other) { *this = other; }

PropertyContainer& PropertyContainer::operator=(const PropertyContainer& other) {
    if (this == &other) return *this;
    properties.clear();
    for (const auto& entry : other.properties) properties.push_back(std::make_shared<BuffProperty>(*entry));
    positions = other.positions;
    indexed = other.indexed;
    return *this;
}

void PropertyContainer::ClearIndex() {
    positions.fill(0);
    indexed = 0;
}

void PropertyContainer::BuildIndex() {
    ClearIndex();
    for (const auto& entry : properties) {
        std::int8_t& position = positions.at(static_cast<std::size_t>(entry->buffType));
        if (position) throw std::runtime_error("a stat sheet holds " + std::string(NameOf(entry->buffType)) + " twice");
        position = static_cast<std::int8_t>(++indexed);
    }
}

void PropertyContainer::Init() { BuildIndex(); }

int PropertyContainer::Find(BuffType type) const {
    const auto number = static_cast<std::size_t>(type);
    return number < positions.size() ? positions[number] - 1 : -1;
}

float PropertyContainer::GetTypeValue(BuffType type) {
    if (!indexed) {
        if (properties.empty()) ConvertToNewDataStructure();
        if (properties.empty()) return 0;
        Init();
    }
    const int position = Find(type);
    return position < 0 ? 0 : properties[position]->amount;
}

float& PropertyContainer::Amount(BuffType type) {
    if (!indexed && !properties.empty()) BuildIndex();
    std::int8_t& position = positions.at(static_cast<std::size_t>(type));
    if (!position) {
        properties.push_back(std::make_shared<BuffProperty>(BuffProperty{type, 0}));
        position = static_cast<std::int8_t>(properties.size());
        ++indexed;
    }
    return properties[position - 1]->amount;
}

void PropertyContainer::SetTypeValue(BuffType type, float value) { Amount(type) = value; }
void PropertyContainer::AddTypeValue(BuffType type, float value) { Amount(type) += value; }

bool PropertyContainer::IsContainBuffType(BuffType type) const {
    if (indexed) return Find(type) >= 0;
    return std::any_of(properties.begin(), properties.end(), [type](const auto& entry) { return entry->buffType == type; });
}

void PropertyContainer::Clear() {
    properties.clear();
    ClearIndex();
}

void PropertyContainer::CopyPropertyContainer(const PropertyContainer& source) {
    properties = source.properties;
    Init();
}

void PropertyContainer::Describe(Fields& f) {
    FIELDS(properties);
    if (!f.Reading()) return;
    ClearIndex();
    OrderedMap<BuffType, float> stats;
    FIELDS(stats);
    for (const auto& [type, amount] : stats) SetTypeValue(type, amount);
}

}  // namespace game
