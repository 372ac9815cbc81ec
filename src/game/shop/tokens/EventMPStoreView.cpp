#include "game/shop/tokens/EventMPStoreView.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/MPStoreCell.h"
#include "game/shop/tokens/MessageProductPopUpView.h"

namespace game {

REGISTER(EventMPStoreView);

void EventMPStoreView::Init(const std::shared_ptr<LimitEvent>& ev) {
    instance = this;
    Init();
    eventData = ev;
    ShopViewController::instance->AddEventTimerText(ev, TimerText);
    SetEventEnded(*ev, ShopViewController::instance->LimitTimeEvents.Get(ev).eventIsEnd);
    ChooseBanner();
    if (const auto token = IAPManager::instance->currDropEventMPSprites.Get(ev->EventKey)) MPIconImage->picture = token;

    const int lastRow = static_cast<int>(MPCellContainers.size()) - 1;
    for (const std::shared_ptr<MPStoreProduct>& product : ev->EventMPProducts) {
        if (!product) continue;
        cells.push_back(Instantiate(cell, MPCellContainers.at(std::clamp(product->EventRare, 0, lastRow))));
        cells.back()->Init(product, ev->EventKey);
        if (product->Type == MPStoreProduct::ProductType::Message && cells.back()->mpProduct) messageCell = cells.back();
    }
    for (const Ref<Object>& row : MPCellContainers) row->SetActive(row->ChildCount() > 0);
    if (MessageButtonObject) MessageButtonObject->SetActive(static_cast<bool>(messageCell));
    UpdateMPCountText();
}

void EventMPStoreView::ChooseBanner() {
    constexpr std::array LANGUAGES{"Chinese", "Japanese", "Korean"};
    if (BannerSprites.size() <= LANGUAGES.size()) return;
    BannerImage->picture = BannerSprites[0];
    for (std::size_t i = 0; i < LANGUAGES.size(); ++i)
        if (Translations::Language().starts_with(LANGUAGES[i])) BannerImage->picture = BannerSprites[i + 1];
}

void EventMPStoreView::SetEventEnded(const LimitEvent& event, bool hasEnded) {
    if (&event == eventData.get()) EventEndCover->SetActive(hasEnded);
}

void EventMPStoreView::UpdateMPCountText() {
    RemainMPText->text = ": " + (eventData->DropsTokens() ? ToText(Save().mp_eventMPRecords.Get(eventData->EventKey), "N0")
                                                          : PlayerSaveDataManager::LongToShortString(Save().iap_coin));
    for (const Ref<MPStoreCell>& shown : cells) shown->UpdatePriceColor();
}

void EventMPStoreView::InfoButtonOnClick() { InfoViewPopUp->Show(); }

void EventMPStoreView::MessageDisplayAutoPopUp(int index) {
    if (!messageCell) return Log::Error("No Message Product Detected!");
    messaageProductPopUpView->DisplayView(messageCell->mpProduct, eventData->EventKey, index);
}

void EventMPStoreView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(BannerImage, BannerSprites, EventEndCover, TimerText, MPIconImage, RemainMPText, MPCellContainers, cell, InfoViewPopUp,
           MessageButtonObject, messaageProductPopUpView);
    CALLS(InfoButtonOnClick, MessageDisplayButtonOnClick);
}

}  // namespace game
