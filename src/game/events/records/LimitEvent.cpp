#include "game/events/records/LimitEvent.h"

#include "engine/text/Texts.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

void LimitIAPProduct::Describe(Fields& f) {
    FIELDS(productEnum, contents, purchaseLimit);
    if (f.Reading()) std::erase(contents, nullptr);
}

// What these give doesn't follow from a record. A gem pack is also what a record sells that names no product.
static bool GivesContents(ProductKey key) {
    const bool isPass =
        std::ranges::count(IAPManager::PeriodPassKey, key) > 0 || key == ProductKey::BattlePassA || key == ProductKey::BattlePassB;
    return !isPass && IAPManager::GemPackIndex(key) < 0;
}

// Nobody pays for what this version can't give. A gap of the list holds nothing.
static bool CanBeSold(const LimitIAPProduct& product) {
    return !product.contents.empty() && GivesContents(product.productEnum) &&
           std::ranges::all_of(product.contents, &BundleContent::CanBeGiven);
}

std::string LimitEvent::TokenName() const { return EventKey.starts_with("Event_") ? Split(EventKey, '_').at(1) : EventKey; }

bool LimitEvent::DropsTokens() const {
    return std::ranges::any_of(EventMPProducts,
                               [](const auto& product) { return product && product->mpType == MPStoreProduct::MPType::Event; });
}

std::shared_ptr<LimitEvent> LimitEvent::DroppingTokens() {
    const DateTime now = FirebaseUtility::GetDateTime();
    const auto& events = IAPManager::instance->currDropEvents;
    const auto found = std::ranges::find_if(events, [&](const auto& event) { return event->EndDate > now && event->DropsTokens(); });
    return found == events.end() ? nullptr : *found;
}

void LimitEvent::PayOwedTokens() {
    const int owed = Save().mp_eventMPRecords.Get(NOT_KNOWN_YET);
    if (owed == 0 || !FirebaseUtility::IsClockSet() || !IAPManager::instance->passes) return;
    Save().mp_eventMPRecords.erase(NOT_KNOWN_YET);
    if (const std::shared_ptr<LimitEvent> event = DroppingTokens()) Save().mp_eventMPRecords[event->EventKey] += WithPassBonus(owed);
    SaveCaughtUp(Save().mp_eventMPRecords);
}

int LimitEvent::WithPassBonus(int tokens) {
    constexpr float BONUS = 1.5f;
    return PlayerSaveDataManager::instance->isEventMPBonus ? static_cast<int>(std::ceil(static_cast<float>(tokens) * BONUS)) : tokens;
}

void LimitEvent::ActivateMPStore() {
    if (Save().mp_eventMPRecords.contains(EventKey)) return;
    Save().mp_eventMPRecords[EventKey] = 0;
    Save().mp_eventPurchaseRecords[EventKey] = {};
    SaveChanged(Save().mp_eventMPRecords, Save().mp_eventPurchaseRecords);
}

void LimitEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(RedeemEndDate, Products, EventMPProducts, MPAdditionIndex);
    if (f.Reading()) std::erase_if(Products, std::not_fn(&CanBeSold));
}

}  // namespace game
