#include "game/tools/events/EventCreatorSetup.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/rewards/BundleContent.h"
#include "game/shell/screens/SubBox.h"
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

void EventCreatorSetup::Read(Area area, const std::string& path, std::function<void(const Snapshot&)> show) {
    SetBusy(true);
    const auto answered = [this, area, show = std::move(show), read = ++reads[area]](const Answer& answer, const Snapshot& node) {
        SetBusy(false);
        if (read != reads[area]) return;
        if (answer) show(node);
        else ErrMsg->text = Form::Reason(answer);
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

void EventCreatorSetup::Change(const EventChange& change, const Ref<Entity>& owner, std::function<void()> done) {
    SetBusy(true);
    const auto answered = [=, this](const Answer& answer, const std::shared_ptr<const EventChange::Refusal>& refusal) {
        SetBusy(false);
        if (answer) {
            if (done && owner) done();
        } else if (!refusal->mistake.empty()) {
            ErrMsg->text = refusal->mistake;
            ResetDropdown();  // the event may be new there, or has to be chosen once more
        } else if (change.MustAsk(*refusal)) {
            if (question->IsShown()) return;  // a second press: the text must not change under the finger
            questionText->text = Format("This deletes from {0}: {1}.", change.key, refusal->deletes);
            confirmed = [=, this] {
                EventChange agreed = change;
                agreed.mayDelete = refusal->deletes;
                Change(agreed, owner, done);
            };
            question->Show();
        } else {
            ErrMsg->text = Form::Reason(answer);
        }
    };
    change.Send({this, answered});
}

void EventCreatorSetup::Confirm() {
    question->Close();
    if (confirmed) std::exchange(confirmed, {})();
}

void EventCreatorSetup::Attempt(const std::function<void()>& action) { ErrMsg->text = Form::MistakeOf(action); }

std::string EventCreatorSetup::EventKey() const { return std::string(KEY_PREFIX) + Form::Key(EventName->text, "The event's name"); }
std::string EventCreatorSetup::PoolsPath() { return FirebaseUtility::GetEditorPath() + "PickUpPool"; }

const std::string& EventCreatorSetup::ShownEvent() const {
    if (EventKey() != shownKey) throw Form::Mistake("Upload the event first, or choose it in the list");
    return shownKey;
}

EventDates EventCreatorSetup::Dates() const {
    const DateTime start = StartDate->Read("The start");
    return {start, EndDate->Read("The end")};
}

// --- Loading an event ---

void EventCreatorSetup::ResetDropdown() {
    iapCode_product.clear();
    EventSelectorDrop->options.clear();
    const auto ask = [](const services::Reply<Snapshot>& reply) {
        services::Get().database->Read(FirebaseUtility::GetEditorPath() + "ActiveEvents", reply);
    };
    const auto show = [this](const Answer& answer, const Snapshot& listed) {
        const std::string failure = "The list of events isn't there yet: ";
        if (!answer) return void(ErrMsg->text = failure + Form::Reason(answer));
        if (ErrMsg->text.starts_with(failure)) ErrMsg->text.clear();
        const std::vector<Snapshot> events = listed.Children();
        Log::Info("active event count:: " + ToText(events.size()));
        EventSelectorDrop->options = {Format("-No Event Selected- ({0} found)", events.size())};
        for (const Snapshot& event : events) EventSelectorDrop->options.push_back(event.Key());
        EventSelectorDrop->SelectQuietly(0);
    };
    UntilKnown<Snapshot>(ask, {this, show});
}

void EventCreatorSetup::ChooseEvent(int position) {
    if (position == 0) return;
    const std::string path = PathOfEvent(EventSelectorDrop->options.at(static_cast<std::size_t>(position)));
    Log::Info("Path is " + path + ", now load the info and setup event preview");
    ClearForm();
    Read(Area::Event, path, [this](const Snapshot& event) {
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
    if (tokenItems > 0 && event.Child("Products").Children().empty()) SeeTokenItems();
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
    const std::vector<Snapshot> products = event.Child("Products").Children();
    EventInfo->text = products.empty() ? "No Products Found\n\n" : "Products: \n<color=#FFE50B>";
    int next = 0;  // the first free number
    for (const Snapshot& product : products) {
        const int number = ParseInt(product.Key()).value_or(-1);
        if (number == next) ++next;
        ShowProduct(event.Key(), product, number, /*isLast=*/&product == &products.back());
    }
    GenerateProductItems({}, next, /*isNew=*/true, /*isLast=*/false);
    if (!products.empty()) EventInfo->text += "</color>\n";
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
        form.shopUICount = static_cast<int>(ShopUiInput.size());
        for (std::size_t i = 0; i < ShopUiInput.size(); ++i) {
            const std::string& key = ShopUiInput[i]->text;
            const int place = placesOnPage.contains(key) ? placesOnPage.at(key) : 1;
            if (!Form::IsBlank(key)) form.shopUIs.push_back({key, ShopUiToggle[i]->IsOn() ? place : 0});
        }
        Change({.key = form.key, .values = form.Values(), .isNew = form.key != shownKey}, this, [this, form] { Uploaded(form); });
    });
}

void EventCreatorSetup::Uploaded(const EventForm& form) {
    if (form.hasTokenStore) {
        Log::Info("redeem end is now " + form.RedeemEnd().ToText());
        RedeemEndDate->Show(form.RedeemEnd());
    }
    if (!EventSelectorDrop->options.empty() && std::ranges::count(EventSelectorDrop->options, form.key) == 0) {
        Log::Info("eventselector did not contain " + form.key + ", so add now");
        EventSelectorDrop->options.push_back(form.key);
    }
    if (form.key == shownKey) return;
    ClearAreas();
    shownKey = form.key;
    GenerateProductItems({}, 0, /*isNew=*/true, /*isLast=*/false);
    EventInfo->text = "Uploaded " + form.key + ". It has no products yet.";
}

void EventCreatorSetup::ShowProductsAnew() {
    Read(Area::Event, PathOfEvent(shownKey), [this](const Snapshot& event) {
        ProductArea->DestroyChildren();
        ShowProducts(event);
    });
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
        Read(Area::TokenItems, PathOfEvent(ShownEvent()) + "/EventMPProducts", [this](const Snapshot& items) { ShowTokenItems(items); });
        MPArea->DestroyChildren();
        ShowArea(MPArea);
    });
}

