#include "game/tools/events/EventChange.h"

#include "engine/text/Texts.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/events/records/LimitEvent.h"
#include "game/tools/events/EventForms.h"
#include "game/tools/operator/Form.h"
#include "services/Services.h"

namespace game {

using services::Snapshot;

namespace {
constexpr std::string_view SETTINGS = "GameSetting";  // above the live events and the editors' tree

std::string BelowSettings(const std::string& path) { return path.substr(SETTINGS.size() + 1); }

// A list of the tree becomes a map, as the path may name any number. Null removes.
void Put(Value& node, std::string_view path, const Value& value) {
    if (!node.IsObject()) {
        Value map = Value::EmptyObject();
        for (const Snapshot& item : Snapshot("", node).Children()) map.Set(item.Key(), item.Get());
        node = std::move(map);
    }
    const std::size_t end = path.find('/');
    const std::string_view name = path.substr(0, end);
    Value below = end == path.npos ? value : node[name];
    if (end != path.npos) Put(below, path.substr(end + 1), value);
    if (below.IsNull()) node.Remove(name);
    else node.Set(name, std::move(below));
}

std::vector<Snapshot> ItemsOf(const Value& event, const char* list) { return Snapshot("", event).Child(list).Children(); }

std::string ProductName(const Snapshot& product) {
    return NameOf(static_cast<ProductKey>(ParseInt(product.Child("productEnum").Text()).value_or(0)));
}

struct Span {
    DateTime start, end;

    Span(const Value& event, const char* endField) : start(DateOf(event, "StartDate")), end(DateOf(event, endField)) {}
    bool Overlaps(const Span& other) const { return start < other.end && other.start < end; }
    bool Holds(const DateTime& moment) const { return start <= moment && moment < end; }

private:
    static DateTime DateOf(const Value& event, const char* field) { return DateTime::Parse(event[field].ToText()).value_or(DateTime()); }
};

// Also before its first item is there.
bool HasTokenStore(const Value& event) {
    const std::vector<Snapshot> items = ItemsOf(event, "EventMPProducts");
    const auto costsTokens = [](const Snapshot& item) {
        return item.Child("mpType").Text() == ToText(static_cast<int>(MPStoreProduct::MPType::Event));
    };
    return !event["RedeemEndDate"].IsNull() && (items.empty() || std::ranges::any_of(items, costsTokens));
}

// What `after` lacks of `before`, told for a question.
void TellDeleted(const Value& before, const Value& after, EventChange::Refusal& refusal) {
    const auto tell = [&](const std::string& what) { refusal.deletes += (refusal.deletes.empty() ? "" : ", ") + what; };
    for (const Snapshot& product : ItemsOf(before, "Products"))
        if (!Snapshot("", after).Child("Products/" + product.Key()).Exists()) tell("the product " + ProductName(product));
    const int left = static_cast<int>(ItemsOf(after, "EventMPProducts").size());
    const int items = static_cast<int>(ItemsOf(before, "EventMPProducts").size()) - left;
    if (items > 0) tell(Format(items == 1 ? "an item of the token store" : "{0} items of the token store", items));
    // The tokens stay while any event has a store. New dates may close this one, too.
    const auto isOpen = [now = DateTime::UtcNow()](const Value& event) { return Span(event, "RedeemEndDate").Holds(now); };
    if (left == 0 ? items > 0 : isOpen(before) && !isOpen(after)) tell("all use of players' tokens");
}
}  // namespace

void EventChange::Send(const services::Reply<std::shared_ptr<const Refusal>>& reply) const {
    const auto refusal = std::make_shared<Refusal>();
    const auto change = [refusal, self = *this](const Value& stored) -> std::optional<Value> {
        *refusal = {};
        Value settings = stored;
        try {
            self.Apply(settings, *refusal);
        } catch (const std::exception& error) {
            refusal->mistake = error.what();
        }
        if (!refusal->mistake.empty() || self.MustAsk(*refusal)) return std::nullopt;
        return settings;
    };
    services::Get().database->Transact(std::string(SETTINGS), change,
                                       [reply, refusal](const services::Answer& answer, const Snapshot&) { reply(answer, refusal); });
}

void EventChange::Apply(Value& settings, Refusal& refusal) const {
    const std::string path = BelowSettings(FirebaseUtility::GetEventKey()), editorsPath = BelowSettings(FirebaseUtility::GetEditorPath());
    const Value before = Snapshot("", settings).Child(path + "/" + key).Get();
    if (isNew && !before.IsNull()) throw Form::Mistake(key + " exists: choose it in the list");
    if (!isNew && before.IsNull()) throw Form::Mistake(key + " isn't there any more");
    if (!adds.empty() && Snapshot("", before).Child(adds).Exists())
        throw Form::Mistake(Format("Somebody has added that one meanwhile: choose {0} in the list again", key));
    Value event = before;
    for (const auto& [field, value] : values) Put(event, field, value);
    constexpr std::size_t SHOWN = 4;  // cells of the shop's pieces
    if (adds.starts_with("Products/") && ItemsOf(event, "Products").size() > SHOWN)
        throw Form::Mistake("The shop shows four products of an event, and this would be the fifth");
    // With items and without this date the game would take it as ended.
    if (!ItemsOf(event, "EventMPProducts").empty() && event["RedeemEndDate"].IsNull())
        event.Set("RedeemEndDate", EventForm{.dates = {DateTime(), Span(event, "EndDate").end}}.RedeemEnd().ToText());
    TellDeleted(before, event, refusal);
    Put(settings, path + "/" + key, event);
    CheckAgainstOthers(Snapshot("", settings).Child(path).Get());
    Put(settings, editorsPath + "ActiveEvents/" + key, 1);
    for (const auto& [field, value] : editorsValues) Put(settings, editorsPath + field, value);
}

void EventChange::CheckAgainstOthers(const Value& events) const {
    const Value& event = events[key];
    // The game tells kinds of events by words that they hold.
    const Span span(event, "EndDate");
    if (!std::dynamic_pointer_cast<LimitEvent>(FirebaseUtility::EventBaseDataHandle(event.ToJson(), span.start)))
        throw Form::Mistake("The game would take " + key + " for another kind of event: give it another name");

    for (const auto& [name, other] : events.Fields()) {
        if (name == key) continue;
        // Runs drop the tokens of one store.
        if (HasTokenStore(event) && HasTokenStore(other) && Span(event, "RedeemEndDate").Overlaps(Span(other, "RedeemEndDate")))
            throw Form::Mistake(Format("{0} has a token store until {1}, and only one can drop tokens at a time", name,
                                       Span(other, "RedeemEndDate").end.Format("yyyy-MM-dd")));
        if (!span.Overlaps(Span(other, "EndDate"))) continue;
        for (const Snapshot& theirs : ItemsOf(other, "Products"))
            for (const Snapshot& own : ItemsOf(event, "Products"))
                if (ProductName(own) == ProductName(theirs))
                    throw Form::Mistake(Format("{0} sells {1} at the same time", name, ProductName(own)));
    }
}

}  // namespace game
