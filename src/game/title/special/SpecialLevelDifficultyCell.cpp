#include "game/title/special/SpecialLevelDifficultyCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyDropScriptableObject.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/Tables.h"
#include "game/run/ending/LootData.h"
#include "game/run/items/LootCard.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/parts/LongPressButton.h"
#include "game/title/map/WorldMapLootCardCell.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(SpecialLevelDifficultyCell);

void SpecialLevelDifficultyCell::OnCreate() { LongPressButton::Animate(object); }

void SpecialLevelDifficultyCell::Init(const std::shared_ptr<LevelInfoData>& level, int diff, const std::string& eventKey) {
    data = level;
    object->SetActive(data != nullptr);
    if (!data) return;
    diffInt = diff;
    StaminaText->text = ToText(data->requiredStamina);
    SuggestedLevelText->SetTerm("SpecialLevel_SuggestedLevel", {ToText(data->suggestedLevel)});
    if (MarqueeText) ShowMarquee(eventKey);
    CheckAvailable();
    ShowLoot();
}

// What the boss of a dungeon drops besides its loot, "Drops_" and his name, grows likelier with the difficulty.
static std::string BossDropChance(const LevelInfoData& level, int difficulty) {
    const auto drops =
        level.enemiesInLevel.empty() ? nullptr : Tables::Find<EnemyDropScriptableObject>("Drops_" + level.enemiesInLevel.back()->Name);
    if (!drops || difficulty >= std::ssize(drops->datas) || drops->datas[difficulty].enemyDrops.empty()) return "";
    return ToText(std::lround(drops->datas[difficulty].enemyDrops.front().dropPercentage * 100)) + "%";
}

void SpecialLevelDifficultyCell::ShowMarquee(const std::string& eventKey) {
    const bool isCleared = Save().clearedDescendedDungeons.Get(MapLevelSetting::instance->ClearedKey(eventKey)) >> (2 * diffInt) & 1;
    const std::string term = data->isChallengeLevel ? "DescendedMsg_ChallengeLevel" : data->marqueeTextKey;
    const bool isShown = !isCleared && !term.empty();
    MarqueeText->object->Parent()->SetActive(isShown);
    if (isShown) MarqueeText->SetTerm(term, {ToText(data->challengeRewardGems), BossDropChance(*data, diffInt)});
}

void SpecialLevelDifficultyCell::CheckAvailable() {
    if (!data) return;
    const bool isAvailable =
        Save().s_stamina >= data->requiredStamina && SpecialLevelViewController::instance->Difficulty_RemainCountText->color == ENOUGH;
    StaminaText->color = isAvailable ? ENOUGH : LACKING;
    DisableGrayBox->SetActive(!isAvailable);
}

// Stones and coins are shown only where there is nothing better.
static std::vector<LootData> LootToShow(const LevelDropRateScriptableObject& table) {
    std::vector<LootData> loot;
    for (const SingleDropDataWithType& drop : table.GetDropMinionAndEquipmentList()) {
        const bool isItem = drop.type == LootData::Type::Equipment;
        loot.push_back({drop.type, drop.data.ID, isItem ? WorldMapLootCardCell::DroppedRarity(drop.data.ID) : 0});
    }
    if (!loot.empty() || table.HideStoneAndMoneyLootCard) return loot;
    if (table.dropRate_EnhancementStone > 0) loot.push_back({LootData::Type::Stone});
    if (table.dropRate_Coin > 0) loot.push_back({LootData::Type::Coin});
    return loot;
}

void SpecialLevelDifficultyCell::ShowLoot() {
    const std::shared_ptr<LevelDropRateScriptableObject> table = data->dropRateDatas.empty() ? nullptr : data->dropRateDatas.front();
    LootContainer->DestroyChildren();
    if (table)
        for (const LootData& loot : LootToShow(*table))
            Instantiate(SpecialLevelViewController::instance->lootCard, LootContainer)->Init(loot);
    LootContainer->Parent()->SetActive(table && (LootContainer->ChildCount() > 0 || table->HideStoneAndMoneyLootCard));
}

void SpecialLevelDifficultyCell::CellOnClick() { SpecialLevelViewController::instance->DifficultyCellOnClick(this); }

void SpecialLevelDifficultyCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(StaminaText, SuggestedLevelText, DisableGrayBox, LootContainer, MarqueeText);
    CALLS(CellOnClick, DisableBlockOnClick);
}

}  // namespace game
