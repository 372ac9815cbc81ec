#include "game/progression/expeditions/ExpeditionDatabase.h"

#include "engine/text/Texts.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"

namespace game {

static void BoardChanged() {
    SaveChanged(Save().ex_todayCount, Save().ex_expeditionsOrder, Save().ex_expeditions, Save().ex_todayAssignedExpeditions);
}

static bool WasAssignedToday(int id) { return std::ranges::count(Save().ex_todayAssignedExpeditions, id) > 0; }

static int AnyOf(const std::vector<int>& ids) { return ids[Random::Range(0, static_cast<int>(ids.size()))]; }

void ExpeditionDatabase::FillPool() {
    ExpeditionPool = {};
    for (const auto& row : m_data) ExpeditionPool.at(row->Priority).expeditions.push_back(row->ID);
}

void ExpeditionDatabase::DebugExpeditionPool() const {
    for (int priority = 0; priority <= MAX_PRIORITY; ++priority) {
        std::string ids;
        for (const int id : ExpeditionPool[priority].expeditions) ids += Format(" {0}", id);
        Log::Info(Format("~~~ Expedition priority {0} has {1}:{2}", priority, ExpeditionPool[priority].expeditions.size(), ids));
    }
    Log::Info(Format("~~~ MAX_PRIORITY {0}", MAX_PRIORITY));
}

// --- Teams ---

int ExpeditionDatabase::MaxPlayerExpeditionCount() {
    if (!PlayerSaveDataManager::data || !IAPManager::instance->passes) return 0;
    return MAX_EXPEDITION_COUNT - Save().ex_locked - (HasPassTeam() ? 0 : 1);
}

int ExpeditionDatabase::FreeTeams() {
    return MaxPlayerExpeditionCount() - CountOnBoard([](const Expedition& entry) { return entry.Started; });
}

bool ExpeditionDatabase::HasGemTeam() { return Save().ex_locked <= MUST_LOCKED_EXPEDITIONS_COUNT; }

bool ExpeditionDatabase::HasPassTeam() {
    const auto& passes = IAPManager::instance->passes;
    const std::shared_ptr<PeriodPass> pass = passes ? passes->Get(ProductKey::MonthlyPassA) : nullptr;
    return pass && pass->isActivated;
}

// --- Who may go ---

bool ExpeditionDatabase::MayBeSent(int minionID) {
    const auto& minions = PartyManager::instance->minionDatabase->datas;
    return minions.Has(minionID) && minions[minionID]->rare != CharacterRarity::NotAvailable;
}

bool ExpeditionDatabase::IsMinionInUse(int minionID) {
    return std::ranges::count(Save().p_usingMinion, minionID) > 0 || ExpeditionOf(minionID);
}

std::shared_ptr<Expedition> ExpeditionDatabase::ExpeditionOf(int minionID) {
    for (const auto& [id, expedition] : Save().ex_expeditions)
        if (expedition->Holds(minionID)) return expedition;
    return nullptr;
}

// --- Drawing ---

int ExpeditionDatabase::GetPriorityIndex() const {
    for (int priority = 0; priority < MAX_PRIORITY; ++priority) {
        const std::vector<int>& ids = ExpeditionPool[priority].expeditions;
        const auto assigned = std::ranges::count_if(ids, WasAssignedToday);
        const auto unlocked = std::ranges::count_if(ids, [this](int id) { return m_data[id]->IsUnlocked(); });
        if (assigned < unlocked && assigned < MissionPerPriority[priority]) return priority;
    }
    return MAX_PRIORITY;
}

int ExpeditionDatabase::RandomFromExpeditionPool(int priorityIndex) const {
    if (priorityIndex > MAX_PRIORITY) {
        Log::Warning("Expedition can't init -- priority index exceed ExpeditionPool.Count");
        return -1;
    }
    std::vector<int> candidates = ExpeditionPool.at(priorityIndex).expeditions;
    if (candidates.empty()) {
        Log::Error("Expedition -- can't assign new expedition because no remaining expedition in pool.");
        return -1;
    }
    std::erase_if(candidates,
                  [this](int id) { return WasAssignedToday(id) || Save().ex_expeditions.contains(id) || !m_data[id]->IsUnlocked(); });
    if (candidates.empty()) {
        Log::Info(Format("Expedition - no remaining expedition mission in current priority index - {0}", priorityIndex));
        return RandomFromExpeditionPool(priorityIndex + 1);
    }
    for (std::vector<int> untried = candidates; !untried.empty();) {
        const int id = AnyOf(untried);
        if (Random::Value() <= m_data[id]->Probability) return id;
        std::erase(untried, id);
    }
    return AnyOf(candidates);
}

int ExpeditionDatabase::AssignNewExpedition(bool saveData) const {
    const int id = RandomFromExpeditionPool(GetPriorityIndex());
    if (id < 0) {
        Log::Warning("Expedition -- detected no more available expedition missions.");
        return -1;
    }
    PlayerSaveData& save = Save();
    save.ex_expeditions[id] = m_data[id]->CreateNewExpedition();
    save.ex_expeditionsOrder.push_back(id);
    save.ex_todayAssignedExpeditions.push_back(id);
    ++save.ex_todayCount;
    if (saveData) BoardChanged();
    return id;
}

// --- The board ---

bool ExpeditionDatabase::IsLocked() { return Save().ex_todayCount < 0 || !Save().ex_tutored; }

bool ExpeditionDatabase::IsDayOver() { return Save().ex_todayCount >= MAX_EXPEDITIONS_PER_DAY; }

int ExpeditionDatabase::CountOnBoard(bool (*test)(const Expedition&)) {
    return static_cast<int>(std::ranges::count_if(Save().ex_expeditions, [test](const auto& entry) { return test(*entry.second); }));
}

static void RelockTeams() {
    if (Save().ex_locked == ExpeditionDatabase::INITIAL_LOCKED_EXPEDITION_COUNT) return;
    Save().ex_locked = ExpeditionDatabase::INITIAL_LOCKED_EXPEDITION_COUNT;
    SaveChanged(Save().ex_locked);
}

// Completed, running, waiting; within each as before.
static void SortByState(std::vector<int>& ids) {
    std::ranges::stable_sort(ids, {}, [](int id) {
        const Expedition& expedition = *Save().ex_expeditions.at(id);
        return !expedition.Started ? 2 : expedition.IsCompleted() ? 0 : 1;
    });
}

static void RepairOrder() {
    std::vector<int> ids;
    for (const auto& [id, expedition] : Save().ex_expeditions) ids.push_back(id);
    if (std::ranges::is_permutation(ids, Save().ex_expeditionsOrder)) return;
    SortByState(ids);
    Save().ex_expeditionsOrder = ids;
    SaveChanged(Save().ex_expeditionsOrder);
}

// Nobody stays away until a date that a wrong clock has named.
static void CapEnds() {
    if (!FirebaseUtility::IsClockSet()) return;
    const std::int64_t now = FirebaseUtility::GetDateTime().Milliseconds() / 1000;
    for (const auto& [id, expedition] : Save().ex_expeditions) {
        const std::int64_t latest = now + static_cast<std::int64_t>(expedition->Definition()->Seconds());
        if (expedition->EndTime <= latest) continue;
        expedition->EndTime = latest;
        SaveEntryChanged(Save().ex_expeditions, id);
    }
}

void ExpeditionDatabase::PrepareBoard() const {
    PlayerSaveData& save = Save();
    if (IsLocked()) {
        RelockTeams();
        if (save.ex_expeditions.empty()) return;
        ClearExpeditions(/*forceDelete=*/true, /*saveData=*/false);
        save.ex_todayCount = -1;
        return BoardChanged();
    }
    DropUnknown();
    CapEnds();
    if (save.ex_todayCount <= 0 && save.ex_expeditions.empty()) ResetExpeditionList();
    TopUp();
    if (save.ex_locked >= MAX_EXPEDITION_COUNT) RelockTeams();
    RepairOrder();
}

// What an earlier table had, and this one hasn't.
void ExpeditionDatabase::DropUnknown() const {
    for (const auto& [id, expedition] : OrderedMap(Save().ex_expeditions))
        if (!m_data.Has(id) || expedition->ExpeditionID != id) Remove(id);
}

void ExpeditionDatabase::TopUp() const {
    const int before = Save().ex_todayCount;
    while (!IsDayOver() && Save().ex_expeditions.size() < MAX_EXPEDITION_COUNT && AssignNewExpedition(/*saveData=*/false) >= 0) {
    }
    if (Save().ex_todayCount != before) BoardChanged();
}

void ExpeditionDatabase::ResetExpeditionList() const {
    if (m_data.Size() < MAX_EXPEDITION_COUNT) return Log::Error("Expedition - not enough expedition? None expedition set-up.");
    ClearExpeditions(/*forceDelete=*/false, /*saveData=*/true);
    TopUp();
}

void ExpeditionDatabase::ClearExpeditions(bool forceDelete, bool saveData) {
    PlayerSaveData& save = Save();
    save.ex_todayCount = 0;
    save.ex_expeditionsOrder.clear();
    save.ex_todayAssignedExpeditions.clear();
    for (const auto& [id, expedition] : OrderedMap(save.ex_expeditions))
        if (forceDelete || (!expedition->Started && expedition->EndTime == 0)) save.ex_expeditions.erase(id);
    if (saveData) BoardChanged();
}

void ExpeditionDatabase::EndTheDay() {
    ClearExpeditions(/*forceDelete=*/true, /*saveData=*/false);
    Save().ex_todayCount = MAX_EXPEDITIONS_PER_DAY;
    BoardChanged();
}

void ExpeditionDatabase::PutRunningBehindCompleted() {
    const std::vector<int> before = Save().ex_expeditionsOrder;
    SortByState(Save().ex_expeditionsOrder);
    if (Save().ex_expeditionsOrder != before) SaveCaughtUp(Save().ex_expeditionsOrder);
}

void ExpeditionDatabase::Remove(int id) {
    Save().ex_expeditions.erase(id);
    std::erase(Save().ex_expeditionsOrder, id);
    SaveChanged(Save().ex_expeditions, Save().ex_expeditionsOrder);
}

}  // namespace game
