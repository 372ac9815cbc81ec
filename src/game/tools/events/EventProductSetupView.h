#pragma once

#include <optional>

#include "game/Prelude.h"
#include "game/shop/purchases/ProductKey.h"

namespace game {

class BundleItemCard;
class ProductSetupBox;

// A row of the event editor: one product that the event sells for money.
class EventProductSetupView : public Component {
public:
    Ref<Dropdown> IAPTypeSelector;
    Ref<Text> SetupButtText, ContentIDTxt;
    Ref<ProductSetupBox> eventSetup;
    Ref<Object> CanDelete, cards;
    Ref<BundleItemCard> cardTemplate;
    int ContentID = -1;  // its number within the event
    bool isEmpty = true;

    void GenerateBundleCard(ProductKey prodKey, int contentID, bool isLast, bool empty);

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    std::optional<ProductKey> Choice() const;
    void ChoiceChanged();
    void SetUp();
    void Delete();
};

}  // namespace game
