#include "services/server/RankRewards.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "engine/text/Numbers.h"
#include "services/Database.h"

namespace services {

using engine::DateTime;
using engine::Value;

namespace {
using Places = std::map<std::string, int>;  // by player; 0 is the leader

// Players wrote these records: what is no number counts nothing.
double NumberOf(const Value& value) { return value.IsNumber() ? value.Fraction() : 0; }
double NumberIn(const Snapshot& record, const char* field) { return NumberOf(record.Get()[field]); }

// The best score leads, and of equal ones the earlier, as the game shows it. A player's best place in any list counts.
// A player can write only the entry that has their id as its name. There may be any number of them, so no list is read as a whole.
void AddPlaces(Tree& tree, const std::string& list, Places& places) {
    std::vector<std::tuple<double, double, std::string>> ranked;
    for (const std::string& key : tree.Keys(list)) {
        const std::string entry = list + "/" + key;
        if (engine::ParseInt(key)) AddPlaces(tree, entry, places);  // of a tag, or in a raid of a hero
        else if (const double score = NumberOf(tree.Read(entry + "/score")); score > 0)
            ranked.emplace_back(-score, NumberOf(tree.Read(entry + "/dateTime_ms")), key);
    }
    std::ranges::sort(ranked);
    for (int place = 0; const auto& [score, time, player] : ranked) {
        int& best = places.try_emplace(player, place).first->second;
        best = std::min(best, place++);
    }
}

// In the form of the operators' gifts; none for a place that wins nothing.
Value GiftFor(int place, const Snapshot& event, const DateTime& today) {
    constexpr std::pair<int, const char*> AMOUNTS[]{{0, "Coin"}, {1, "Gem"},      {5, "Stone"},  // by the reward's "contentType"
                                                    {6, "Ruby"}, {7, "Amethyst"}, {13, "Emerald"}};
    for (const Snapshot& band : event.Child("RankingRewardDatas").Children()) {
        const double first = NumberIn(band, "RankUpperBound"), last = NumberIn(band, "RankLowerBound");
        if (place < first || (last >= 0 && place > last)) continue;
        // A clock that is ahead sends it too early: then it waits for the event's end.
        Value gift = Value::Members{{"StartDate", event.Child("EndDate").Text()},
                                    {"ExpireDate", today.AddDays(365).ToText()},  // who stays away for some seasons finds it
                                    {"MsgKey", "GiftBoxMsg_RankingReward"}};
        if (place == 0) {  // a trophy: it stays in the gift box until its owner unlocks it
            gift.Set("NoEndDate", true);
            gift.Set("GiftIconKey", "Icon_Trophy");
            gift.Set("MsgKey", "GiftBoxMsg_FirstPlace");
        }
        for (const Snapshot& reward : band.Child("RewardContents").Children())
            for (const auto& [kind, field] : AMOUNTS)
                if (NumberIn(reward, "contentType") == kind) gift.Set(field, reward.Get()["firstValue"]);
        return gift;
    }
    return {};
}

// One that would last as long as today's, or longer, may come from a clock that was ahead, for a place that is another one by now.
bool MayBeTooEarly(Tree& tree, const std::string& path, const Value& gift) {
    return Snapshot("", tree.Read(path + "/ExpireDate")).Text() >= gift["ExpireDate"].Text();
}

void Reward(Tree& tree, const Snapshot& event, const DateTime& today) {
    const std::string key = event.Child("EventKey").Text(), board = "Leaderboard/Live/" + key;
    Places places;
    AddPlaces(tree, board + "/ScoreList", places);
    for (const auto& [player, place] : places) {
        const std::string path = "RedeemCode/" + player + "/Self-" + key;
        const std::string mark = board + "/Rewarded/" + player;  // it outlasts the gift, which its player throws away
        const Value gift = GiftFor(place, event, today);
        if (gift.IsNull() || (!tree.Read(mark).IsNull() && !MayBeTooEarly(tree, path, gift))) continue;
        tree.Write(path, gift);
        tree.Write(mark, true);
    }
}
}  // namespace

void SendRankRewards(Tree& tree, const DateTime& today) {
    for (const std::string& season : tree.Keys("GameSetting/Live")) {
        for (const Snapshot& event : Snapshot("", tree.Read("GameSetting/Live/" + season + "/Event")).Children()) {
            const std::optional<DateTime> end = DateTime::Parse(event.Child("EndDate").Text());
            if (end && *end <= today && event.Child("RankingRewardDatas").Exists()) Reward(tree, event, today);
        }
    }
}

}  // namespace services
