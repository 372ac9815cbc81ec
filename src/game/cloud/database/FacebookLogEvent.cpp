#include "game/cloud/database/FacebookLogEvent.h"

#include <algorithm>

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/events/records/LimitEvent.h"
#include "game/run/levels/LevelManager.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

using services::Analytics;
using services::Answer;
using services::Snapshot;

namespace {
using Kind = FacebookLogEvent::TrackingEvent;
using Data = std::vector<Value>;

std::string Prefix() { return "/Analyticz/" + ReplaceAll(services::Device::version, ".", "-"); }

std::string TextAt(const Data& data, std::size_t index) { return data[index].ToText(); }

// A game mode by its name.
std::string ModeOf(const Data& data) {
    return data[0].IsWhole() ? std::string(NameOf(static_cast<GameMode>(data[0].Whole()))) : TextAt(data, 0);
}

std::string StageOf(const Data& data) { return TextAt(data, 1) + "-" + TextAt(data, 2); }

// None until the game has loaded it.
template <class T> std::shared_ptr<T> Table(std::shared_ptr<T> PartyManager::* table) {
    return PartyManager::instance ? (*PartyManager::instance).*table : nullptr;
}

// None without a save or a known leader.
std::shared_ptr<HeroScriptData> Leader() {
    const std::shared_ptr<PlayerSaveData> save = PlayerSaveDataManager::data;
    const std::shared_ptr<HeroDatabase> heroes = Table(&PartyManager::heroDatabase);
    return save && heroes && heroes->datas.Has(save->h_leader) ? heroes->datas[save->h_leader] : nullptr;
}

void Count(const std::string& path, int count = 1) { FacebookLogEvent::MutateData(Prefix() + path, count); }

void Progress(Analytics::Progression status, const Data& data) {
    services::Get().analytics->Progress(status, ModeOf(data), TextAt(data, 1), TextAt(data, 2));
}

// --- One function for each kind that needs more than a path ---

void Lose(const Data& data) {
    Progress(Analytics::Progression::Fail, data);
    const std::shared_ptr<HeroScriptData> leader = Leader();
    if (!leader) return;
    const int level = PlayerSaveDataManager::data->h_heroLevels.Get(leader->ID);
    Count("/Lose/" + ModeOf(data) + "/" + StageOf(data) + "/" + leader->Name + "/" + ToText(level));
}

void StartGame(const Data& data) {
    const std::shared_ptr<HeroScriptData> leader = Leader();
    if (!leader || !PlayerSaveDataManager::data->h_heroLevels.contains(leader->ID)) return;
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    const std::shared_ptr<MinionDatabase> minions = Table(&PartyManager::minionDatabase);
    for (const int minion : save.p_usingMinion) {
        if (minion == PlayerSaveData::EMPTY_MINION || !minions || !minions->datas.Has(minion)) continue;
        FacebookLogEvent::Tracking(Kind::MinionUse, {data[0], data[1], minions->datas[minion]->Name, save.p_minionLevels.Get(minion)});
    }
    Progress(Analytics::Progression::Start, data);
    Count("/StartGame/" + StageOf(data) + "/" + leader->Name + "/" + ToText(save.h_heroLevels.at(leader->ID)));
}

void FirstClear(const std::string& kind, const Data& data) {
    const std::shared_ptr<HeroScriptData> leader = Leader();
    if (!leader) return;
    const std::string stage = ModeOf(data) + "/" + StageOf(data);
    Count("/" + kind + "Overview/" + stage);
    Count("/" + kind + "Detail/" + stage + "/" + TextAt(data, 4) + "/" + leader->Name);
}

void SpendCurrency(const Data& data) {
    const double amount = data[1].IsNumber() ? data[1].Fraction() : 0;
    if (amount <= 0) return;
    services::Get().analytics->Spend(TextAt(data, 0), static_cast<float>(amount), TextAt(data, 2), TextAt(data, 3));
    Count("/Spend/" + TextAt(data, 0) + "/" + TextAt(data, 3) + "/" + TextAt(data, 1));
}

void LuckyDraw(const Data& data) {
    if (!data[1].IsArray()) return;
    const std::string day = "/LuckyDraw/" + TextAt(data, 0) + "/" + FirebaseUtility::GetDateTime().Format("yyyy-MM-dd") + "/";
    for (const Value& item : data[1].Items()) Count(day + item.ToText());
}

// The first content of that kind in the event's product; none when either is missing.
std::shared_ptr<BundleContent> ContentOf(const LimitEvent& event, const std::string& product, BundleContent::ContentType kind) {
    for (const LimitIAPProduct& sold : event.Products) {
        if (IAPManager::NameOf(sold.productEnum) != product) continue;
        const auto found = std::find_if(sold.contents.begin(), sold.contents.end(),
                                        [kind](const auto& content) { return content && content->contentType == kind; });
        return found == sold.contents.end() ? nullptr : *found;
    }
    return nullptr;
}

// What a bundle sells, as its counter names it; empty when it can't be told.
std::string BundleSuffix(const LimitEvent& event, const std::string& product) {
    if (product.starts_with("GemsSpecialSale")) return "Gems";
    if (product.starts_with("SpecialBundle") || product.starts_with("LegendSpecialBundle")) return "SpecialBundle";
    const bool isMinion = product.starts_with("MinionBundle"), isLegend = product.starts_with("LegendMinionBundle");
    if (isMinion || isLegend) {
        const auto content = ContentOf(event, product, BundleContent::ContentType::Minion);
        const auto minions = Table(&PartyManager::minionDatabase);
        if (!content || !minions || !minions->datas.Has(content->firstValue)) return {};
        return (isLegend ? "LegendMinionBundle-" : "MinionBundle-") + minions->datas[content->firstValue]->Name;
    }
    if (product.starts_with("EquipmentBundle")) {
        const auto content = ContentOf(event, product, BundleContent::ContentType::Equipment);
        const auto items = Table(&PartyManager::equipmentDatabase);
        if (!content || !items || !items->data.Has(content->firstValue)) return {};
        return "EquipmentBundle-" + items->data[content->firstValue]->Name;
    }
    return product;
}

void BundlePurchase(const Data& data) {
    if (!data[1].IsShared() || !data[1].SharedRecord()) return;
    const auto& event = *static_cast<const LimitEvent*>(data[1].SharedRecord().get());
    const std::string suffix = BundleSuffix(event, TextAt(data, 0));
    if (!suffix.empty()) Count("/InAppPurchase/EventBundle/" + event.EventKey + "/" + suffix);
}

std::size_t NeededValues(Kind kind) {
    switch (kind) {
        case Kind::Lose:
        case Kind::Win:
        case Kind::StartGame:
        case Kind::Relive: return 3;
        case Kind::MinionUse:
        case Kind::SpendCurrency:
        case Kind::MPStorePurchase: return 4;
        case Kind::FirstClear:
        case Kind::FirstClearWithSubLevel:
        case Kind::NewbieProgress: return 5;
        case Kind::LuckyDraw:
        case Kind::BundlePurchase: return 2;
        default: return 1;
    }
}
}  // namespace

