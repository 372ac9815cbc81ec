#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "game/progression/draws/LuckyDrawPool.h"

namespace game {

// A draw pool as it runs: from an authored pool, from a live record, or from the current pick-ups.
class LuckyDrawData {
public:
    // --- The live record ---
    DateTime StartDate;
    DateTime EndDate;
    int ID = 0;  // the main pick-up; -1: none
    std::vector<int> subIDs;
    int EquipmentBGID = 0;
    LuckyDrawPool::Type PoolType = LuckyDrawPool::Type::Minion;
    bool EventLimit = false;
    bool NoPatio = false;  // its draws are not counted
    void Describe(Fields& f);

    // --- Made while running ---
    std::vector<PickUpContent> pickUpData;  // in the order of the draw
    int chestModelIndex = 0;
    std::vector<float> rarityProbabilities;
    bool isServerData = false;
    bool isNotAvailable = false;  // outside its dates
    std::shared_ptr<Picture> previewInfoImage;
    std::shared_ptr<Picture> previewImage;
    int minRarity = 0;
    std::string Name;

    void InitScriptabltObject(const std::shared_ptr<LuckyDrawPool>& pool);
    void InitWithCurrPickUp(LuckyDrawPool::Type poolType);
    void InitServerData();
    void SetUpImageFromStorage(std::function<void()> cb);
    std::string GetDrawRecordKey() const;  // under which the save counts the draws
};

}  // namespace game
