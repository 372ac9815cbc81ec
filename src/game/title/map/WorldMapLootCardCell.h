#pragma once

#include "game/shop/icons/ProductIcon.h"

namespace game {

class EnemyScriptData;
struct SingleDropDataWithType;

// A small card on the world map: something that drops in an act, the way to all the rest, or an enemy.
class WorldMapLootCardCell : public ProductIcon {
public:
    static void GenerateBasicLootCard(const SingleDropDataWithType& dropData, const Ref<Object>& parent);
    static int DroppedRarity(int dataTreeID);  // in which an item is shown as loot

    using ProductIcon::Init;
    void Init(int act);  // opens all that drops there
    void Init(const std::shared_ptr<EnemyScriptData>& enemy);
    void OnClickHandle();

    void Describe(Fields& f) override;

private:
    int level = 0;
    std::shared_ptr<EnemyScriptData> enemyData;
};

}  // namespace game
