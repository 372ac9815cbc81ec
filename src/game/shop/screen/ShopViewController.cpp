// The shop's start, its countdowns, and the pop-ups that it opens.
#include "game/shop/screen/ShopViewController.h"

#include <span>

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/events/raid/RaidBossEventButton.h"
#include "game/events/records/LimitEventBase.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "game/shop/bundles/BundleSaleContainer.h"
#include "game/shop/bundles/PeriodPassCell.h"
#include "game/shop/cells/ShopDrawCell.h"
#include "game/shop/cells/ShopHeroCell.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/tokens/MPStoreCell.h"
#include "game/shop/tokens/MPStoreData.h"
#include "game/shop/wheels/ShopLuckyBagDrawViewController.h"

namespace game {

REGISTER(ShopViewController);

void ShopViewController::OnCreate() {
    instance = this;
    shopCells = object->GetComponentsInChildren<ShopCell>();
    CountDownShopCells = object->GetComponentsInChildren<ShopCellBase>();
    for (const Ref<ShopItemCell>& cell : object->GetComponentsInChildren<ShopItemCell>()) shopIAPCells[cell->productKey] = cell;
}

void ShopViewController::Init() {
    for (const Ref<ShopCell>& cell : PanelScrollRectContents.at(MAIN_PAGE)->object->GetComponentsInChildren<ShopCell>())
        if (std::ranges::count(shopCells, cell) > 0) cell->Init();  // pick-ups may be there already
    InitIAPCells();
    PanelScrollRectContents.at(BUNDLE_PAGE)->object->SetActive(false);
    BundlePanelPrepareTextObj->SetActive(true);
    IAPManager::instance->SetUpLimitSale();
    SetUpPickUp(/*init=*/true);
    UpdateMPCountText();
    StartRoutine(WaitForMPStore());
    StartRoutine(WaitForStore());
}

Routine ShopViewController::WaitForStore() {
    Log::Info("!!! Start Waiting For IAP Init");
    while (!IAPManager::instance->IsInitialized()) co_await NextFrame();
    Log::Info("!!! Wait For IAP Init: wait finish");
    PanelScrollRectContents.at(BUNDLE_PAGE)->object->SetActive(true);
    BundlePanelPrepareTextObj->SetActive(false);
    InitIAPCells();
    Log::Info("TitleView ShopItem init finished");
    for (const Ref<BundleSaleContainer>& container : bundleSaleContainers)
        if (container) container->Init(nullptr, /*periodPass=*/false);
    while (!IAPManager::instance->passes) co_await NextFrame();
    periodPassCellsContainer->Init(nullptr, /*periodPass=*/true);
}

// Those of the bundle page are left to their containers.
void ShopViewController::InitIAPCells() {
    for (const auto& [key, cell] : shopIAPCells)
        if (!cell->GetComponentInParent<BundleSaleContainer>()) cell->Init();
}

// --- Countdowns ---

std::string ShopViewController::SecondToDateString(int s, bool shortForm) {
    constexpr std::pair<int, const char*> UNITS[] = {{86400, "Time_D"}, {3600, "Time_H"}, {60, "Time_M"}, {1, "Time_S"}};
    const auto in = [&](int seconds, std::size_t unit) {
        return ToText(seconds / UNITS[unit].first) + Translations::Get(UNITS[unit].second);
    };
    for (std::size_t unit = 0; unit + 1 < std::size(UNITS); ++unit)
        if (s >= UNITS[unit].first) return in(s, unit) + (shortForm ? "" : in(s % UNITS[unit].first, unit + 1));
    return in(s, std::size(UNITS) - 1);
}

void ShopViewController::ShowTimeLeft(const Ref<Text>& text, double seconds) {
    const int whole = static_cast<int>(std::clamp<double>(seconds, 0, std::numeric_limits<int>::max()));
    text->SetTerm("TimeLeft", {SecondToDateString(whole, /*shortForm=*/true)});
}

// A few times a second, since the texts only show seconds.
void ShopViewController::OnUpdate() {
    constexpr double PAUSE = 0.2, WEEK = 7 * 86400;  // seconds
    sinceCountdowns += Time::delta;
    if (sinceCountdowns < PAUSE) return;
    const double passed = std::exchange(sinceCountdowns, 0);
    const auto countDown = [passed](double& timer, std::span<const Ref<Text>> texts) {
        if (timer <= 0) return;
        timer -= passed;
        for (const Ref<Text>& text : texts) ShowTimeLeft(text, timer);
    };
    for (auto& [event, shown] : LimitTimeEvents) {
        std::erase_if(shown.timerTexts, [](const Ref<Text>& text) { return !text; });
        countDown(shown.timer, shown.timerTexts);
        if (shown.timer >= WEEK) continue;  // a button says nothing while there is time enough
        for (const Ref<Text>& text : shown.timerTexts) text->object->SetActive(true);
    }
    for (auto& [name, pickUp] : shopPickUpCellDatas) countDown(pickUp.timer, {&pickUp.cell->TimerText, 1});
    countDown(mpStoreTimer, MPStoreRemainTimeTexts);
    for (const Ref<ShopDrawCell>& cell : std::vector(drawCells)) cell->UpdateChestText(passed);
    for (const Ref<ShopCellBase>& cell : CountDownShopCells) cell->UpdateRefreshTimer(passed);
}

void ShopViewController::UpdateDrawCellTimer() {
    const DateTime now = FirebaseUtility::GetDateTime();
    for (const Ref<ShopDrawCell>& cell : drawCells) cell->UpdateRemainSecond();
    for (auto& [event, shown] : LimitTimeEvents)
        if (shown.timer > 0) shown.timer = ((now < event->EndDate ? event->EndDate : event->GetEventEndDate()) - now).TotalSeconds();
    SetUpPickUp(/*init=*/false);
    if (mpStoreWeek) mpStoreTimer = (mpStoreWeek->EndDate - now).TotalSeconds();
    for (const Ref<ShopCellBase>& cell : CountDownShopCells) cell->ResetRefreshTimer();
}

// --- What others have changed ---

void ShopViewController::UpdateShopCellPriceText() {
    for (const Ref<ShopCell>& cell : shopCells)
        if (cell) cell->UpdatePriceColor();
    for (const auto& [name, pickUp] : shopPickUpCellDatas) pickUp.cell->UpdatePriceColor();
}

void ShopViewController::UpdateCellLanguage() {
    for (const Ref<ShopCellBase>& cell : object->GetComponentsInChildren<ShopCellBase>()) cell->UpdateText();
    for (const Ref<RaidBossEventButton>& button : raidBossCell)
        if (button) button->UpdateLanguage();
}

void ShopViewController::UpdatePeriodPassCellRemainDay() {
    for (const Ref<PeriodPassCell>& cell : periodPassCells) cell->SetRemainDay();
}

void ShopViewController::RemoveHeroShopCell(int id) {
    const Ref<BundleSaleContainer> heroes = bundleSaleContainers.at(0);
    for (const Ref<ShopHeroCell>& cell : heroes->object->GetComponentsInChildren<ShopHeroCell>())
        if (cell->heroID == id) heroes->RemoveCell(cell);
}

// --- Pop-ups ---

void ShopViewController::ShowConfirmToBuy(const Ref<ShopItemCell>& cell) {
    OpenPopUp<ConfirmToBuyController>("ShopConfirmBox", cell, [cell](ConfirmToBuyController& box) { box.Init(cell); });
}

void ShopViewController::ShowConfirmToBuy(const Ref<ShopCell>& cell) {
    OpenPopUp<ConfirmToBuyController>("ShopConfirmBox", cell, [cell](ConfirmToBuyController& box) { box.Init(cell); });
}

void ShopViewController::CloseConfirmPopUp() {
    if (confirmToBuyPopUp) confirmToBuyPopUp->ClosePopUp();
}

void ShopViewController::DisplayGemsNotEnoughPopUp() {
    if (gemsNotEnoughPopUpCached) {
        gemsNotEnoughPopUpCached->object->MoveToLast();
        return gemsNotEnoughPopUpCached->Show();
    }
    OpenPopUp<SubBox>("GemsNotEnoughMessage", this, [this](SubBox& box) {
        gemsNotEnoughPopUpCached = &box;
        box.object->FindDeep("ToGemsButton")->GetComponent<Button>()->click.Add(this, [this] { ShopSC(GEM_PACKS); });
        box.Show();
    });
}

void ShopViewController::HideGemsNotEnoughPopUp() {
    if (gemsNotEnoughPopUpCached) gemsNotEnoughPopUpCached->Close();
}

void ShopViewController::DisplayGetStaminaView() { GetStaminaView::Show(); }

void ShopViewController::LuckyDrawBagSetUp(const std::shared_ptr<LuckyDrawBag>& bag, int price) {
    OpenPopUp<ShopLuckyBagDrawViewController>("ShopLuckyDrawWheel", this,
                                              [bag, price](ShopLuckyBagDrawViewController& wheel) { wheel.Init(price, bag); });
}

void ShopViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(PanelScrollRectContents, ShopTopTitleButtonsContainer, sections, TopGemsPanelCanvas, WorldButtonPanels);
    FIELDS(GemsShopContainerObj, BundlePanelPrepareTextObj, bundleSaleContainers, periodPassCellsContainer, periodPassCells);
    FIELDS(BundleDrawPools, DrawPickUpDateSprite, pickUpCell, drawCellContainers, notiIcon, notiIconText);
    FIELDS(MPStoreObjects, MPStoreMinionCells, MPStoreEquipmentCells, MPStoreEmeraldCells, MPMinionText, MPEquipmentText, MPEmeraldText,
           MPStoreRemainTimeTexts, MPStoreClosedObj);
    CALLS(ShopSC, SwitchPage);
}

}  // namespace game
