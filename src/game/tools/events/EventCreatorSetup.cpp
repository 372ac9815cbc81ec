#include "game/tools/events/EventCreatorSetup.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/BundleContent.h"
#include "game/tools/events/DateInput.h"
#include "game/tools/events/EventProductSetupView.h"
#include "game/tools/events/EventSetupBoxView.h"
#include "game/tools/operator/Form.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

REGISTER(EventCreatorSetup);

namespace {
constexpr std::string_view KEY_PREFIX = "Event_";

std::string PathOfEvent(const std::string& key) { return FirebaseUtility::GetEventKey() + "/" + key; }

std::vector<std::shared_ptr<BundleContent>> ContentsOf(const Snapshot& product) {
    std::vector<std::shared_ptr<BundleContent>> contents;
    for (const Snapshot& written : product.Child("contents").Children()) {
        if (!written.Child("contentType").Exists()) continue;
        contents.push_back(std::make_shared<BundleContent>());
        FromValue(written.Get(), *contents.back(), [](const auto&, const auto&) { return true; });
    }
    return contents;
}
}  // namespace

// --- Requests ---

void EventCreatorSetup::SetBusy(bool isBusy) {
    requestsUnderWay += isBusy ? 1 : -1;
    LoadingItem->SetActive(requestsUnderWay > 0);
}

void EventCreatorSetup::Read(const std::string& path, std::function<void(const Snapshot&)> show) {
    SetBusy(true);
    const auto answered = [this, show = std::move(show), read = ++reads](const Answer& answer, const Snapshot& node) {
        SetBusy(false);
        if (read != reads) return;
        if (!answer) ErrMsg->text = Form::Reason(answer);
        show(node);
    };
    services::Get().database->Read(path, {this, answered});
}

void EventCreatorSetup::Update(const std::string& path, Value::Members values, const Ref<Entity>& owner, std::function<void()> done) {
    SetBusy(true);
    const auto answered = [this, owner, done = std::move(done)](const Answer& answer) {
        SetBusy(false);
        if (!answer) ErrMsg->text = Form::Reason(answer);
        else if (owner) done();
    };
    services::Get().database->Update(path, std::move(values), {this, answered});
}

void EventCreatorSetup::Attempt(const std::function<void()>& action) { ErrMsg->text = Form::MistakeOf(action); }

std::string EventCreatorSetup::EventKey() const { return std::string(KEY_PREFIX) + Form::Key(EventName->text, "The event's name"); }
std::string EventCreatorSetup::PoolsPath() { return FirebaseUtility::GetEditorPath() + "PickUpPool"; }

std::string EventCreatorSetup::EventPath() const {
    if (EventKey() != shownKey) throw Form::Mistake("Upload the event first, or choose it in the list");
    return PathOfEvent(shownKey);
}

EventDates EventCreatorSetup::Dates() const {
    const DateTime start = StartDate->Read("The start");
    return {start, EndDate->Read("The end")};
}

// --- Loading an event ---

void EventCreatorSetup::ResetDropdown() {
    iapCode_product.clear();
    EventSelectorDrop->options.clear();
    Read(FirebaseUtility::GetEditorPath() + "ActiveEvents", [this](const Snapshot& listed) {
        const std::vector<Snapshot> events = listed.Children();
        Log::Info("active event count:: " + ToText(events.size()));
        EventSelectorDrop->options = {Format("-No Event Selected- ({0} found)", events.size())};
        for (const Snapshot& event : events) EventSelectorDrop->options.push_back(event.Key());
        EventSelectorDrop->SelectQuietly(0);
    });
}

void EventCreatorSetup::ChooseEvent(int position) {
    if (position == 0) return;
    const std::string path = PathOfEvent(EventSelectorDrop->options.at(static_cast<std::size_t>(position)));
    Log::Info("Path is " + path + ", now load the info and setup event preview");
    ClearForm();
    Read(path, [this](const Snapshot& event) {
        if (event.Exists()) ShowEvent(event);
        else ErrMsg->text = "Couldn't load event!";
    });
}

// Nothing of the event before may be written into this one.
void EventCreatorSetup::ClearForm() {
    ErrMsg->text = EventName->text = "";
    for (const Ref<TextField>& input : ShopUiInput) input->text.clear();
    for (const Ref<Toggle>& toggle : ShopUiToggle) toggle->SetOn(false);
    placesOnPage.clear();
    ClearAreas();
}

