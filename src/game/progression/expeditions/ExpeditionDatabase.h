#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/data/tables/IdTable.h"

namespace game {

class ExpeditionScriptableObject;
struct Expedition;

// The table of expeditions, and the rules by which the save's board is filled from it (docs/expeditions.md).
class ExpeditionDatabase : public Asset {
public:
    static constexpr int MAX_EXPEDITION_COUNT = 6;  // on the board
    static constexpr int MAX_EXPEDITIONS_PER_DAY = 99;
    static constexpr int INITIAL_LOCKED_EXPEDITION_COUNT = 3;
    static constexpr int MUST_LOCKED_EXPEDITIONS_COUNT = 2;
    static constexpr std::array MissionPerPriority{1, 6, 6, 8, 99};  // the most in a day
    static constexpr int MAX_PRIORITY = MissionPerPriority.size() - 1;

    // What an hour pays, by the expedition's level.
    static constexpr int LEVEL_COUNT = 12;
    template <class T> using ByLevel = std::array<T, LEVEL_COUNT>;
    static constexpr ByLevel<int> CoinPerStamina{500, 1000, 3000, 6000, 8000, 10000, 16000, 20000, 24000, 26000, 30000, 34000};
    static constexpr ByLevel<int> StonePerStamina{3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14};
    static constexpr ByLevel<int> GemPerStamina{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
    static constexpr ByLevel<int> ExpPerStamina{3, 10, 18, 32, 42, 52, 62, 70, 80, 90, 100, 110};
    static constexpr ByLevel<float> RubyPerStamina{1, 1.3333f, 1.6667f, 2, 2.3333f, 2.6667f, 3, 3.3333f, 3.6667f, 4, 4.3333f, 4.6667f};
    static constexpr ByLevel<int> AmethystPerStamina = StonePerStamina;

    struct ExpeditionsOfPriority {
        std::vector<int> expeditions;
    };

    IdTable<ExpeditionScriptableObject> m_data{"The expedition table"};
    std::array<ExpeditionsOfPriority, MAX_PRIORITY + 1> ExpeditionPool;

    void FillPool();  // from the rows
    void DebugExpeditionPool() const;

    // --- Teams ---
    static int MaxPlayerExpeditionCount();  // that may be away at the same time; 0 until the passes are known
    static int FreeTeams();                 // below 0 when a pass ran out under a team that is away
    static bool HasGemTeam();
    static bool HasPassTeam();

    // --- Who may go ---
    static bool MayBeSent(int minionID);      // by its row: summons stay at home
    static bool IsMinionInUse(int minionID);  // in the party, or in a slot of the board
    static std::shared_ptr<Expedition> ExpeditionOf(int minionID);

    // --- Drawing. An ID of -1: nothing is left today. ---
    int GetPriorityIndex() const;
    int RandomFromExpeditionPool(int priorityIndex) const;
    int AssignNewExpedition(bool saveData) const;

    // --- The board ---
    static bool IsLocked();
    static bool IsDayOver();
    static int CountOnBoard(bool (*test)(const Expedition&));
    void PrepareBoard() const;  // mends what the save holds, and fills it up
    void ResetExpeditionList() const;
    static void ClearExpeditions(bool forceDelete, bool saveData);
    static void EndTheDay();  // drops all expeditions, also those that are away; none come until tomorrow
    static void PutRunningBehindCompleted();
    static void Remove(int id);

private:
    void DropUnknown() const;
    void TopUp() const;
};

}  // namespace game