void EventCreatorSetup::ShowTokenItems(const Snapshot& node) {
    const std::vector<Snapshot> items = node.Children();
    for (const Snapshot& item : items)
        Instantiate(tokenItemTemplate, MPArea)->InitMPProduct(item, ParseInt(item.Key()).value_or(-1), /*isLast=*/&item == &items.back());
    OfferTokenItem();
}

void EventCreatorSetup::OfferTokenItem() {
    int free = 0;
    while (MPArea->Child(ToText(free))) ++free;
    Instantiate(tokenItemTemplate, MPArea)->InitMPProduct({}, free, /*isLast=*/true);
}

void EventCreatorSetup::SeePools() {
    PoolList->DestroyChildren();
    ShowArea(PoolArea);
    Read(Area::Pools, PoolsPath(), [this](const Snapshot& pools) {
        for (const Snapshot& pool : pools.Children()) Instantiate(poolTemplate, PoolList)->InitPickUpItem(pool);
    });
}

void EventCreatorSetup::UpdateAllPoolDates() {
    for (const Ref<PickUpPoolBox>& box : PoolList->GetComponentsInChildren<PickUpPoolBox>()) box->UpdatePickUpItemDate();
}

void EventCreatorSetup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(EventSelectorDrop, EventName, EventInfo, ErrMsg, StartDate, EndDate, RedeemEndDate, HasEventMp, ShopUiInput, ShopUiToggle,
           LoadingItem, question, questionText);
    FIELDS(ButtSeeProduct, ButtSeeMPProd, ButtSeePickUpPool, ProductArea, MPArea, PoolArea, PoolList, productTemplate, tokenItemTemplate,
           poolTemplate);
    CALLS(ResetDropdown, ChooseEvent, Upload, Confirm, SeeProducts, SeeTokenItems, SeePools, UpdateAllPoolDates);
}

}  // namespace game
