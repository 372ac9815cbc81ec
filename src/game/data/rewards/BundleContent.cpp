/*
 * Gives the player a reward, described by a type and up to three numbers. For currencies the first
 * number is the amount, for heroes, minions and equipment the row in their table, for draws the
 * pool. Apply sends each type to its own method, which changes the save or the party and, for
 * something new, shows it at once or hands it to the login event. Draws take a longer way: they
 * are entered in the save as owed, and struck out only when the shop can start them.
 */
#include "game/data/rewards/BundleContent.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/RewardNews.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Expressions.h"
#include "game/roster/rules/Items.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

// Asks the tables whether the row is there before reading it, since the number may name none.
// PartyManager must exist.
bool BundleContent::HasDetail() const {
    const PartyManager& party = *PartyManager::instance;
    if (contentType == ContentType::Equipment)
        return party.equipmentDatabase->data.Has(firstValue) && !party.equipmentDatabase->data[firstValue]->SkinOnly;
    return contentType == ContentType::Minion && party.minionDatabase->datas.Has(firstValue) &&
           party.minionDatabase->datas[firstValue]->rare != CharacterRarity::NotAvailable;
}

void BundleContent::ShowDetail() const {
    if (!HasDetail()) return;
    if (contentType == ContentType::Equipment)
        return ReferenceAssets::instance->DisplayNewEquipmentView(firstValue, secondValue, /*showNewLabel=*/false);
    ReferenceAssets::instance->DisplayNewCardView(PartyManager::instance->minionDatabase->datas[firstValue], /*showNewLabel=*/false,
                                                  /*level=*/0, /*playerLevel=*/-1);
}

// --- Giving it ---

void BundleContent::Apply(const std::shared_ptr<RewardNews>& loginEvent) {
    // Kept for Present and ApplyDraw, which queue their pop-ups there.
    _loginEvent = loginEvent;
    Apply(/*displayNewLater=*/true, /*drawImmediately=*/false);
}

// A draw's first number is a pool, and those may be negative, so it doesn't count as an amount.
static bool TakesAway(const BundleContent& reward) {
    return reward.firstValue < 0 && reward.contentType != BundleContent::ContentType::SpecificPoolDraw;
}

// Changes nothing. Equipment needs a rarity from 0 to RARE_COUNT - 1, and a draw a count of at
// least one; a type without a name is refused by the default.
bool BundleContent::CanBeGiven() const {
    switch (contentType) {
        case ContentType::Hero: return Tables::Get<HeroDatabase>()->datas.Has(firstValue);
        case ContentType::Minion: return Tables::Get<MinionDatabase>()->datas.Has(firstValue);
        case ContentType::Equipment:
            return Tables::Get<EquipmentDatabase>()->data.Has(firstValue) && secondValue >= 0 && secondValue < Equipment::RARE_COUNT;
        case ContentType::SpecificPoolDraw: return ShopViewController::HasPool(firstValue) && secondValue > 0;
        default: return !NameOf(contentType).empty() && !TakesAway(*this);
    }
}

constexpr int MOST_AT_ONCE = 100;  // items or draws: a digit too many in an operator's record would stop the game

void BundleContent::Apply(bool displayNewLater, bool drawImmediately) {
    // Comes before anything is saved, so a negative amount changes nothing and is only logged.
    if (TakesAway(*this)) return Log::Error(Format("A reward of {0} {1} would take something away", firstValue, NameOf(contentType)));
    const Ref<PlayerSaveDataManager> save = PlayerSaveDataManager::instance;
    switch (contentType) {
        case ContentType::Coin: return save->UpdateCoin(firstValue);
        case ContentType::Gem: return save->UpdateGem(firstValue);
        case ContentType::EnhancementStone: return save->UpdateEnhancementStone(firstValue);
        // The second argument tells the two kinds of upgrade item apart, 0 here and 1 for the epic
        // one.
        case ContentType::MinionUpgradeItem: return save->UpdateMinionUpgradeItem(firstValue, 0);
        case ContentType::EpicMinionUpgradeItem: return save->UpdateMinionUpgradeItem(firstValue, 1);
        case ContentType::Ruby: return GiveTokens(Save().mp_equipmentMP);
        case ContentType::Amethyst: return GiveTokens(Save().mp_minionMP);
        case ContentType::Emerald: return GiveTokens(Save().mp_emarald);
        case ContentType::Hero: return ApplyHero(displayNewLater);
        case ContentType::Minion: return ApplyMinion(displayNewLater);
        case ContentType::Equipment: return ApplyEquipment(displayNewLater);
        case ContentType::SpecificPoolDraw: return ApplyDraw(displayNewLater, drawImmediately);
        case ContentType::Pose: return ApplyPose();
        case ContentType::Message: return;
    }
}

