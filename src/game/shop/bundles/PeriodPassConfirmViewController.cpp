#include "game/shop/bundles/PeriodPassConfirmViewController.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/cells/ShopItemCell.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"

namespace game {

REGISTER(PeriodPassConfirmViewController);

void PeriodPassConfirmViewController::Init(const Ref<ShopItemCell>& cell) {
    Init();
    cacheCell = cell;
    PriceText->text = cell->PriceText->text;
    TitleText->SetTerm("Detail");
    DetailTitleText->text = cell->NameText->text;
    const std::string& name = NameOf(cell->productKey);
    DisplayDetailButton->SetActive(false);
    if (cell->productKey == ProductKey::MonthlyPassA) ShowTerms(0, "Shop_MonthlyPassInfo", "Shop_MonthlyPassA");
    else if (cell->productKey == ProductKey::MonthlyPassGems) ShowTerms(1, "Shop_MonthlyPassGemsInfo", "Shop_MonthlyPassGems");
    else InfoText->SetTerm(Format("Shop_{0}_details", name));
    DecoImage->SetPicture(Format("ShopImage_{0}", name));
}

// The numbers are the server's.
void PeriodPassConfirmViewController::ShowTerms(int pass, const std::string& info, const std::string& termPrefix) {
    const PeriodPass& terms = *IAPManager::instance->passes->at(cacheCell->productKey);
    const std::vector numbers{ToText(terms.DayLong), ToText(terms.GetGems), ToText(terms.GemPerDay), ToText(terms.DailyDungeonCountBonus)};
    InfoText->SetTerm(info, numbers);
    DetailText->SetTerm(termPrefix + "InfoDetail", numbers);
    DetailButtonText->SetTerm(termPrefix + "SeeDetail");
    DisplayDetailButton->SetActive(true);
    ShowOnly(DetailDecos, pass);
}

void PeriodPassConfirmViewController::ShowDetailView() { DetailView->Show(); }

void PeriodPassConfirmViewController::Purchase() {
    cacheCell->StartApplyPurchase();
    ClosePopUp();
}

void PeriodPassConfirmViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(TitleText, PriceText, InfoText, DecoImage, DisplayDetailButton, DetailButtonText, DetailView, DetailTitleText, DetailText,
           DetailDecos);
    CALLS(ShowDetailView, Purchase);
}

}  // namespace game
