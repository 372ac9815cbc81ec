#include "game/combat/buffs/BuffLedger.h"

namespace game {

void BuffLedger::Refresh(PropertyContainer& sheet, BuffType type) {
    const auto original =
        std::find_if(originals.begin(), originals.end(), [&](const Original& o) { return o.sheet == &sheet && o.type == type; });
    float value = original == originals.end() ? 0 : original->amount;
    bool any = false;
    for (const Entry& entry : entries) {
        if (entry.sheet != &sheet || entry.type != type) continue;
        any = true;
        if (type == BuffType::SPRate) value *= 1 + entry.amount;
        else value += entry.amount;
    }
    sheet.SetTypeValue(type, value);
    if (!any && original != originals.end()) originals.erase(original);
}

void BuffLedger::Put(const std::shared_ptr<Buff>& buff, BuffType type, float amount, PropertyContainer* sheet) {
    if (sheet) {
        const bool known =
            std::any_of(originals.begin(), originals.end(), [&](const Original& o) { return o.sheet == sheet && o.type == type; });
        const float neutral = type == BuffType::SPRate ? 1 : 0;
        if (!known) originals.push_back({sheet, type, sheet->IsContainBuffType(type) ? sheet->GetTypeValue(type) : neutral});
    }
    entries.push_back({buff, type, amount, sheet});
    if (sheet) Refresh(*sheet, type);
}

bool BuffLedger::Take(const std::shared_ptr<Buff>& buff, BuffType type) {
    const auto found =
        std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) { return entry.buff == buff && entry.type == type; });
    if (found == entries.rend()) return false;
    PropertyContainer* sheet = found->sheet;
    entries.erase(std::next(found).base());
    if (sheet) Refresh(*sheet, type);
    return true;
}

int BuffLedger::Count(const std::shared_ptr<Buff>& buff, BuffType type) const {
    return static_cast<int>(
        std::count_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.buff == buff && entry.type == type; }));
}

std::optional<float> BuffLedger::Latest(BuffType type) const {
    const auto found = std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) { return entry.type == type; });
    return found == entries.rend() ? std::nullopt : std::optional(found->amount);
}

std::vector<BuffType> BuffLedger::TypesOf(const std::shared_ptr<Buff>& buff) const {
    std::vector<BuffType> types;
    for (const Entry& entry : entries)
        if (entry.buff == buff && std::find(types.begin(), types.end(), entry.type) == types.end()) types.push_back(entry.type);
    return types;
}

void BuffLedger::CopyFrom(const BuffLedger& other, BuffType type, float factor,
                          const std::vector<std::pair<PropertyContainer*, PropertyContainer*>>& sheets) {
    const std::vector<Entry> theirs = other.entries;
    for (const Entry& entry : theirs)
        for (const auto& [from, to] : sheets)
            if (entry.type == type && entry.sheet == from) Put(entry.buff, type, entry.amount * factor, to);
}

}  // namespace game
