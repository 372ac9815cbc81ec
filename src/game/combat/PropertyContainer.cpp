/*
 * Keeps a sheet of stats as a list of type and amount entries, with an index beside it for quick
 * lookup by type. The index has one small number per BuffType: the entry's place in the list
 * counted from 1, or 0 when the sheet lacks that type. A zero count of indexed entries means the
 * index is not built yet, and lookups and writes then build it on demand. Code that changes the
 * list directly must therefore rebuild or clear the index, or lookups will follow old places. The
 * file also turns the buff enums into text and back.
 */
#include "game/combat/PropertyContainer.h"

#include <stdexcept>

#include "game/combat/EnumNames.h"

namespace game {

namespace {

// NameOf uses the enum's number as the index here, so the order must follow BuffType. A name put
// in the middle shifts the text of each type after it.
constexpr std::array<std::string_view, BUFF_TYPE_COUNT> NAMES = {
    "None", "Attack", "Defense", "Armour", "MaxHP", "Repel", "RepelResist", "ActionSpeed", "MovingSpeed", "PeriodHeal",
    "PassiveSkill", "RepelReduce", "SPRate", "KeepGainingSP", "SkillPower", "Immune", "PotionEffect", "HealByKilling",
    "ComboSPBuff", "PeriodApplyBuffCooldownDuration", "NonAttackApplyBuffDuration", "KeepAttackApplyBuffDuration", "Crit",
    "CritDamage", "MeleeAttackReceiveRate", "RangeAttackReceiveRate", "MovingSpeedMultiplyAttack", "AttackRestore",
    "RepelType", "AgentSpeed", "RecoverOnBeingHit",
};

// The order must follow BuffVisualEffect for the same reason. The strings are also what
// EnumFromText matches, so changing a spelling changes which stored text is accepted.
constexpr std::array<std::string_view, BUFF_VISUAL_EFFECT_COUNT> EFFECTS = {
    "None", "SlowDown", "Posion", "DefenseDown", "AttackUp", "OnFlame", "ImmuneBuff", "Charge", "AttackStack", "DefDownArea"};

} // namespace

std::string_view NameOf(BuffVisualEffect effect) {
    // The cast to an unsigned type turns a negative number into a huge one, so the single
    // comparison below catches both ends and falls back to "None".
    const auto number = static_cast<std::size_t>(effect);
    return EFFECTS[number < EFFECTS.size() ? number : 0];
}

std::string_view NameOf(BuffType type) {
    const auto number = static_cast<std::size_t>(type);
    return NAMES[number < NAMES.size() ? number : 0];
}

bool EnumFromText(std::string_view text, BuffType& value) { return FindName(NAMES, text, value); }

bool EnumFromText(std::string_view text, BuffMultiplier& value) {
    constexpr std::array<std::string_view, 11> KINDS = {"None", "SecondaryBuffCalculater_DontSelect", "Independent", "MaxHealth", "Defense",
                                                        "SpRate", "ActionSpeed", "SkillPower", "Attack", "MovingSpeed", "OverCrit"};
    return FindName(KINDS, text, value);
}

bool EnumFromText(std::string_view text, BuffVisualEffect& value) {
    return FindName(EFFECTS, text, value);
}

void BuffProperty::Describe(Fields& f) {
    f("buffType", buffType);
    f("amount", amount);
}

PropertyContainer::PropertyContainer(std::initializer_list<BuffProperty> entries) {
    // Each entry is copied into an object of its own, so the caller's list is not tied to the
    // sheet. A type given twice makes BuildIndex throw out of the constructor.
    for (const BuffProperty& entry : entries) properties.push_back(std::make_shared<BuffProperty>(entry));
    BuildIndex();
}

PropertyContainer::PropertyContainer(const PropertyContainer& other) { *this = other; }

PropertyContainer& PropertyContainer::operator=(const PropertyContainer& other) {
    // Without this test a self-assignment would clear the very list it is about to copy.
    if (this == &other) return *this;
    properties.clear();
    // New entries are made rather than pointers shared, so later changes to one sheet do not show
    // in the other. The order stays the same, which is why the index can be copied as it is.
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
        // at() throws for a type outside the array instead of writing past its end.
        std::int8_t& position = positions.at(static_cast<std::size_t>(entry->buffType));
        if (position) throw std::runtime_error("a stat sheet holds " + std::string(NameOf(entry->buffType)) + " twice");
        // Places count from 1 so that 0 can mean absent. For a list of Attack then MaxHP, Attack
        // gets 1 and MaxHP gets 2. The signed byte limits a place to 127.
        position = static_cast<std::int8_t>(++indexed);
    }
}

void PropertyContainer::Init() { BuildIndex(); }

int PropertyContainer::Find(BuffType type) const {
    const auto number = static_cast<std::size_t>(type);
    // Taking 1 away gives the list index and turns the 0 of an absent type into -1, the same
    // answer as for a type out of range.
    return number < positions.size() ? positions[number] - 1 : -1;
}

// A type the sheet lacks reads as 0 and is not added. The method is not const because the first
// read may convert the data or build the index.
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
    // Entries without an index would all look absent below, and the type would be added a second
    // time.
    if (!indexed && !properties.empty()) BuildIndex();
    std::int8_t& position = positions.at(static_cast<std::size_t>(type));
    if (!position) {
        properties.push_back(std::make_shared<BuffProperty>(BuffProperty{type, 0}));
        // The size after the push is the new entry's place counted from 1: a third entry gets 3
        // and is read back as properties[2].
        position = static_cast<std::int8_t>(properties.size());
        ++indexed;
    }
    // The reference points into an entry held by shared_ptr, so it outlives growth of the list,
    // but not the removal of the entry.
    return properties[position - 1]->amount;
}

void PropertyContainer::SetTypeValue(BuffType type, float value) { Amount(type) = value; }
// For a type not yet on the sheet, Amount first adds an entry of 0, so the sum starts from there.
void PropertyContainer::AddTypeValue(BuffType type, float value) { Amount(type) += value; }

bool PropertyContainer::IsContainBuffType(BuffType type) const {
    if (indexed) return Find(type) >= 0;
    // A const method cannot build the index, so an unindexed sheet is searched entry by entry.
    return std::any_of(properties.begin(), properties.end(), [type](const auto& entry) { return entry->buffType == type; });
}

void PropertyContainer::Clear() {
    properties.clear();
    ClearIndex();
}

void PropertyContainer::CopyPropertyContainer(const PropertyContainer& source) {
    // This copies the pointers, unlike operator=, so both sheets share their entries and an amount
    // changed through one shows in the other. A type added later goes into one list alone.
    properties = source.properties;
    Init();
}

void PropertyContainer::Describe(Fields& f) {
    f("properties", properties);
    if (!f.Reading()) return;
    // The list has just been read, so places from before no longer fit it. With the index cleared,
    // the first SetTypeValue builds a new one from what was read.
    ClearIndex();
    OrderedMap<BuffType, float> stats;
    f("stats", stats);
    // Values under "stats" come after the list, so they replace an amount of the same type or add
    // a new entry. They are looked for on reading only; writing puts out "properties" alone.
    for (const auto& [type, amount] : stats) SetTypeValue(type, amount);
}

} // namespace game