// Without a login event the pop-up is shown at once, even if later was asked for.
void BundleContent::Present(bool later, std::function<void()> show) {
    if (later && _loginEvent) _loginEvent->AddRewardPopUpEvent(std::move(show));
    else show();
}

// True when the row is not there, so that callers can report and leave in one condition.
static bool Missing(const char* table, int id, bool isThere) {
    if (!isThere) Log::Error("A reward names row " + std::to_string(id) + " of the " + table + ", which is not there");
    return !isThere;
}

// False: they were drawn meanwhile, or can't be now and stay owed.
static bool StartOwedDraws(const PlayerSaveData::Draws& draws) {
    // The debt is found by its values, pool and count. Of two equal ones either will do, as each
    // start strikes out just one.
    const auto owed = std::ranges::find(Save().owedDraws, draws);
    if (owed == Save().owedDraws.end() || !ShopViewController::instance || SceneController::instance->IsChangingScene()) return false;
    const auto [number, count] = draws;
    const std::shared_ptr<LuckyDrawData> pool = ShopViewController::instance->DrawPool(number);
    if (Missing("shop's draw pools", number, pool != nullptr)) return false;
    if (number < 0 && pool->pickUpData.empty()) return false;  // they are offered again once the pick-ups are read
    // Struck out and saved before the drawing starts, so that the same draws can't be started
    // again. All checks come earlier, as a return there must leave the debt in the save.
    Save().owedDraws.erase(owed);
    SaveChanged(Save().owedDraws);
    ShopViewController::instance->StartDrawingSetUp(pool, count, /*isFreeDraw=*/true);
    return true;
}

static void QueueOwedDraws(const PlayerSaveData::Draws& draws) {
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    // Without the title nothing is queued; the debt stays in the save, and OfferOwedDraws can
    // queue it later.
    if (!title) return;
    title->AddPopUpEvent([title, draws] {
        // If no drawing starts, this event has nothing to show and is closed here.
        if (!StartOwedDraws(draws)) title->ClosePopUpEvent();
    });
}

void BundleContent::ApplyHero(bool displayNewLater) {
    if (Missing("hero table", firstValue, PartyManager::instance->heroDatabase->datas.Has(firstValue))) return;
    const HeroScriptData& hero = *PartyManager::instance->heroDatabase->datas[firstValue];
    getNew = PlayerSaveDataManager::instance->UnlockHero(firstValue);
    // For a hero the player already has, the price is credited in gems. Gem heroes are left out
    // here because UnlockHero has dealt with them.
    if (!getNew && hero.unlockRequirement != UnlockRequirement::Gems)  // the manager gives back only what was paid in gems
        PlayerSaveDataManager::instance->UpdateGem(static_cast<std::int64_t>(hero.unlockRequireAmount));
    if (getNew && TitleViewMenuManager::instance)
        Present(displayNewLater, [id = firstValue] {
            // Asked again, because the pop-up may run later, when the title is gone.
            if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->ShowGetNewHero(id);
        });
    if (ShopViewController::instance) ShopViewController::instance->RemoveHeroShopCell(firstValue);
}

void BundleContent::ApplyMinion(bool displayNewLater) {
    const Ref<PartyManager> party = PartyManager::instance;
    if (Missing("minion table", firstValue, party->minionDatabase->datas.Has(firstValue))) return;
    // The answer is turned round: AddMinionCards gives false for a minion that is new.
    getNew = !party->AddMinionCards(firstValue, 1);
    if (getNew && TitleViewMenuManager::instance)
        Present(displayNewLater, [minion = party->minionDatabase->datas[firstValue]] {
            if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayNewCardView(minion, /*showNewLabel=*/true, 0, -1);
        });
    PlayerSaveDataManager::instance->SaveMinionCardCount();
}

