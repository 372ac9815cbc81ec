#include "game/title/map/LevelRewardDisplayController.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/run/items/LootCard.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(LevelRewardDisplayController);

void LevelRewardDisplayController::Init(int currLandmarksIndex) {
    enum Slot { PLAIN_CHEST, FINE_CHEST, CARD, GEMS };
    using Type = BundleContent::ContentType;
    const std::shared_ptr<BundleContent> reward = MapLevelSetting::instance->GetLevelReward(currLandmarksIndex).reward;
    if (!reward) return;
    const Type type = reward->contentType;
    if (type == Type::SpecificPoolDraw) return ShowOnly(BossRewards, IsPlainChest(*reward) ? PLAIN_CHEST : FINE_CHEST);
    if (type != Type::Gem && type != Type::Hero && type != Type::Minion && type != Type::Equipment) return;
    const Slot slot = type == Type::Gem ? GEMS : CARD;
    ShowOnly(BossRewards, slot);
    ShowCardOrAmount(BossRewards.at(slot), *reward);
}

void LevelRewardDisplayController::ShowCardOrAmount(const Ref<Object>& slot, const BundleContent& reward) {
    if (const Ref<LootCard> card = slot->GetComponentInChildren<LootCard>()) card->Init(reward);
    else slot->GetComponentInChildren<Text>()->text = ToText(reward.firstValue);
}

bool LevelRewardDisplayController::IsPlainChest(const BundleContent& draw) {
    constexpr int PLAIN_EQUIPMENT_POOL = 2;
    return draw.firstValue == PLAIN_EQUIPMENT_POOL;
}

void LevelRewardDisplayController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BossRewards);
}

}  // namespace game
