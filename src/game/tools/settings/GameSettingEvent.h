#pragma once

#include <memory>
#include <string>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace services {
class Snapshot;
}

namespace game {

class DescendedLevel;
class LimitEvent;
class LoginEvent;
class LuckyDrawData;

// The records of one season in the editors' tree, by their keys.
struct GameSettingEvent {
    template <class T> using Records = OrderedMap<std::string, std::shared_ptr<T>>;
    Records<DescendedLevel> DescendedLevels;
    Records<LimitEvent> Events;
    Records<LoginEvent> LoginEvents;
    Records<LuckyDrawData> PickUpPools;

    struct Period {
        std::string key;
        DateTime start, end;
    };

    static GameSettingEvent Read(const services::Snapshot& season);  // what can't be read is logged and left out
    GameSettingEvent NotEndedAt(const DateTime& now) const;
    std::vector<Period> Periods() const;  // of all records
    std::string DateRange() const;        // "1/3 - 20/4"; empty without records

private:
    template <class Self, class Visitor> static void ForEachKind(Self& season, Visitor visit);
};

}  // namespace game
