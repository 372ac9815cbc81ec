// Reads what the operators publish for the season.
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/database/ReadDated.h"
#include "game/cloud/database/Weeks.h"
#include "game/cloud/requests/Outbox.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/events/records/LimitEvent.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/events/records/RankingEvent.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/login/LoginEvent.h"
#include "game/shop/schedule/ShopAvailableSetting.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

const std::array<int, 10> FirebaseUtility::PICKUP_EPIC_MINION_POOL{21, 27, 28, 11, 25, 10, 18, 20, 19, 50};
const std::array<const char*, 6> FirebaseUtility::DESCENDED_BASIC_LOOP{"Descended_JapanFestival",  "Descended_HowlingPlateau",
                                                                       "Descended_AncientDungeon", "Descended_FireDungeon",
                                                                       "Descended_GhostHouse",     "Descended_DragonCave"};

namespace {
constexpr int PICKUP_EQUIPMENT_ADDITION = 15;  // generated pools and the token store show different items
constexpr int EQUIPMENT_BACKDROPS = 11;

std::string LivePath(const char* child) { return std::string("GameSetting/Live/") + FirebaseUtility::EVENT_TYPE + "/" + child; }

// Calls `use` for each child. One that can't be read is logged and left out; then it answers false.
template <class F> bool ForEachRecord(const Snapshot& node, F use) {
    bool areAllRead = true;
    for (const Snapshot& child : node.Children()) {
        try {
            use(child);
        } catch (const std::exception& error) {
            Log::Error("!!! JsonConvert error: " + child.Key() + ": " + error.what());
            areAllRead = false;
        }
    }
    return areAllRead;
}

// It becomes a part of paths below the player's node.
void CheckEventKey(const LimitEventBase& event) {
    if (event.EventKey.empty() || event.EventKey.find_first_of("/.#$[]") != std::string::npos)
        throw std::runtime_error("no key for an event");
}

void ReportRead(const char* reader, const Answer& answer) {
    if (!answer) FirebaseUtility::ErrorMessageHandle(std::string("FirebaseLoginManager.") + reader + " Error Caught: " + answer.message);
}

template <class T> std::shared_ptr<T> ReadRecord(const Value& written) {
    auto record = std::make_shared<T>();
    FromValue(written, *record);
    return record;
}

// Saves know an event by its key: of two with the same, the end of one would take the other's tokens. So only one counts: a store before
// other kinds, then the one that ends last.
template <class T> void AddRunning(std::vector<std::shared_ptr<T>>& running, std::shared_ptr<T> event) {
    if (!event) return;
    const auto rank = [](const LimitEventBase& of) {
        const auto* sale = dynamic_cast<const LimitEvent*>(&of);
        return std::pair(sale && !sale->EventMPProducts.empty(), of.GetEventEndDate());
    };
    const auto same = std::ranges::find(running, event->EventKey, &LimitEventBase::EventKey);
    if (same == running.end()) running.push_back(std::move(event));
    else if (rank(**same) < rank(*event)) *same = std::move(event);
}
}  // namespace

std::string FirebaseUtility::GetEventKey() { return LivePath("Event"); }
std::string FirebaseUtility::GetEditorPath() { return std::string("GameSetting/Editor/") + EVENT_TYPE + "/"; }
std::string FirebaseUtility::GetAddressableCatalogJsonPath() {
    return "https://content.example.org/Development/" + services::Device::platform + "/catalog_1.json";
}

// --- Events ---

constexpr const char* PERSONAL_EVENT = "PersonalEvent";  // node, and kind of the outbox: its key is the event

static const Outbox::Kind personalEvents(PERSONAL_EVENT, [](const std::string& eventKey, const Value& event, services::Reply<> reply) {
    services::Get().database->Write(Format("{0}/{1}/{2}", PERSONAL_EVENT, FirebaseLoginManager::userID, eventKey), event, std::move(reply));
});

static std::shared_ptr<LimitEventBase> ReadEvent(const std::string& json) {
    const Value written = Value::Parse(json);
    auto holds = [&json](const char* text) { return json.find(text) != std::string::npos; };
    std::shared_ptr<LimitEventBase> event;
    if (holds("GameModeBitField")) event = ReadRecord<PeriodBonusEvent>(written);
    else if (holds("DailyRewards")) event = ReadRecord<LoginEvent>(written);
    else if (holds("RewardAddressableKeys") || holds("LevelInfoKey")) event = ReadRecord<RaidBossEvent>(written);
    else if (holds("ViewResultEndDate")) event = ReadRecord<MiniGameRankingEvent>(written);
    else event = ReadRecord<LimitEvent>(written);

    CheckEventKey(*event);
    return event;
}

std::shared_ptr<LimitEventBase> FirebaseUtility::EventBaseDataHandle(const std::string& json, const DateTime& now) {
    const std::shared_ptr<LimitEventBase> event = ReadEvent(json);
    return event->StartDate <= now && !event->IsDone(now) ? event : nullptr;
}

