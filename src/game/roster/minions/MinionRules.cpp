#include "game/roster/minions/MinionRules.h"

#include "game/combat/buffs/Buff.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

MinionLevelUp MinionLevelUp::Of(int id) {
    const MinionScriptData& minion = *PartyManager::instance->minionDatabase->datas[id];
    MinionLevelUp next;
    next.price = UpgradeManager::UpgradeCost(minion, id);
    next.cardsNeeded = UpgradeManager::UpgradeBaseCards(minion, Save().p_minionLevels.Get(id));
    next.cardsHeld = Save().p_minionCards.Get(id);
    const bool isLegendary = minion.rare == CharacterRarity::Legendary;
    if (isLegendary) next.itemsHeld = Save().iap_minionUpgradeItem;
    if (minion.rare == CharacterRarity::Epic) next.itemsHeld = Save().iap_epicMinionUpgradeItem;
    if (next.cardsHeld < next.cardsNeeded && next.itemsHeld > 0) next.item = isLegendary ? LEGENDARY_ITEM : EPIC_ITEM;
    return next;
}

std::string MinionLevelUp::Refusal() const {
    if (IsMaxLevel()) return "Msg_MinionReachMaxLevel";
    if (Save().iap_coin < price) return "Msg_CoinNotEnough";
    return cardsHeld < cardsNeeded && item == NO_ITEM ? "Msg_CardNotEnough" : "";
}

int OwnMinionCount() {
    const auto isOwn = [](const auto& minion) {  // a lent one with cards has been won meanwhile
        const auto& [id, cards] = minion;
        return cards > 0 || !Save().p_timeLimitMinions.Get(id).starts_with("-1");
    };
    return static_cast<int>(std::ranges::count_if(Save().p_minionCards, isOwn));
}

bool IsOnExpedition(int id) {
    const std::shared_ptr<Expedition> expedition = ExpeditionDatabase::ExpeditionOf(id);
    return expedition && expedition->Started;
}

bool HasMinionForFreePlace() {
    const auto& party = Save().p_usingMinion;
    const auto isIdle = [&party](const auto& owned) { return std::ranges::count(party, owned.first) == 0 && !IsOnExpedition(owned.first); };
    return std::ranges::count(party, PlayerSaveData::EMPTY_MINION) > 0 && std::ranges::any_of(Save().p_minionLevels, isIdle);
}

int TeamBonus::DropItemToIndex(const std::string& itemKey) {
    if (itemKey == ReferenceAssets::AddCoinItemKey) return COIN_KEY;
    return itemKey == ReferenceAssets::PotionItemKey ? POTION_KEY : NO_ROW;
}

int TeamBonus::BuffTypeToIndex(BuffType type) {
    constexpr std::array ROWS{BuffType::Attack,     BuffType::Defense, BuffType::MaxHP, BuffType::MovingSpeed,
                              BuffType::SkillPower, BuffType::SPRate,  BuffType::Crit,  BuffType::CritDamage};
    const auto row = std::ranges::find(ROWS, type);
    return row == ROWS.end() ? NO_ROW : static_cast<int>(row - ROWS.begin());
}

static void AddTeamPassive(std::map<int, float>& sums, const MinionPassive& passive, int level) {
    if (!passive.skillBuff || !passive.skillBuff->isTeamBuff) return;
    const std::shared_ptr<BuffScriptableObject> skill = passive.skillBuff->Clone();  // scaling changes it
    if (skill->buff && skill->buff->ShouldApplyBuffMultiplier()) return;
    const float growth = passive.skillIncreaseRate * static_cast<float>(level);
    if (skill->dropItemRate > 0) sums[TeamBonus::DropItemToIndex(skill->dropItemKey)] += skill->dropItemRate + growth;
    if (skill->inGameExpBonusRate > 0) sums[TeamBonus::IN_GAME_EXP_KEY] += skill->inGameExpBonusRate + growth;
    if (!skill->buff) return;
    skill->buff->Init(passive, level);
    for (const auto& property : skill->buff->properties) sums[TeamBonus::BuffTypeToIndex(property->buffType)] += property->amount;
}

std::map<int, float> TeamBonus::Sums() {
    const auto& minions = PartyManager::instance->minionDatabase->datas;
    std::map<int, float> sums;
    for (const int id : Save().p_usingMinion) {
        if (!minions.Has(id)) continue;
        for (const MinionPassive& passive : minions[id]->passives) AddTeamPassive(sums, passive, Save().p_minionLevels.Get(id));
    }
    sums.erase(NO_ROW);
    return sums;
}

}  // namespace game
