/*
 * Reads the four kinds of dated records of a season from a database node, and answers questions
 * about their dates. ForEachKind is the shared path: Read, NotEndedAt and Periods each hand it a
 * visitor, which gets the name of the child node and the matching map. DateRange builds on
 * Periods.
 */
#include "game/tools/settings/GameSettingEvent.h"

#include "engine/text/Texts.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/events/records/LimitEvent.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/login/LoginEvent.h"
#include "services/Database.h"

namespace game {

// Self is deduced, so the same list serves a season being filled and a const one. A kind added
// here is taken up by reading, filtering and dates alike; its record type needs StartDate and
// EndDate.
template <class Self, class Visitor> void GameSettingEvent::ForEachKind(Self& season, Visitor visit) {
    visit("DescendedLevels", season.DescendedLevels);
    visit("Event", season.Events);
    visit("LoginEvent", season.LoginEvents);
    visit("PickUpPool", season.PickUpPools);
}

GameSettingEvent GameSettingEvent::Read(const services::Snapshot& node) {
    GameSettingEvent season;
    ForEachKind(season, [&]<class T>(const char* child, Records<T>& records) {
        for (const services::Snapshot& written : node.Child(child).Children()) {
            const auto record = std::make_shared<T>();
            // The try stands inside the loop, so one unreadable record doesn't cost the others.
            // The record enters the map after FromValue has succeeded, so a half-filled one is
            // never kept.
            try {
                FromValue(written.Get(), *record);
                records[written.Key()] = record;
            } catch (const std::runtime_error& error) {
                Log::Error(std::string("!!! JsonConvert error: ") + error.what());
            }
        }
    });
    return season;
}

GameSettingEvent GameSettingEvent::NotEndedAt(const DateTime& now) const {
    // The copy has maps of its own but shares the records through their pointers: erasing leaves
    // this season whole, while changing a record would show in both.
    GameSettingEvent rest = *this;
    ForEachKind(rest, [&](const char*, auto& records) {
        // Loops over a copy of the map, because erasing from the map being walked could upset the
        // loop and the `key` it refers to. A record that ends exactly at `now` goes too.
        for (const auto all = records; const auto& [key, record] : all)
            if (record->EndDate <= now) records.erase(key);
    });
    return rest;
}

std::vector<GameSettingEvent::Period> GameSettingEvent::Periods() const {
    std::vector<Period> periods;
    ForEachKind(*this, [&](const char* kind, const auto& records) {
        for (const auto& [key, record] : records) periods.push_back({std::string(kind) + "/" + key, record->StartDate, record->EndDate});
    });
    return periods;
}

std::string GameSettingEvent::DateRange() const {
    const std::vector<Period> periods = Periods();
    // min and max below need at least one element.
    if (periods.empty()) return {};
    // The two ends may come from different records: 1 March to 10 March and 5 March to 20 April
    // give "1/3 - 20/4".
    const DateTime first = std::ranges::min(periods, {}, &Period::start).start, last = std::ranges::max(periods, {}, &Period::end).end;
    return Format("{0}/{1} - {2}/{3}", first.Day(), first.Month(), last.Day(), last.Month());
}

}  // namespace game
