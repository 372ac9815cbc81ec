#include "player/script/sweep/Worth.h"

#include "services/server/Server.h"

namespace script {

using engine::Value;

namespace {
const char* const BALANCES[] = {"iap_coin",
                                "iap_gem",
                                "iap_minionUpgradeItem",
                                "iap_epicMinionUpgradeItem",
                                "mp_minionMP",
                                "mp_equipmentMP",
                                "mp_emarald",
                                "eq_enhancementStone",
                                "normal_level",
                                "nightmare_level",
                                "pl_playerLevel",
                                "s_stamina"};
const char* const COUNTED[] = {
    "eq_equipments",   "p_minionLevels", "h_heroLevels", "iap_boughtLimitSale", "iap_boughtLimitSale_byGems", "r_redeemedCodes",
    "r_receivedGifts", "pl_ownedIcons",  "owedDraws"};
const char* const SUMMED[] = {"p_minionCards",     "p_minionLevels",    "h_heroLevels",      "iap_drawCounts",      "m_redeemRecords",
                              "mp_eventMPRecords", "mp_purchaseRecord", "rbb_redeemRecords", "de_dailyEventRecord", "sl_todayQuestCounts"};

std::int64_t Total(const Value& value) {
    if (value.IsNumber()) return static_cast<std::int64_t>(value.Fraction());
    std::int64_t total = 0;
    if (value.IsArray())
        for (const Value& item : value.Items()) total += Total(item);
    if (value.IsObject())
        for (const auto& [key, item] : value.Fields()) total += Total(item);
    return total;
}

// Of lists by hero, which the server gives back as an object or as a list.
std::int64_t Entries(const Value& lists) {
    std::size_t count = 0;
    if (lists.IsArray())
        for (const Value& list : lists.Items()) count += list.Size();
    if (lists.IsObject())
        for (const auto& [key, list] : lists.Fields()) count += list.Size();
    return static_cast<std::int64_t>(count);
}
}  // namespace

Worth WorthOf(const Value& save) {
    Worth worth;
    for (const char* field : BALANCES) worth[field] = save[field].IsNull() ? 0 : save[field].Whole();
    for (const char* field : COUNTED) worth[std::string(field) + " held"] = static_cast<std::int64_t>(save[field].Size());
    for (const char* field : SUMMED) worth[field] = Total(save[field]);
    for (const auto& [id, item] : save["eq_equipments"].Fields()) {
        worth["items' levels"] += Total(item["level"]);
        worth["items' rarities"] += Total(item["rare"]);
    }
    return worth;
}

Worth WorthBeside(const std::string& user) {
    constexpr std::int64_t MS_PER_DAY = 86'400'000;
    services::Server& server = services::Server::Get();
    Worth worth;
    for (const std::string& path : server.rights.OwnNodes(user, server.tree)) {
        const Value node = server.tree.Read(path);
        if (node.IsNull()) continue;
        if (path.starts_with("PeriodPass/")) worth["pass days"] += node.Whole() / MS_PER_DAY;
        if (path.starts_with("RedeemCode/")) worth["gifts"] += static_cast<std::int64_t>(node.Size());
        if (path.starts_with("PersonalEvent/")) worth["own events"] += static_cast<std::int64_t>(node.Size());
        if (path.find("/ScoreList/") != path.npos) ++worth["places in rankings"];
        if (path.find("/Record/") == path.npos) continue;
        worth["event points"] += Total(node["totalRewardScore"]);
        worth["results"] += Entries(node["PreviousRecords"]);
    }
    return worth;
}

Worth Difference(const Worth& to, const Worth& from) {
    Worth difference = to;
    for (const auto& [field, amount] : from) difference[field] -= amount;
    std::erase_if(difference, [](const auto& entry) { return entry.second == 0; });
    return difference;
}

Worth Sum(Worth of, const Worth& more) {
    for (const auto& [field, amount] : more) of[field] += amount;
    return of;
}

std::string ToText(const Worth& worth) {
    std::string text;
    for (const auto& [field, amount] : worth)
        text += (text.empty() ? "" : ", ") + field + (amount > 0 ? " +" : " ") + std::to_string(amount);
    return text.empty() ? "nothing" : text;
}

}  // namespace script
