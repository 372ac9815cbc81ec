#pragma once

#include <string>

#include "engine/text/Numbers.h"
#include "game/shop/tokens/MPStoreProduct.h"
#include "game/tools/events/EventForms.h"

namespace services {
class Snapshot;
}

namespace game {

class EventCreatorSetup;
class MPStoreCell;

// A box within the event editor.
class EventSetupBoxView : public Component {
public:
    Ref<Text> BundleContentDesc;

    void Describe(Fields& f) override;

protected:
    EventCreatorSetup& EventMaster() const;
};

// Says what the product of its row holds.
class ProductSetupBox : public EventSetupBoxView {
public:
    Ref<TextField> MinionInput, EquipInput, EquipRareInput;
    Ref<Toggle> IsPickup;
    Ref<Object> ConfirmAdd;

    void Init(ProductKey key, int contentID);
    void Describe(Fields& f) override;

private:
    void Add();
    void ShowDescription();
    void Upload();

    ProductForm form;
    int ContentID = -1;
};

// One item of the event's token store.
class TokenItemBox : public EventSetupBoxView {
public:
    Ref<Dropdown> Dropdown_MpProdType, MP_EventRare, MP_RareInt;
    Ref<Toggle> MP_isSkinTogg;
    Ref<TextField> MP_BuyLimit, MP_CustomPrice, MP_Id;
    Ref<Object> doShowDelete;
    Ref<MPStoreCell> preview;

    void InitMPProduct(const services::Snapshot& snap, int itemKey, bool isLast);  // without a node: a new one
    void Describe(Fields& f) override;

private:
    MPStoreProduct Chosen() const;  // without the typed numbers
    MPStoreProduct Read() const;    // throws a Form::Mistake
    void Show(const MPStoreProduct& item);
    std::string Title() const { return "Item #" + ToText(key + 1); }
    void ApplyPreset();
    void Preview();
    void Upload();
    void Delete();

    int key = 0;
    bool isNew = true;
    MPStoreProduct::MPType mpType = MPStoreProduct::MPType::Event;
};

// One pick-up pool of the editors' tree.
class PickUpPoolBox : public EventSetupBoxView {
public:
    Ref<Text> PickupDateDesc;
    Ref<TextField> EQ_BGID;
    Ref<Object> banner, DeleteItem;

    void InitPickUpItem(const services::Snapshot& snap);
    void UpdatePickUpItemDate();
    void Describe(Fields& f) override;

private:
    void ShowDates(const EventDates& dates);
    void WriteBanner();
    void OfferDelete();
    void Delete();

    std::string pickupKey;
};

}  // namespace game