void FacebookLogEvent::Tracking(TrackingEvent kind, const std::vector<Value>& data) {
    if (data.empty() || data.size() < NeededValues(kind)) return;
    switch (kind) {
        case Kind::Lose: return Lose(data);
        case Kind::Win: Progress(Analytics::Progression::Complete, data); return Count("/Win/" + ModeOf(data) + "/" + StageOf(data));
        case Kind::StartGame: return StartGame(data);
        case Kind::MinionUse:
            return Count("/UseMinion/" + ModeOf(data) + "/" + TextAt(data, 1) + "/" + TextAt(data, 2) + "/" + TextAt(data, 3));
        case Kind::SelectAbility:
            if (const auto leader = Leader()) Count("/SelectAbility/" + leader->Name + "/" + TextAt(data, 0));
            return;
        case Kind::Relive: return Count("/Revive/" + ModeOf(data) + "/" + TextAt(data, 1) + "/" + TextAt(data, 2));
        case Kind::Tutorial: return Count("/TutorialProgress/" + TextAt(data, 0));
        case Kind::FirstClear: return FirstClear("FirstClear", data);
        case Kind::FirstClearWithSubLevel: return FirstClear("FirstClearWithSubLevel", data);
        case Kind::WatchAds: return Count("/WatchAds/" + TextAt(data, 0));
        case Kind::SpendCurrency: return SpendCurrency(data);
        case Kind::Purchase: return Count("/InAppPurchase/" + TextAt(data, 0));
        case Kind::MPStorePurchase:
            return Count("/MPStorePurchase/" + TextAt(data, 0) + "/" + TextAt(data, 1) + "-" + TextAt(data, 2),
                         ParseInt(TextAt(data, 3)).value_or(0));
        case Kind::LuckyDraw: return LuckyDraw(data);
        case Kind::BundlePurchase: return BundlePurchase(data);
        case Kind::NewbieProgress:
            return Count("/NewbieProgress-" + TextAt(data, 0) + "/" + StageOf(data) + "-" + TextAt(data, 3) + "(" + TextAt(data, 4) + ")");
        case Kind::RaidBoss: return Log::Info("a raid boss has no counter");
    }
}

