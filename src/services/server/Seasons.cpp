#include "services/server/Seasons.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/text/Texts.h"
#include "services/Conditions.h"

namespace services {

using engine::DateTime;
using engine::Value;

namespace {
// Puts in the names and dates of one season.
struct Season {
    int number;  // from 1; less on a clock that was set back
    DateTime begin, end;

    Season(const DateTime& first, double days, const DateTime& today) {
        const double before = std::floor((today - first).TotalDays() / days);
        number = 1 + static_cast<int>(before);
        begin = first.AddDays(before * days);
        end = begin.AddDays(days);
    }

    // "Raid#" is "Raid" in the first season, then "Raid_2". Of "47/97#" each season has the next one.
    std::string Named(const std::string& name) const {
        if (!name.ends_with('#')) return name;
        const std::vector<std::string> names = engine::Split(name.substr(0, name.size() - 1), '/');
        if (names.size() > 1) return names[static_cast<std::size_t>(std::max(number - 1, 0)) % names.size()];
        return names.front() + (number == 1 ? "" : "_" + std::to_string(number));
    }

    // "today", "season+3" and "end-7" become that day's midnight.
    std::string Dated(const std::string& text) const {
        const DateTime events = number == 1 ? begin.AddDays(1 - Conditions::seasonDay) : begin;
        for (const auto& [word, day] : {std::pair("today", begin), std::pair("season", events), std::pair("end", end)})
            if (text.starts_with(word)) return day.AddDays(std::atoi(text.c_str() + std::strlen(word))).ToText();
        return text;
    }

    Value Filled(Value authored) const {
        if (authored.IsText()) return Dated(Named(authored.Text()));
        if (authored.IsArray())
            for (Value& item : authored.Items()) item = Filled(std::move(item));
        if (!authored.IsObject()) return authored;
        Value::Members members;
        for (auto& [name, value] : authored.Fields()) members.emplace_back(Named(name), Filled(std::move(value)));
        return members;
    }
};

// What is there stays as it is: operators may have changed it.
void AddMissing(Tree& tree, const Season& season, const std::string& path, const Value& authored) {
    if (!authored.IsObject()) return;
    for (const auto& [name, value] : authored.Fields()) {
        const std::string below = (path.empty() ? "" : path + "/") + season.Named(name);
        if (!name.ends_with('#')) AddMissing(tree, season, below, value);
        else if (tree.Read(below).IsNull()) tree.Write(below, season.Filled(value));
    }
}
}  // namespace

// Which season it is follows from the clock alone. So one that is wrong for a while costs nobody the events, nor what players have of them.
void BeginSeason(Tree& tree, const Value& authored, const DateTime& today) {
    if (tree.Keys("").empty()) return tree.Write("", Season(today, authored["Seasons"]["Days"].Fraction(), today).Filled(authored));
    if (tree.Read("Seasons").IsNull()) {  // an older server has its first day only in its welcome gift, and events of up to 97 days
        const Value gift = tree.Read("RedeemCode/Public/Welcome/StartDate");
        tree.Write("Seasons", Value::Members{{"FirstDay", gift.IsNull() ? today.ToText() : gift}, {"Days", 97}});
    }
    for (const auto& [name, value] : authored["GameSetting"].Fields())  // an older server names no films for the shop
        if (value.IsText() && tree.Read("GameSetting/" + name).IsNull()) tree.Write("GameSetting/" + name, value);
    const Value seasons = tree.Read("Seasons");
    const Season season(DateTime::Parse(seasons["FirstDay"].Text()).value(), seasons["Days"].Fraction(), today);
    if (seasons[season.Named("Begun#")].IsNull()) AddMissing(tree, season, "", authored);
}

}  // namespace services
