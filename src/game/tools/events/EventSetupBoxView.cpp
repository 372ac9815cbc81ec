#include "game/tools/events/EventSetupBoxView.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/tokens/MPStoreCell.h"
#include "game/tools/events/EventCreatorSetup.h"
#include "game/tools/events/EventProductSetupView.h"
#include "game/tools/operator/Form.h"
#include "services/Services.h"

namespace game {

using services::Snapshot;

REGISTER(ProductSetupBox);
REGISTER(TokenItemBox);
REGISTER(PickUpPoolBox);

EventCreatorSetup& EventSetupBoxView::EventMaster() const { return *GetComponentInParent<EventCreatorSetup>(); }

void EventSetupBoxView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BundleContentDesc);
}

// --- A product ---

namespace {
constexpr const char* NOTHING_TYPED = "--";
bool IsTyped(const TextField& input) { return input.interactable && input.text != NOTHING_TYPED && !Form::IsBlank(input.text); }
}  // namespace

void ProductSetupBox::Init(ProductKey key, int contentID) {
    const BundleCategory& category = *BundleCategory::Of(key);
    form = {key, category.coins, category.gems};
    ContentID = contentID;
    object->name = "Content" + ToText(contentID);
    IsPickup->SetOn(false);
    MinionInput->text = EquipInput->text = NOTHING_TYPED;
    EquipRareInput->text = ToText(form.EquipRarity);
    MinionInput->interactable = category.hasMinion;
    EquipInput->interactable = EquipRareInput->interactable = category.hasEquipment;
    ConfirmAdd->SetActive(false);
    ShowDescription();
    object->SetActive(true);
}

void ProductSetupBox::ShowDescription() {
    constexpr std::array RARITY_COLOURS{"#A4A4A4", "#34B6FF", "#FF5BEB", "#FFAC62", "#EC1A1A"};
    const BundleCategory& category = *BundleCategory::Of(form.CachedIAPKey);
    std::string text = NameOf(form.CachedIAPKey) + ": " + category.description + "\n";
    if (form.EquipToAdd)
        text += Format(" + <color={0}>{1} ({2}*)</color>", RARITY_COLOURS.at(form.EquipRarity), Form::EquipmentName(*form.EquipToAdd),
                       form.EquipRarity);
    else if (category.hasEquipment) text += " + [Equip]";
    if (category.hasMinion) text += " + " + (form.MinionToAdd ? Form::MinionName(*form.MinionToAdd) : "[Minion]");
    BundleContentDesc->text = text;
}

// Takes what is typed.
void ProductSetupBox::Add() {
    EventMaster().Attempt([this] {
        if (IsTyped(*MinionInput)) {
            const int id = Form::Whole(MinionInput->text, "The minion's id");
            Form::CheckMinion(id);
            form.MinionToAdd = id;
            form.pickupMinion = IsPickup->IsOn();
            MinionInput->text = NOTHING_TYPED;
        }
        if (IsTyped(*EquipInput) && IsTyped(*EquipRareInput)) {
            const int id = Form::Whole(EquipInput->text, "The item's id"), rarity = Form::Whole(EquipRareInput->text, "The rarity");
            Form::CheckEquipment(id, rarity);
            form.EquipToAdd = id;
            form.EquipRarity = rarity;
            form.pickupEquip = IsPickup->IsOn();
            EquipInput->text = NOTHING_TYPED;
        }
        const BundleCategory& category = *BundleCategory::Of(form.CachedIAPKey);
        if (category.hasMinion && !form.MinionToAdd) throw Form::Mistake("This bundle needs a minion");
        if (category.hasEquipment && !form.EquipToAdd) throw Form::Mistake("This bundle needs an item");
        ConfirmAdd->SetActive(true);
    });
    ShowDescription();
}

void ProductSetupBox::Upload() {
    Add();  // what was typed since
    EventCreatorSetup& editor = EventMaster();
    if (!editor.ErrMsg->text.empty()) return;
    editor.Attempt([&] {
        Log::Info("startUpload ContentID " + ToText(ContentID));
        const std::string path = "Products/" + ToText(ContentID);
        EventChange change{.key = editor.ShownEvent(), .adds = GetComponentInParent<EventProductSetupView>()->isEmpty ? path : ""};
        for (auto& [field, value] : form.Values()) change.values.emplace_back(path + "/" + field, value);
        if (form.pickupEquip || form.pickupMinion)
            for (Value& pool : form.PickUpPools(editor.Dates()))
                change.editorsValues.emplace_back("PickUpPool/" + services::Get().database->NewKey(), std::move(pool));
        ConfirmAdd->SetActive(false);
        EventCreatorSetup* shown = &editor;
        editor.Change(change, &editor, [shown] { shown->ShowProductsAnew(); });
    });
}

