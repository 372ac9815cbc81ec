#include "game/progression/gifts/GiftGrant.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

void GiftGrant::ShowRedeemResult(const RedeemCodeData& gift) {
    GiftGrant grant(gift);
    grant.GiveCurrencies();
    const bool isLoanOver = !gift.ItemExpiryDate.empty() && GameManager::HasLoanEnded(gift.ItemExpiryDate, FirebaseUtility::GetDateTime());
    if (!isLoanOver) grant.GiveCards();
    else if (grant.rewards.empty()) return ReferenceAssets::instance->DisplayFailureMessage("Msg_GiftIsExpired", /*isSuccess=*/false);
    ReferenceAssets::instance->SetUpRewardView(grant.rewards, /*isTimeLimit=*/!gift.ItemExpiryDate.empty(), gift.Letter());
    for (const auto& [id, rarity] : grant.newItems)  // after the list, and so above it
        ReferenceAssets::instance->DisplayNewEquipmentView(id, rarity, /*showNewLabel=*/true);
}

bool GiftGrant::List(RedeemItemCell::Type kind, int amount) {
    if (amount > 0) rewards.emplace_back(kind, amount, 0, 0);
    return amount > 0;
}

void GiftGrant::GiveCurrencies() {
    using Cell = RedeemItemCell::Type;
    MissionViewController& gains = *MissionViewController::instance;
    if (List(Cell::Coin, gift.Coin)) gains.RedeemGetCoin(gift.Coin);
    if (List(Cell::Gem, gift.Gem)) gains.RedeemGetDiamond(gift.Gem);
    if (List(Cell::Exp, gift.PlayerExp)) gains.RedeemGetPlayerExp(gift.PlayerExp);
    if (List(Cell::Stamina, gift.Stamina)) PlayerSaveDataManager::instance->GainStamina(gift.Stamina);

    using Type = BundleContent::ContentType;
    for (const auto& [type, amount] : {std::pair(Type::Ruby, gift.Ruby), std::pair(Type::Amethyst, gift.Amethyst),
                                       std::pair(Type::Emerald, gift.Emerald), std::pair(Type::EnhancementStone, gift.Stone)}) {
        if (List(SameKind<Cell>(type).value(), amount))
            BundleContent(type, amount).Apply(/*displayNewLater=*/false, /*drawImmediately=*/false);
    }
}

void GiftGrant::GiveCards() {
    GiveMinions();
    for (const auto& [id, rarities] : gift.EquipmentDatas) GiveEquipment(id, rarities);
    if (!gift.EquipmentDatas.empty()) EquipmentViewController::instance->Refresh();
}

void GiftGrant::GiveMinions() {
    PartyManager& party = *PartyManager::instance;
    for (const auto& [id, count] : gift.MinionCards) {
        if (count <= 0 || !party.minionDatabase->datas.Has(id) || party.minionDatabase->datas[id]->rare == CharacterRarity::NotAvailable) {
            Log::Error(Format("A gift names {0} cards of minion {1}, which can't be given", count, id));
            continue;
        }
        if (gift.ItemExpiryDate.empty()) party.AddMinionCards(id, count);
        else Lend(id);
        rewards.emplace_back(RedeemItemCell::Type::Minion, count, id, 0);
        SaveChanged(Save().p_minionCards, Save().p_minionLevels);
    }
}

// The clock on a minion of the player's own might look as if it had to go. One at its highest level has nothing to gain by a loan.
void GiftGrant::Lend(int minionID) {
    PartyManager& party = *PartyManager::instance;
    const MinionScriptData& minion = *party.minionDatabase->datas[minionID];
    const bool isOwn = Save().p_minionLevels.contains(minionID) && !Save().p_timeLimitMinions.contains(minionID);
    const bool isAtTop = Save().p_minionLevels.Get(minionID) >= UpgradeManager::MinionMaxLevel(minion.rare);
    if (!isOwn || !isAtTop) party.AddTimeLimitedMinion(minionID, gift.ItemExpiryDate);
    if (!isOwn) return;
    const char* term = isAtTop ? "Msg_GuestIsOwn" : "Msg_GuestLendsLevel";
    ReferenceAssets::instance->DisplayFailureMessage(term, Translations::Get("C_" + minion.Name), /*isSuccess=*/true);
}

void GiftGrant::GiveEquipment(int id, const std::vector<int>& rarities) {
    PartyManager& party = *PartyManager::instance;
    OrderedMap<int, int> given;  // by rarity
    for (const int rarity : rarities) {
        if (!party.equipmentDatabase->data.Has(id) || rarity < 0 || rarity >= Equipment::RARE_COUNT) {
            Log::Error(Format("A gift names item {0} of rarity {1}, which can't be given", id, rarity));
            continue;
        }
        party.AddEquipment(id, rarity, gift.ItemExpiryDate, /*level=*/0, /*count=*/1);
        if (party.IsEquipmentNew(id, /*isTreeID=*/true)) newItems.emplace_back(id, rarity);
        ++given[rarity];
    }
    for (const auto& [rarity, count] : given) rewards.emplace_back(RedeemItemCell::Type::Equipment, count, id, rarity);
}

}  // namespace game
