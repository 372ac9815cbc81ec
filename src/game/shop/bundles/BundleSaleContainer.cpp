#include "game/shop/bundles/BundleSaleContainer.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/events/records/LimitEvent.h"
#include "game/shop/bundles/WelcomeBundleCell.h"
#include "game/shop/cells/ShopItemCell.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

REGISTER(BundleSaleContainer);

void BundleSaleContainer::Init(const std::shared_ptr<LimitEvent>& event, bool periodPass) {
    holdsPasses = periodPass;
    if (event) TakeProducts(*event);
    Refill();
}

void BundleSaleContainer::TakeProducts(const LimitEvent& event) {
    eventKey = event.EventKey;
    for (std::size_t i = 0; i < std::min(cells.size(), event.Products.size()); ++i)
        if (!cells[i]->TakeProduct(event.Products[i].productEnum)) return;
    cells.resize(std::min(cells.size(), event.Products.size()));  // the others have nothing to sell, and stay hidden
    showOnlyOne = cells.size() < 2;
}

void BundleSaleContainer::Refill() {
    isInited = false;  // cells that leave or move meanwhile are sorted below
    for (int i = 0; i < std::ssize(cells); ++i) InitCell(i);
    available.clear();
    std::ranges::copy_if(cells, std::back_inserter(available), [](const Ref<ShopCellBase>& cell) { return cell && cell->isDisplaying; });
    std::ranges::stable_partition(available, [](const Ref<ShopCellBase>& cell) { return !cell->IsSoldOut(); });
    currBundleIndex = 0;
    isInited = true;
    ShowCurrent();
}

void BundleSaleContainer::InitCell(int index) {
    const Ref<ShopCellBase> cell = cells.at(index);
    if (!cell) return Log::Error(Format("MISSING cell # {0} in {1}", index, holdsPasses ? "monthly pass" : "event " + eventKey));
    cell->bundleContainer = this;
    cell->Init(eventKey);
}

void BundleSaleContainer::ShowCurrent() {
    const int count = static_cast<int>(available.size());
    currBundleIndex = std::clamp(currBundleIndex, 0, std::max(count - 1, 0));
    for (const Ref<ShopCellBase>& cell : cells)
        if (cell) cell->object->SetActive(count > 0 && cell == available.at(currBundleIndex));
    object->SetActive(count > 0);
    if (ArrowObjs.size() != 2) return;
    ArrowObjs[0]->SetActive(!showOnlyOne && currBundleIndex > 0);
    ArrowObjs[1]->SetActive(!showOnlyOne && currBundleIndex + 1 < count);
}

void BundleSaleContainer::ArrowOnClick(int step) {
    currBundleIndex += step;
    ShowCurrent();
}

void BundleSaleContainer::PurchasedCellPositionReset(const Ref<ShopCellBase>& cell) {
    if (!isInited) return;
    std::erase(available, cell);
    available.push_back(cell);
    ShowCurrent();
}

void BundleSaleContainer::RemoveCell(const Ref<ShopCellBase>& cell) {
    if (!cell || std::ranges::count(cells, cell) == 0) return;
    cell->isDisplaying = false;
    cell->object->SetActive(false);
    std::erase(available, cell);
    if (isInited) ShowCurrent();
}

void BundleSaleContainer::UpdateCellsVideoDisplay(bool isDisplay) {
    for (const Ref<ShopCellBase>& cell : cells)
        if (const Ref<WelcomeBundleCell> bundle = cell ? cell->GetComponent<WelcomeBundleCell>() : nullptr)
            bundle->SetDisplayVideo(isDisplay);
}

static bool GivesHero(const Ref<ShopCellBase>& cell, int id) {
    const Ref<ShopItemCell> bundle = cell->GetComponent<ShopItemCell>();
    return bundle && std::ranges::any_of(IAPManager::BundleContents.Get(bundle->productKey), [id](const auto& content) {
               return content->contentType == BundleContent::ContentType::Hero && content->firstValue == id;
           });
}

bool BundleSaleContainer::TurnToHero(int id) {
    const auto cell = std::ranges::find_if(available, [id](const Ref<ShopCellBase>& each) { return GivesHero(each, id); });
    if (cell == available.end()) return false;
    currBundleIndex = static_cast<int>(cell - available.begin());
    ShowCurrent();
    return true;
}

void BundleSaleContainer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cells, ArrowObjs, TimerText, showOnlyOne);
    CALLS(ArrowOnClick);
}

}  // namespace game
