#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "game/progression/draws/LuckyDrawPool.h"
#include "game/run/ending/LootData.h"

namespace game {

struct BundleContent;

// One card that was drawn.
struct LuckyDrawResult {
    LootData::Type DrawType = LootData::Type::Minion;
    int ID = -1;  // a minion, or an equipment definition
    int rareInt = 0;
    bool isCardNew = false;
};

// A draw pool as it runs: from an authored pool, from a live record, or from the current pick-ups.
class LuckyDrawData : public std::enable_shared_from_this<LuckyDrawData> {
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
    int chestModelIndex = 0;                // 0: the cheap chest
    std::vector<float> rarityProbabilities;
    bool isServerData = false;
    bool isNotAvailable = false;  // outside its dates
    std::shared_ptr<Picture> previewInfoImage;
    std::shared_ptr<Picture> previewImage;
    int minRarity = 0;  // the lowest that a card may pretend to have
    std::string Name;

    void InitScriptabltObject(const std::shared_ptr<LuckyDrawPool>& pool);
    void InitWithCurrPickUp(LuckyDrawPool::Type poolType);
    void InitServerData();
    bool HasEnded() const;                               // only a live record ends
    void SetUpPickUpContent(int id, bool isMainPickUp);  // nothing for what the tables don't hold

    // Draws once and grants it: a card, the pieces of a set, or nothing, which is reported. The caller saves the minion
    // cards and the draw counts.
    std::vector<LuckyDrawResult> DrawCard();

    std::string GetPoolName();
    std::string PickUpName(int id) const;  // in the table of its kind; empty: there is none
    std::string GetDrawRecordKey() const;  // under which the save counts the draws
    std::shared_ptr<BundleContent> GetPickUpBundleContent() const;
    std::string PickUpTerm(int id) const;  // of its name; empty for what the tables don't hold

    // --- The banner of a live record, kept on the device once it was downloaded ---
    // `cb` runs when `previewInfoImage` is set, which may be within the call, never, or after its caller has gone.
    void LoadImageData(std::function<void()> cb);
    void SetUpImageFromStorage(std::function<void()> cb);
    bool LoadLocalImage(const std::string& subPath);
    bool LoadImage(const std::string& bytes);  // false: they are no picture

private:
    struct Outcome {
        int rarity = 0;
        int id = -1;  // of the pool's kind; -1: none
    };

    void FindMainPickUp();
    void ShareOutRarities();
    Outcome Roll() const;
    Outcome ChooseRegular(int rarity) const;
    std::vector<LuckyDrawResult> Grant(const Outcome& outcome) const;
    int BannerNumber() const;
    void KeepBanner(const std::string& bytes) const;
};

}  // namespace game
