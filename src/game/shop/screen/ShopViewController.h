#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/progression/draws/LuckyDrawPool.h"

namespace engine {
class Canvas;
}

namespace game {

class LuckyDrawData;
class LimitEventBase;
struct MPStoreData;

// What the shop knows of an event that it shows.
struct ShopLimitEvent {
    std::shared_ptr<LimitEventBase> limitEvent;
    double timer = 0;         // seconds until its next change
    bool eventIsEnd = false;  // only its tokens can still be spent
};

class ShopViewController : public Component {
public:
    static inline Ref<ShopViewController> instance;
    static constexpr std::array<int, 4> chestFreeTime{86400, 604800, 86400, 604800};  // seconds until a chest is free again
    static constexpr std::array<int, 5> PICK_UP_PATIO_COUNTS{10, 35, 80, 200, 500};   // draws that a pick-up costs, by its rarity

    std::vector<std::shared_ptr<LuckyDrawPool>> BundleDrawPools;
    OrderedMap<LuckyDrawPool::Type, int> pickUpPoolLoadedImageCount;

    Ref<Canvas> TopGemsPanelCanvas;              // the title's currencies; its first child is the gems
    std::vector<Ref<Object>> WorldButtonPanels;  // on the world page: left, right

    // "1d1h", "59m59s"; the short form has only the larger unit.
    static std::string SecondToDateString(int s, bool shortForm);

    void Init();
    void ShopSC(int index);  // opens the shop at a section
    void DisplayGetStaminaView();
    void DisplayGemsNotEnoughPopUp();
    void UpdatePeriodPassCellRemainDay();
    void UpdateCellLanguage();
    void UpdateSkipAdsText();
    void StartDrawingSetUp(const std::shared_ptr<LuckyDrawData>& pool, int count, bool isFreeDraw);
    bool CheckRedeemPickUpByDrawCount(const std::string& key, int targetRarity);
    void RemoveHeroShopCell(int id);
    void UpdateMPCountText();
    void UpdateShopCoinCellPriceText();
    void UpdateShopCellPriceText();
    void UpdateDrawCellTimer();

    OrderedMap<std::shared_ptr<LimitEventBase>, ShopLimitEvent> LimitTimeEvents;
    void SetUpEventUI(bool isShow, const std::shared_ptr<LimitEventBase>& event, int displayMode);
    void SetMPStore(const std::shared_ptr<MPStoreData>& week);
    void SetUpPickUp(bool isRefresh);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
