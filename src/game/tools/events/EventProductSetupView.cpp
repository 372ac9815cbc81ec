#include "game/tools/events/EventProductSetupView.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/shop/confirm/BundleItemCard.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/tools/events/EventCreatorSetup.h"
#include "game/tools/events/EventSetupBoxView.h"

namespace game {

REGISTER(EventProductSetupView);

void EventProductSetupView::OnCreate() {
    IAPTypeSelector->options = {"none"};
    for (const ProductKey key : BundleCategory::AllKeys())
        IAPTypeSelector->options.push_back(Format("<color={0}>{1}</color>", BundleCategory::Of(key)->colour, NameOf(key)));
}

std::optional<ProductKey> EventProductSetupView::Choice() const {
    if (IAPTypeSelector->Selected() == 0) return std::nullopt;
    return BundleCategory::AllKeys().at(static_cast<std::size_t>(IAPTypeSelector->Selected() - 1));
}

void EventProductSetupView::GenerateBundleCard(ProductKey prodKey, int contentID, bool isLast, bool empty) {
    const std::vector<ProductKey> keys = BundleCategory::AllKeys();
    const auto found = empty ? keys.end() : std::ranges::find(keys, prodKey);
    IAPTypeSelector->SelectQuietly(found == keys.end() ? 0 : 1 + static_cast<int>(found - keys.begin()));
    ContentID = contentID;
    isEmpty = empty;
    ContentIDTxt->text = "#" + ToText(contentID);
    SetupButtText->text = empty ? "SETUP" : "SET_" + ToText(contentID);
    CanDelete->SetActive(isLast);
    cards->DestroyChildren();
    cards->SetActive(!empty);
    if (empty) return;
    for (const auto& content : IAPManager::BundleContents[prodKey]) Instantiate(cardTemplate, cards)->Init(*content, nullptr);
}

void EventProductSetupView::ChoiceChanged() {
    EventCreatorSetup& editor = *GetComponentInParent<EventCreatorSetup>();
    const auto user = Choice() ? editor.iapCode_product.find(*Choice()) : editor.iapCode_product.end();
    editor.ErrMsg->text = user == editor.iapCode_product.end() ? "" : NameOf(user->first) + " already used for " + user->second;
}

void EventProductSetupView::SetUp() {
    if (const std::optional<ProductKey> key = Choice()) eventSetup->Init(*key, ContentID);
}

void EventProductSetupView::Delete() {
    EventCreatorSetup& editor = *GetComponentInParent<EventCreatorSetup>();
    editor.Attempt([&] {
        Log::Info(Format("DELETE THE LAST ITEM {0} at: {1}", ContentID, editor.ShownEvent()));
        EventCreatorSetup* shown = &editor;
        editor.Change({.key = editor.ShownEvent(), .values = {{"Products/" + ToText(ContentID), Value()}}}, &editor,
                      [shown] { shown->ShowProductsAnew(); });
    });
}

void EventProductSetupView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(IAPTypeSelector, SetupButtText, ContentIDTxt, eventSetup, CanDelete, cards, cardTemplate);
    CALLS(ChoiceChanged, SetUp, Delete);
}

}  // namespace game