void BundleContent::ApplyEquipment(bool displayNewLater) {
    const Ref<PartyManager> party = PartyManager::instance;
    const auto definition = party->equipmentDatabase->data[firstValue];
    if (Missing("equipment table", firstValue, definition != nullptr)) return;
    if (definition->SkinOnly) {
        ApplySkin();
    } else {
        // The third number is how many to add, held between 1 and 100: 0 adds one piece, and 5000
        // adds 100.
        const int item = party->AddEquipment(firstValue, secondValue, "", 0, std::clamp(thirdValue, 1, MOST_AT_ONCE));
        getNew = party->IsEquipmentNew(item, /*isTreeID=*/false);
        if (getNew && TitleViewMenuManager::instance)
            Present(displayNewLater, [owned = PlayerSaveDataManager::data->eq_equipments.Get(item)] {
                if (ReferenceAssets::instance)
                    ReferenceAssets::instance->DisplayNewEquipmentView(owned, /*showNewLabel=*/true, /*myEquipment=*/true);
            });
    }
    if (EquipmentViewController::instance) EquipmentViewController::instance->Refresh();
}

void BundleContent::ApplySkin() {
    // A skin is added only once. For one already there its price is paid back, in gems or coins
    // depending on what skins are sold for; with any other requirement nothing is given.
    if (!Items::KeepsKind(firstValue)) {
        PartyManager::instance->AddEquipment(firstValue, secondValue, "", 0, 1);
    } else if (IAPManager::SKIN_UNLOCK_REQUIREMENT == static_cast<int>(RedeemKind::Gem)) {
        PlayerSaveDataManager::instance->UpdateGem(IAPManager::SKIN_PRICE);
    } else if (IAPManager::SKIN_UNLOCK_REQUIREMENT == static_cast<int>(RedeemKind::Coin)) {
        PlayerSaveDataManager::instance->UpdateCoin(IAPManager::SKIN_PRICE);
    }
    // Shown in either case, also when the price was paid back.
    if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage("PurchaseSuccess", /*isSuccess=*/true);
}

void BundleContent::GiveTokens(int& tokens) {
    // The parameter refers to the field in the save, so this changes the save itself. The sum is
    // capped rather than left to overflow.
    tokens = CappedSum(tokens, firstValue);
    SaveChanged(tokens);
    if (ShopViewController::instance) ShopViewController::instance->UpdateMPCountText();
}

// Only the title's shop can draw, and not always at once: until then the save holds what the player is owed.
void BundleContent::ApplyDraw(bool displayNewLater, bool drawImmediately) {
    const PlayerSaveData::Draws draws{firstValue, std::min(secondValue, MOST_AT_ONCE)};
    // Entered and saved before any attempt to draw. That is why a false answer from StartOwedDraws
    // can be ignored below: the debt is still there.
    Save().owedDraws.push_back(draws);
    SaveChanged(Save().owedDraws);
    // Drawn now, with the login event's pop-ups, or from the title's queue, in that order of
    // choice.
    if (drawImmediately) StartOwedDraws(draws);
    else if (displayNewLater && _loginEvent) _loginEvent->AddRewardPopUpEvent([draws] { StartOwedDraws(draws); });
    else QueueOwedDraws(draws);
}

void BundleContent::OfferOwedDraws() {
    // Goes through a copy, since an event that starts its draws removes them from the list in the
    // save.
    for (const PlayerSaveData::Draws& draws : std::vector(Save().owedDraws)) QueueOwedDraws(draws);
}

void BundleContent::ApplyPose() {
    constexpr int EVERYBODY = 100;
    Log::Info(Format("save pose!{0}, {1}", firstValue, secondValue));
    // A second number below 100 names who gets the pose in the first. From 100 on the special pose
    // 0 is given, and the first number isn't used.
    if (secondValue < EVERYBODY) Expressions::GivePose(secondValue, firstValue);
    else Expressions::GiveSpecialPose(0);
}

void BundleContent::Describe(Fields& f) { FIELDS(contentType, firstValue, secondValue, thirdValue); }

}  // namespace game