void ProductSetupBox::Describe(Fields& f) {
    EventSetupBoxView::Describe(f);
    FIELDS(MinionInput, EquipInput, EquipRareInput, IsPickup, ConfirmAdd);
    CALLS(Add, Upload);
}

// --- An item of the token store ---

void TokenItemBox::InitMPProduct(const Snapshot& snap, int itemKey, bool isLast) {
    using Type = MPStoreProduct::ProductType;
    key = itemKey;
    object->name = ToText(key);
    doShowDelete->SetActive(isLast);
    for (int type = 0; type <= static_cast<int>(Type::Emerald); ++type)
        Dropdown_MpProdType->options.push_back(engine::NameOf(static_cast<Type>(type)));
    MPStoreProduct item;
    if (snap.Exists()) {
        const auto whole = [&](const char* field, int otherwise = -1) { return ParseInt(snap.Child(field).Text()).value_or(otherwise); };
        isNew = false;
        mpType = static_cast<MPStoreProduct::MPType>(whole("mpType", static_cast<int>(mpType)));
        item = {.Type = static_cast<Type>(whole("Type", static_cast<int>(Type::Coin))),
                .ID = whole("ID"),
                .rareInt = whole("rareInt"),
                .BuyLimit = whole("BuyLimit"),
                .EventRare = whole("EventRare"),
                .CustomPrice = whole("CustomPrice")};
        MP_isSkinTogg->SetOnQuietly(item.Type == Type::Equipment && item.CustomPrice == SKIN_TOKEN_PRICE);
    } else {
        ApplyTokenPreset(item, /*isSkin=*/false);
    }
    Show(item);
    if (snap.Exists()) Preview();
    BundleContentDesc->text = snap.Exists() ? Title() : "<color=#FFF402>*NEW*</color> " + Title();
}

MPStoreProduct TokenItemBox::Chosen() const {
    return {.Type = static_cast<MPStoreProduct::ProductType>(Dropdown_MpProdType->Selected()),
            .rareInt = MP_RareInt->Selected(),
            .EventRare = MP_EventRare->Selected(),
            .mpType = mpType};
}

MPStoreProduct TokenItemBox::Read() const {
    MPStoreProduct item = Chosen();
    item.ID = Form::Whole(MP_Id->text, "The id of " + Title(), 0);
    item.CustomPrice = std::max(Form::Whole(MP_CustomPrice->text, "The price of " + Title()), 0);  // 0: by its rarity
    item.BuyLimit = Form::Whole(MP_BuyLimit->text, "The limit of " + Title());
    if (item.Type == MPStoreProduct::ProductType::Minion) Form::CheckMinion(item.ID);
    if (item.Type == MPStoreProduct::ProductType::Equipment) Form::CheckEquipment(item.ID, item.rareInt);
    if (!MPStoreCell::PriceOf(item)) throw Form::Mistake("The token store can't sell " + Title());
    return item;
}

void TokenItemBox::Show(const MPStoreProduct& item) {
    const bool isEquipment = item.Type == MPStoreProduct::ProductType::Equipment;
    Dropdown_MpProdType->SelectQuietly(static_cast<int>(item.Type));
    MP_EventRare->SelectQuietly(item.EventRare);
    MP_RareInt->SelectQuietly(item.rareInt);
    MP_RareInt->object->Parent()->SetActive(isEquipment);
    MP_isSkinTogg->object->Parent()->SetActive(isEquipment);
    MP_Id->text = ToText(item.ID);
    MP_CustomPrice->text = ToText(item.CustomPrice);
    MP_BuyLimit->text = ToText(item.BuyLimit);
}

void TokenItemBox::ApplyPreset() {
    MPStoreProduct item = Chosen();
    item.ID = ParseInt(MP_Id->text).value_or(0);
    item.CustomPrice = ParseInt(MP_CustomPrice->text).value_or(-1);
    item.BuyLimit = ParseInt(MP_BuyLimit->text).value_or(-1);
    ApplyTokenPreset(item, MP_isSkinTogg->IsOn());
    Show(item);
    BundleContentDesc->text = Title();
}

void TokenItemBox::Preview() {
    BundleContentDesc->text = Title();
    const std::string mistake = Form::MistakeOf([this] { preview->Init(std::make_shared<MPStoreProduct>(Read()), ""); });
    preview->object->SetActive(mistake.empty());
    if (!mistake.empty()) EventMaster().ErrMsg->text = mistake;
}