void EventCreatorSetup::ClearAreas() {
    shownKey.clear();
    EventInfo->text.clear();
    ProductArea->DestroyChildren();
    SeeProducts();
}

void EventCreatorSetup::ShowEvent(const Snapshot& event) {
    shownKey = event.Key();
    for (const auto& [field, input] : {std::pair{"StartDate", StartDate}, {"EndDate", EndDate}, {"RedeemEndDate", RedeemEndDate}})
        if (const std::optional<DateTime> date = DateTime::Parse(event.Child(field).Text())) input->Show(*date);
    if (const std::string key = event.Child("EventKey").Text(); key.starts_with(KEY_PREFIX))
        EventName->text = key.substr(KEY_PREFIX.size());
    ShowShopUIs(event.Child("ShopUIs"));
    ShowProducts(event);

    const std::size_t tokenItems = event.Child("EventMPProducts").Children().size();
    HasEventMp->SetOn(tokenItems > 0 || event.Child("RedeemEndDate").Exists());
    if (tokenItems > 0) EventInfo->text += Format("EventMPProducts: <color=#FFE50B>{0} items</color>\n\n", tokenItems);
    if (!event.Child("UnlockDungeonKey").Exists()) return;
    EventInfo->text += "UnlockDungeon:\n<color=#FFE50B>" + event.Child("UnlockDungeonKey").Text() + "</color>";
    for (const Snapshot& difficulty : event.Child("UnlockDungeonDifficulties").Children())
        EventInfo->text += " (Lv" + difficulty.Text() + ")\n\n";
}

void EventCreatorSetup::ShowShopUIs(const Snapshot& elements) {
    for (const Snapshot& element : elements.Children()) {
        const auto index = static_cast<std::size_t>(ParseInt(element.Key()).value_or(-1));
        if (index >= ShopUiInput.size()) {
            Log::Error("too many shop UIs found, couldn't display: " + element.Key());
        } else if (!element.Child("keyString").Exists() || !element.Child("targetParent").Exists()) {
            Log::Error(element.Key() + " in ShopUIs is missing some info");
        } else {
            ShopUiInput[index]->text = element.Child("keyString").Text();
            const int parent = ParseInt(element.Child("targetParent").Text()).value_or(1);
            ShopUiToggle[index]->SetOn(parent != 0);
            if (parent != 0) placesOnPage[ShopUiInput[index]->text] = parent;
        }
    }
}

void EventCreatorSetup::ShowProducts(const Snapshot& event) {
    constexpr int FIRST_ROWS = 4;
    const std::vector<Snapshot> products = event.Child("Products").Children();
    if (products.empty()) {
        for (int row = 0; row < FIRST_ROWS; ++row) GenerateProductItems({}, row, /*isNew=*/true, /*isLast=*/row + 1 == FIRST_ROWS);
        EventInfo->text = "No Products Found\n\n";
        return;
    }
    EventInfo->text = "Products: \n<color=#FFE50B>";
    int row = -1;
    for (const Snapshot& product : products) {
        row = ParseInt(product.Key()).value_or(row + 1);  // its own number, or a row would write over another product
        ShowProduct(event.Key(), product, row, /*isLast=*/&product == &products.back());
    }
    GenerateProductItems({}, row + 1, /*isNew=*/true, /*isLast=*/false);
    EventInfo->text += "</color>\n";
}

void EventCreatorSetup::ShowProduct(const std::string& eventKey, const Snapshot& product, int row, bool isLast) {
    const std::optional<int> number = ParseInt(product.Child("productEnum").Text());
    if (!number) return;
    const auto key = static_cast<ProductKey>(*number);
    const std::string tag = eventKey + " #" + product.Key();
    EventInfo->text += NameOf(key) + "\n";
    Log::Info("testing doubleiap at " + tag);
    if (const std::string& user = iapCode_product.emplace(key, tag).first->second; user != tag)
        ErrMsg->text = Format("<color=red>Double IAP</color> at #{0}: {1} ({2})", product.Key(), NameOf(key), user);
    IAPManager::BundleContents[key] = ContentsOf(product);
    GenerateProductItems(key, row, /*isNew=*/false, isLast);
}

void EventCreatorSetup::GenerateProductItems(ProductKey prodKey, int counter, bool isNew, bool isLast) {
    const Ref<EventProductSetupView> row = Instantiate(productTemplate, ProductArea);
    row->object->name = isNew ? "genProd_new" : "genProd_" + ToText(counter);
    row->GenerateBundleCard(prodKey, counter, isLast, isNew);
}

