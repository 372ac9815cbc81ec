#include "game/cloud/account/SaveCopies.h"

#include <algorithm>

namespace game {

namespace {
constexpr int KEPT_TURNS = 8;  // of a device: a backup that is older may lead to a question

// No device's id holds a colon.
bool IsOf(const std::string& device, const std::string& turn) { return turn == device || turn.starts_with(device + ":"); }

// Of all devices where none is named. One device at a time writes the online copy, so a copy that holds another one's latest turn holds
// all before it, too.
bool HoldsLatest(const Turns& copy, const Turns& other, const std::string& device = {}) {
    const auto counts = [&](const std::string& turn) { return device.empty() || IsOf(device, turn); };
    int latest = 0;
    for (const auto& [turn, version] : other)
        if (counts(turn)) latest = std::max(latest, version);
    return std::ranges::none_of(other, [&](const auto& entry) {
        const auto& [turn, version] = entry;
        return counts(turn) && version == latest && copy.Get(turn) < version;
    });
}
}  // namespace

GoesOn WhichGoesOn(const SaveCopies& copies) {
    const bool isBehind = copies.isDamaged || !HoldsLatest(copies.here, copies.online);
    const bool isAhead = !HoldsLatest(copies.online, copies.here, copies.device);
    if (isAhead) return isBehind ? GoesOn::Ask : GoesOn::Here;
    return isBehind || !copies.isNewest ? GoesOn::Online : GoesOn::Here;
}

void NoteTurn(Turns& turns, const std::string& device, const std::string& start, int version) {
    turns[device] = version;  // an older game that goes on here looks for this one
    turns[device + ":" + start] = version;
    const auto isOwn = [&device](const auto& entry) { return IsOf(device, entry.first); };
    if (std::ranges::count_if(turns, isOwn) <= KEPT_TURNS) return;
    turns.erase(std::ranges::min_element(turns, {}, [&](const auto& entry) { return isOwn(entry) ? entry.second : INT32_MAX; }));
}

}  // namespace game