// What was cleared in an event's dungeon counts until it is over, also when it is repeated under its key.
static void ForgetEnded(const std::vector<std::string>& ended, const LiveEvents& events) {
    for (const std::string& key : ended) {
        if (std::ranges::count(events.running, key, &LimitEventBase::EventKey) > 0) continue;
        Log::Info("event ended" + key);
        FirebaseUtility::clear_clearedDescendedDungeons(key);
    }
}

void FirebaseUtility::CheckEvent(services::Reply<LiveEvents> reply) {
    checkIfShouldClearDescendedDungeons();
    const auto events = std::make_shared<LiveEvents>();
    const auto take = [events](const Answer& answer, const Snapshot& node) {
        ReportRead("CheckEvent", answer);
        const DateTime now = GetDateTime();
        std::vector<std::string> ended;
        const bool areAllRead = ForEachRecord(node, [&](const Snapshot& child) {
            const std::shared_ptr<LimitEventBase> event = ReadEvent(child.Json());
            if (event->IsDone(now)) ended.push_back(event->EventKey);
            else if (event->StartDate <= now) AddRunning(events->running, event);
        });
        events->isWhole = events->isWhole && areAllRead;
        ForgetEnded(ended, *events);
    };
    ReadDated(GetEventKey(), [reply, take, events](const Answer& answer, const Snapshot& live) {
        take(answer, live);
        const std::string& user = FirebaseLoginManager::userID;
        if (!live.Exists() || user.empty()) return reply(answer, *events);
        const std::string own = std::string(PERSONAL_EVENT) + "/" + user;
        ReadDated(own, [reply, take, events](const Answer& answer, const Snapshot& personal) {
            take(answer, personal);
            const Value unsent = Outbox::Waiting(PERSONAL_EVENT, LoginEvent::NewbieLoginEventKey);
            if (!unsent.IsNull()) AddRunning(events->running, EventBaseDataHandle(unsent.ToJson(), GetDateTime()));
            reply(answer, *events);
        });
    });
}

void FirebaseUtility::UploadPersonalEvent(const LimitEventBase& event) {
    Value record;
    Fields::Writer(record).Write(event);
    Outbox::Put(PERSONAL_EVENT, event.EventKey, record);
}

void FirebaseUtility::CheckLoginEvent(services::Reply<std::vector<std::shared_ptr<LoginEvent>>> reply) {
    ReadDated(LivePath("LoginEvent"), [reply = std::move(reply)](const Answer& answer, const Snapshot& node) {
        ReportRead("CheckLoginEvent", answer);
        std::vector<std::shared_ptr<LoginEvent>> events;
        const DateTime now = GetDateTime();
        ForEachRecord(node, [&](const Snapshot& child) {
            auto event = ReadRecord<LoginEvent>(child.Get());
            CheckEventKey(*event);
            if (event->StartDate <= now && !event->IsDone(now)) AddRunning(events, std::move(event));
        });
        reply(answer, events);
    });
}

void FirebaseUtility::CheckShopAvailableSetting(services::Reply<std::shared_ptr<ShopAvailableSetting>> reply) {
    const auto read = [reply = std::move(reply)](const Answer& answer, const Snapshot& node) {
        if (!answer) return reply(answer, nullptr);
        auto setting = std::make_shared<ShopAvailableSetting>();
        if (!World::Try("ShopAvailableSetting", [&] { FromValue(node.Get(), *setting); })) setting->HideAll();
        reply(answer, setting);
    };
    services::Get().database->Read(LivePath("ShopAvailableSetting"), read);
}

// --- Pick-up pools ---

std::shared_ptr<LuckyDrawData> FirebaseUtility::FitGapPickUpData(const DateTime& start, const DateTime& end, LuckyDrawPool::Type type) {
    auto pool = std::make_shared<LuckyDrawData>();
    pool->StartDate = start;
    pool->EndDate = end;
    pool->PoolType = type;
    const int week = WeeksBetween(DateTime(2023, 3, 20), start);  // a Monday
    if (type == LuckyDrawPool::Type::Minion) {
        pool->ID = EntryOfWeek(PICKUP_EPIC_MINION_POOL, week);
    } else if (type == LuckyDrawPool::Type::Equipment) {
        pool->ID = EntryOfWeek(MPSTORE_RARE_EQUIPMENT_POOL, week + PICKUP_EQUIPMENT_ADDITION);
        pool->EquipmentBGID = FloorModulo(week, EQUIPMENT_BACKDROPS) + 1;
    }
    pool->InitServerData();
    return pool;
}

namespace {
using PoolList = std::vector<std::shared_ptr<LuckyDrawData>>;

// From now on something is always on offer, until the end of the last published pool. Draws are counted by a pool's start, which so must
// not move with the day: a gap begins with `lastEnd`, of those that are over, or with this week, and has a pool for each week.
void FillGaps(PoolList& pools, LuckyDrawPool::Type type, const DateTime& now, const DateTime& lastEnd) {
    const DateTime monday = NextDay(now, 1), farAway = now.AddDays(365);  // an operator's slip makes no thousands of pools
    DateTime covered = std::max(lastEnd, monday.AddDays(-7));
    const auto fillUntil = [&](const DateTime& end) {
        while (covered < end) {
            const DateTime start = std::exchange(covered, covered < farAway ? std::min(NextDay(covered, 1), end) : end);
            if (now < covered) pools.push_back(FirebaseUtility::FitGapPickUpData(start, covered, type));
        }
    };
    const PoolList published = std::exchange(pools, {});
    if (published.empty()) fillUntil(monday.AddDays(7));
    for (const std::shared_ptr<LuckyDrawData>& pool : published) {
        fillUntil(pool->StartDate);
        pools.push_back(pool);
        covered = pool->EndDate;
    }
}
}  // namespace