// --- Writing it ---

void EventCreatorSetup::Upload() {
    Attempt([this] {
        EventForm form{EventKey(), Dates(), HasEventMp->IsOn()};
        for (std::size_t i = 0; i < ShopUiInput.size(); ++i) {
            const std::string& key = ShopUiInput[i]->text;
            const int place = placesOnPage.contains(key) ? placesOnPage.at(key) : 1;
            if (!Form::IsBlank(key)) form.shopUIs.push_back({key, ShopUiToggle[i]->IsOn() ? place : 0});
        }
        // Written over unseen, it would lose its token store.
        if (form.key != shownKey && std::ranges::count(EventSelectorDrop->options, form.key) > 0)
            throw Form::Mistake(form.key + " exists: choose it in the list");
        Update(PathOfEvent(form.key), form.Values(), this, [this, key = form.key] { ListEvent(key); });
        if (!form.hasTokenStore) return;
        Log::Info("redeem end is now " + form.RedeemEnd().ToText());
        RedeemEndDate->Show(form.RedeemEnd());
    });
}

void EventCreatorSetup::ListEvent(const std::string& key) {
    if (key != shownKey) ClearAreas();
    shownKey = key;
    Update(FirebaseUtility::GetEditorPath() + "ActiveEvents", {{key, 1}});
    if (!EventSelectorDrop->options.empty() && std::ranges::count(EventSelectorDrop->options, key) == 0) {
        Log::Info("eventselector did not contain " + key + ", so add now");
        EventSelectorDrop->options.push_back(key);
    }
    if (ProductArea->ChildCount() > 0) return;
    GenerateProductItems({}, 0, /*isNew=*/true, /*isLast=*/false);
    EventInfo->text = "Uploaded " + key + ". It has no products yet.";
}

// --- Areas ---

void EventCreatorSetup::ShowArea(const Ref<Object>& shown) {
    for (const auto& [area, button] : {std::pair{ProductArea, ButtSeeProduct}, {MPArea, ButtSeeMPProd}, {PoolArea, ButtSeePickUpPool}}) {
        area->SetActive(area == shown);
        button->interactable = area != shown;
    }
}

void EventCreatorSetup::SeeProducts() { ShowArea(ProductArea); }

void EventCreatorSetup::SeeTokenItems() {
    Attempt([this] {
        Read(EventPath() + "/EventMPProducts", [this](const Snapshot& items) { ShowTokenItems(items); });
        MPArea->DestroyChildren();
        ShowArea(MPArea);
    });
}

void EventCreatorSetup::ShowTokenItems(const Snapshot& node) {
    if (!ErrMsg->text.empty()) return;  // unread, they would be written over
    const std::vector<Snapshot> items = node.Children();
    int key = -1;
    for (const Snapshot& item : items) {
        key = ParseInt(item.Key()).value_or(key + 1);
        Instantiate(tokenItemTemplate, MPArea)->InitMPProduct(item, key, /*isLast=*/&item == &items.back());
    }
    Instantiate(tokenItemTemplate, MPArea)->InitMPProduct({}, key + 1, /*isLast=*/true);
}

void EventCreatorSetup::SeePools() {
    PoolList->DestroyChildren();
    ShowArea(PoolArea);
    Read(PoolsPath(), [this](const Snapshot& pools) {
        for (const Snapshot& pool : pools.Children()) Instantiate(poolTemplate, PoolList)->InitPickUpItem(pool);
    });
}

void EventCreatorSetup::UpdateAllPoolDates() {
    for (const Ref<PickUpPoolBox>& box : PoolList->GetComponentsInChildren<PickUpPoolBox>()) box->UpdatePickUpItemDate();
}

void EventCreatorSetup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(EventSelectorDrop, EventName, EventInfo, ErrMsg, StartDate, EndDate, RedeemEndDate, HasEventMp, ShopUiInput, ShopUiToggle,
           LoadingItem);
    FIELDS(ButtSeeProduct, ButtSeeMPProd, ButtSeePickUpPool, ProductArea, MPArea, PoolArea, PoolList, productTemplate, tokenItemTemplate,
           poolTemplate);
    CALLS(ResetDropdown, ChooseEvent, Upload, SeeProducts, SeeTokenItems, SeePools, UpdateAllPoolDates);
}

}  // namespace game
