#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class LuckyDrawData;
class LuckyDrawPool;

class ShopViewController : public Component {
public:
    static inline Ref<ShopViewController> instance;
    static constexpr std::array<int, 4> chestFreeTime{86400, 604800, 86400, 604800};  // seconds until a chest is free again

    std::vector<std::shared_ptr<LuckyDrawPool>> BundleDrawPools;

    void StartDrawingSetUp(const std::shared_ptr<LuckyDrawData>& pool, int count, bool isFreeDraw);
    void RemoveHeroShopCell(int id);
    void UpdateMPCountText();
    void UpdateShopCoinCellPriceText();
    void UpdateShopCellPriceText();
    void UpdateDrawCellTimer();

    void OnCreate() override;
};

}  // namespace game