void FacebookLogEvent::MutateData(const std::string& path, int count) {
    if (path.find_first_not_of(' ') == std::string::npos) return;
    // The first count is a whole number, later sums are singles.
    auto add = [count](const Value& now) {
        return now.IsNull() ? Value(count) : Value(ParseFloat(now.ToText()).value_or(0) + static_cast<float>(count));
    };
    services::Get().database->Transact(
        path, add, [path](const Answer&, const Snapshot& amount) { Log::Info(path + ": finished with server amount " + amount.Text()); });
}

// --- How far new players get ---

namespace {
bool hasNewRecord = false;  // since the game began
int triggeredWave = 0;

constexpr int HERO_OF_VETERANS = 4;
}  // namespace

bool FacebookLogEvent::IsNewbieTracking() {
    const std::shared_ptr<PlayerSaveData> save = PlayerSaveDataManager::data;
    return save->t_tutorialPhase > 0 && !save->h_heroLevels.contains(HERO_OF_VETERANS);
}

void FacebookLogEvent::NewbieEventTracking(const std::string& eventKey, int wave) {
    const Ref<PlayerSaveDataManager> manager = PlayerSaveDataManager::instance;
    const Ref<LevelManager> levels = LevelManager::instance;
    if (!levels || manager->currGameMode != GameMode::NormalLevel || !IsNewbieTracking()) return;
    if (wave == -1) wave = triggeredWave;
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    const int index = wave + levels->level * 1000000 + levels->subLevel * 10000 + levels->triggerRoomCount * 100;
    if (index < save.t_newbieTrackingIndex) return;
    if (eventKey == "StartWave") {
        if (index == save.t_newbieTrackingIndex) return;
        hasNewRecord = true;
        triggeredWave = wave;
        save.t_newbieTrackingIndex = index;
        SaveChanged(save.t_newbieTrackingIndex);
    } else if (eventKey != "Clear" && !(eventKey == "Death" && hasNewRecord)) {
        return;
    }
    Tracking(TrackingEvent::NewbieProgress, {eventKey, levels->level, levels->subLevel, levels->triggerRoomCount, wave});
}

// --- The social network ---

namespace {
std::vector<std::function<void()>> pendingFbActions;
bool fbInitRequested = false;
bool fbActivated = false;
bool fbUnavailable = false;  // until the game ends

// It is ready: what has waited is sent.
void Activate() {
    if (!fbActivated) services::Get().social->Activate();
    fbActivated = true;
    for (const auto& action : std::exchange(pendingFbActions, {})) World::Try("a purchase event", action);
}

void Initialised(const Answer&) {
    fbInitRequested = false;
    if (services::Get().social->IsInitialised()) Activate();
    else Log::Warning("the social network is not initialised");
}

const FrameHook forget(Stage::Shutdown, 0, [] {
    hasNewRecord = fbInitRequested = fbActivated = fbUnavailable = false;
    triggeredWave = 0;
    pendingFbActions.clear();
});
}  // namespace

void FacebookLogEvent::EnsureFacebookReady(std::function<void()> action) {
    if (fbUnavailable) return;
    try {
        if (services::Get().social->IsInitialised()) {
            Activate();
            if (action) action();
            return;
        }
        if (action) pendingFbActions.push_back(std::move(action));
        if (std::exchange(fbInitRequested, true)) return;
        services::Get().social->Init(&Initialised);
    } catch (const std::exception& error) {
        fbInitRequested = false;
        fbUnavailable = true;
        Log::Warning(std::string("the social network: ") + error.what());
    }
}

void FacebookLogEvent::LogPurchasedEvent(int count, const std::string& contentType, const std::string& contentId,
                                         const std::string& currency, double price) {
    const Value parameters =
        Value::Members{{"fb_num_items", count}, {"fb_content_type", contentType}, {"fb_content_id", contentId}, {"fb_currency", currency}};
    EnsureFacebookReady([=] { services::Get().social->LogPurchase(static_cast<float>(price), currency, parameters); });
}

void FacebookLogEvent::LogCustomPurchaseEvent(int count, const std::string& contentType, const std::string& contentId,
                                              const std::string& currency, double price, const std::string& extra) {
    Value parameters =
        Value::Members{{"num_items", count}, {"content_type", contentType}, {"content_id", contentId}, {"currency", currency}};
    if (!extra.empty()) parameters.Set("extra", extra);
    EnsureFacebookReady([=] { services::Get().social->LogEvent("purchase_debug", static_cast<float>(price), parameters); });
}

}  // namespace game
