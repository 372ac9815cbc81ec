#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/tools/events/EventChange.h"
#include "game/tools/events/EventForms.h"

namespace services {
class Snapshot;
}

namespace game {

class DateInput;
class EventProductSetupView;
class PickUpPoolBox;
class SubBox;
class TokenItemBox;

// The operator's editor of a sales event of the live settings, with its products, its token store and the pick-up pools.
class EventCreatorSetup : public Component {
public:
    Ref<Dropdown> EventSelectorDrop;
    Ref<TextField> EventName;  // without "Event_"
    Ref<Text> EventInfo, ErrMsg;
    Ref<DateInput> StartDate, EndDate, RedeemEndDate;
    Ref<Toggle> HasEventMp;
    std::vector<Ref<TextField>> ShopUiInput;
    std::vector<Ref<Toggle>> ShopUiToggle;  // on: on the shop's page; off: among the event buttons
    Ref<Object> LoadingItem;
    Ref<SubBox> question;
    Ref<Text> questionText;
    Ref<Button> ButtSeeProduct, ButtSeeMPProd, ButtSeePickUpPool;
    Ref<Object> ProductArea, MPArea, PoolArea, PoolList;
    Ref<EventProductSetupView> productTemplate;
    Ref<TokenItemBox> tokenItemTemplate;
    Ref<PickUpPoolBox> poolTemplate;
    std::map<ProductKey, std::string> iapCode_product;  // the product of a loaded event that uses the key

    // --- For its rows and boxes ---
    void Attempt(const std::function<void()>& action);  // shows its Form::Mistake
    const std::string& ShownEvent() const;              // its key; this and the next throw one
    EventDates Dates() const;
    static std::string PoolsPath();
    // Shows a failure. `done` comes after a success, unless `owner` has gone.
    void Update(const std::string& path, Value::Members values, const Ref<Entity>& owner = nullptr, std::function<void()> done = {});
    // The same for an event. It asks first when something would be deleted.
    void Change(const EventChange& change, const Ref<Entity>& owner = nullptr, std::function<void()> done = {});
    void ShowProductsAnew();  // as the server has them
    void OfferTokenItem();    // an empty box for the next one

    void ResetDropdown();
    void GenerateProductItems(ProductKey prodKey, int counter, bool isNew, bool isLast);
    void Describe(Fields& f) override;

private:
    // Only the latest one of an area is answered, and none after a failure, which is shown.
    enum class Area { Event, TokenItems, Pools };
    void Read(Area area, const std::string& path, std::function<void(const services::Snapshot&)> show);
    void SetBusy(bool isBusy);
    std::string EventKey() const;

    void ChooseEvent(int position);
    void ClearForm();
    void ClearAreas();
    void ShowEvent(const services::Snapshot& event);
    void ShowShopUIs(const services::Snapshot& elements);
    void ShowProducts(const services::Snapshot& event);
    void ShowProduct(const std::string& eventKey, const services::Snapshot& product, int row, bool isLast);

    void Upload();
    void Uploaded(const EventForm& form);
    void Confirm();

    void ShowArea(const Ref<Object>& area);
    void SeeProducts();
    void SeeTokenItems();
    void ShowTokenItems(const services::Snapshot& items);
    void SeePools();
    void UpdateAllPoolDates();

    std::string shownKey;                     // of the event that was loaded or uploaded last: the rows and boxes are its own
    std::map<std::string, int> placesOnPage;  // of the loaded event's shop elements: a switch can't show them
    std::function<void()> confirmed;          // what the question is about
    std::map<Area, int> reads;
    int requestsUnderWay = 0;
};

}  // namespace game