void TokenItemBox::Upload() {
    EventCreatorSetup& editor = EventMaster();
    editor.Attempt([&] {
        Log::Info("doupolad MP product: " + ToText(key));
        if (!editor.HasEventMp->IsOn()) throw Form::Mistake("Switch the token store on first");
        const std::string path = "EventMPProducts/" + ToText(key);
        EventChange change{.key = editor.ShownEvent(), .adds = isNew ? path : ""};
        for (auto& [field, value] : TokenItemValues(Read())) change.values.emplace_back(path + "/" + field, std::move(value));
        editor.Change(change, this, [this] {
            BundleContentDesc->text = "UPLOADED " + Title();
            if (std::exchange(isNew, false)) EventMaster().OfferTokenItem();
        });
    });
}

void TokenItemBox::Delete() {
    EventCreatorSetup& editor = EventMaster();
    editor.Attempt([&] {
        Log::Info(Format("deleting item #{0} because it's the last one", key));
        editor.Change({.key = editor.ShownEvent(), .values = {{Format("EventMPProducts/{0}", key), Value()}}}, this,
                      [this] { Destroy(object); });
    });
}

void TokenItemBox::Describe(Fields& f) {
    EventSetupBoxView::Describe(f);
    FIELDS(Dropdown_MpProdType, MP_EventRare, MP_RareInt, MP_isSkinTogg, MP_BuyLimit, MP_CustomPrice, MP_Id, doShowDelete, preview);
    CALLS(ApplyPreset, Preview, Upload, Delete);
}

// --- A pick-up pool ---

void PickUpPoolBox::InitPickUpItem(const Snapshot& snap) {
    const auto date = [&](const char* field) { return DateTime::Parse(snap.Child(field).Text()).value_or(DateTime()); };
    const bool isEquipment = snap.Child("PoolType").Text() == "1";
    const int id = ParseInt(snap.Child("ID").Text()).value_or(-1);
    const std::string name = isEquipment ? Form::EquipmentName(id) : Form::MinionName(id);
    object->name = pickupKey = snap.Key();
    BundleContentDesc->text = name.empty() ? "" : (isEquipment ? "Equip: " : "Minion: ") + name;
    EQ_BGID->text = ToText(ParseInt(snap.Child("EquipmentBGID").Text()).value_or(0));
    banner->SetActive(isEquipment);
    DeleteItem->SetActive(false);
    ShowDates({date("StartDate"), date("EndDate")});
}

void PickUpPoolBox::ShowDates(const EventDates& dates) {
    const DateTime now = DateTime::UtcNow(), &end = dates.end;
    const bool hasEnded = std::tuple(end.Year(), end.Month(), end.Day()) < std::tuple(now.Year(), now.Month(), now.Day() - 1);
    PickupDateDesc->text = dates.start.Format("yyyy-MM-dd") + " until " + end.Format("yyyy-MM-dd");
    PickupDateDesc->color = hasEnded ? glm::vec4(1, 0, 0, 1) : glm::vec4(0, 1, 0, 1);
}

void PickUpPoolBox::UpdatePickUpItemDate() {
    EventCreatorSetup& editor = EventMaster();
    editor.Attempt([&] {
        Log::Info("update date for ContentID " + pickupKey);
        const EventDates dates = editor.Dates();
        editor.Update(editor.PoolsPath() + "/" + pickupKey, dates.Values(), this, [this, dates] { ShowDates(dates); });
    });
}

void PickUpPoolBox::WriteBanner() {
    EventCreatorSetup& editor = EventMaster();
    editor.Attempt([&] {
        Log::Info(EQ_BGID->text + " overwriting pickup key:" + pickupKey);
        editor.Update(editor.PoolsPath() + "/" + pickupKey, {{"EquipmentBGID", Form::Whole(EQ_BGID->text, "The banner's id", 0)}});
    });
}

void PickUpPoolBox::OfferDelete() { DeleteItem->SetActive(!DeleteItem->ActiveSelf()); }

void PickUpPoolBox::Delete() {
    EventMaster().Update(EventCreatorSetup::PoolsPath(), {{pickupKey, Value()}}, this, [this] { Destroy(object); });
}

void PickUpPoolBox::Describe(Fields& f) {
    EventSetupBoxView::Describe(f);
    FIELDS(PickupDateDesc, EQ_BGID, banner, DeleteItem);
    CALLS(WriteBanner, OfferDelete, Delete);
}

}  // namespace game