void FirebaseUtility::GetPickUpData(services::Reply<PickUpPools> reply) {
    ReadDated(LivePath("PickUpPool"), [reply = std::move(reply)](const Answer& answer, const Snapshot& node) {
        ReportRead("GetPickUpData", answer);
        PickUpPools pools{{LuckyDrawPool::Type::Equipment, {}}, {LuckyDrawPool::Type::Minion, {}}};
        if (!node.Exists()) return reply(answer, pools);
        const DateTime now = GetDateTime();
        std::map<LuckyDrawPool::Type, DateTime> lastEnds;
        pools.isWhole = ForEachRecord(node, [&](const Snapshot& child) {
            auto pool = ReadRecord<LuckyDrawData>(child.Get());
            DateTime& lastEnd = lastEnds[pool->PoolType];
            if (now >= pool->EndDate) return void(lastEnd = std::max(lastEnd, pool->EndDate));
            if (!pools.contains(pool->PoolType)) return Log::Warning("a pick-up pool of another kind: " + child.Key());
            pool->InitServerData();
            pools[pool->PoolType].push_back(std::move(pool));
        });
        for (auto& [type, list] : pools) {
            std::stable_sort(list.begin(), list.end(), [](const auto& a, const auto& b) { return a->StartDate < b->StartDate; });
            FillGaps(list, type, now, lastEnds[type]);
        }
        reply(answer, pools);
    });
}

// --- Descended dungeons ---

namespace {
using Dungeons = OrderedMap<std::string, std::shared_ptr<DescendedLevel>>;

// Of today, or so many days ahead. Until August 2025 the loop lacked its first entry.
std::string BasicDungeon(const DateTime& today, int ahead) {
    const auto& loop = FirebaseUtility::DESCENDED_BASIC_LOOP;
    const int count = static_cast<int>(loop.size());
    const int days = (today - DateTime(2025, 8, 7)).Days(), olderDays = (today - DateTime(2024, 3, 3)).Days();
    const int index = today >= DateTime(2025, 8, 7) ? (days + ahead) % count : FloorModulo(olderDays + ahead, count - 1) + 1;
    return loop[static_cast<std::size_t>(index)];
}

// The latest of a key counts, but one that is yet to begin closes none that is open.
void Add(Dungeons& dungeons, const std::shared_ptr<DescendedLevel>& level, const DateTime& now) {
    level->isAvailable = level->StartDate <= now;
    const std::shared_ptr<DescendedLevel> known = dungeons.Get(level->LevelInfoKey);
    if (level->isAvailable || !known || !known->isAvailable) dungeons.insert_or_assign(level->LevelInfoKey, level);
}

void AddBasic(Dungeons& dungeons, const std::string& key, const DateTime& start, const DateTime& end, const DateTime& now) {
    const auto level = std::make_shared<DescendedLevel>();
    level->LevelInfoKey = key;
    level->StartDate = start;
    level->EndDate = end;
    Add(dungeons, level, now);
}

void AddLive(Dungeons& dungeons, const std::shared_ptr<DescendedLevel>& level, const DateTime& now) {
    if (!level || now >= level->EndDate) return;
    Add(dungeons, level, now);
    const auto loop = std::dynamic_pointer_cast<BossLoopLevel>(level);
    if (!loop) return;
    for (const std::shared_ptr<DescendedLevel>& stage : loop->bossLoopLevels) {
        if (!stage) continue;
        stage->EndDate = loop->EndDate;
        stage->parentBossLoopKey = loop->LevelInfoKey;
        Add(dungeons, stage, now);
    }
}
}  // namespace

void FirebaseUtility::CheckDescendedLevel(services::Reply<Dungeons> reply) {
    ReadDated(LivePath("DescendedLevels"), [reply = std::move(reply)](const Answer& answer, const Snapshot& node) {
        ReportRead("CheckDescendedLevel", answer);
        Dungeons dungeons;
        if (!IsClockSet()) return reply(answer, dungeons);
        const DateTime now = GetDateTime(), today = now.Date(), tomorrow = today.AddDays(1);
        AddBasic(dungeons, BasicDungeon(today, 0), now, tomorrow, now);
        AddBasic(dungeons, BasicDungeon(today, 1), tomorrow, tomorrow.AddDays(1), now);
        ForEachRecord(node, [&](const Snapshot& child) {
            std::shared_ptr<DescendedLevel> level;
            FromValue(child.Get(), level);
            AddLive(dungeons, level, now);
        });
        reply(answer, dungeons);
    });
}

}  // namespace game
