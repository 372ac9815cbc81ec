/*
 * Shows the seasons stored below one database node, and lets an operator switch between them or
 * begin another in memory. SetUpEventVersionCodeData loads the map of seasons and enables the edit
 * button, and ShowSeason draws the one that currEventVersionCode names. The pop-up lists the
 * seasons as cells; a click on a cell or a newly created code leads to ChangeEventVersionCode,
 * which redraws the screen and closes the pop-up. Product cells spread the contents of a product
 * over coin, gem and item entries.
 */
#include "game/tools/settings/EventSetUpManager.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/tools/operator/Form.h"
#include "services/Services.h"

namespace game {

REGISTER(EventSetUpManager);
REGISTER(EventSetUpVersionCodeCell);
REGISTER(EventSetUpIAPProductCell);

void EventSetUpManager::SetUpEventVersionCodeData() {
    // Starts from the game's own event type, which need not be among the loaded seasons;
    // ShowSeason copes with that.
    currEventVersionCode = FirebaseUtility::EVENT_TYPE;
    const auto take = [this](const services::Answer&, const services::Snapshot& seasons) {
        if (!seasons.Exists()) {
            CurrEventVersionCodeText->text = "ERROR";
            return;
        }
        // Seasons are put in by key and the map is not cleared, so a second load replaces those of
        // the same key and keeps one that was created here.
        for (const services::Snapshot& season : seasons.Children()) gameSettingEvents[season.Key()] = GameSettingEvent::Read(season);
        EditEventVersionCodeBtn->interactable = true;
        ShowSeason();
    };
    services::Get().database->Read("GameSetting/Editor", {this, take});
}

void EventSetUpManager::ShowSeason() {
    // The code is shown either way, in white if its season is loaded and in red if not. The early
    // return below also keeps `at` from being asked for a missing key.
    const bool isThere = gameSettingEvents.contains(currEventVersionCode);
    CurrEventVersionCodeText->text = currEventVersionCode;
    CurrEventVersionCodeText->color = isThere ? glm::vec4(1) : glm::vec4(1, 0, 0, 1);
    EventContainer->DestroyChildren();
    if (!isThere) return;
    const GameSettingEvent& season = gameSettingEvents.at(currEventVersionCode);
    // Periods covers all four kinds of record, while the products further down come from the
    // Events alone, so a season can show dates and no product.
    for (const GameSettingEvent::Period& period : season.Periods())
        Instantiate(recordTemplate, EventContainer)->text =
            period.key + ": " + period.start.Format("yyyy-MM-dd") + " - " + period.end.Format("yyyy-MM-dd");
    for (const auto& [key, event] : season.Events)
        for (const LimitIAPProduct& product : event->Products) Instantiate(productTemplate, EventContainer)->Init(product);
}

void EventSetUpManager::EditEventVersionCodeOnClick() {
    EditEventVersionCodePopUp->SetActive(true);
    problem->text.clear();
    // The list is rebuilt at each opening, which brings in seasons created since and marks the
    // current one anew.
    EventVersionCodeListContainer->DestroyChildren();
    for (const auto& [code, season] : gameSettingEvents)
        Instantiate(codeTemplate, EventVersionCodeListContainer)->Init(code, season, code == currEventVersionCode);
}

void EventSetUpManager::CreateNewEventVersionCode() {
    // `typed` refers to the field's text, while `code` is a new string without the spaces: "Summer
    // 1" becomes "Summer1". The checks use `code`, so a text of spaces alone counts as empty, and
    // two spellings that differ only in spaces are the same season.
    const std::string &typed = NewEventVersionCodeInputField->text, code = ReplaceAll(typed, " ", "");
    if (code.empty() || gameSettingEvents.contains(code)) {
        problem->text = code.empty() ? "Please input the new event code" : "Event version code: " + typed + " exists!";
        return Log::Error(problem->text);
    }
    // The new season begins with those records of the current one that are still running or yet to
    // start. If the current code has no season, the empty default is used and the new one starts
    // without records. It is put into the map here and not sent to the database.
    const GameSettingEvent rest = gameSettingEvents.Get(currEventVersionCode, {}).NotEndedAt(DateTime::UtcNow());
    gameSettingEvents[code] = rest;
    ChangeEventVersionCode(code);
}

// The code must be set before ShowSeason, which reads it. `code` may refer to the key of the
// clicked cell; that cell lives on, because ClosePopUp only hides the pop-up and the list is
// cleared at its next opening.
void EventSetUpManager::ChangeEventVersionCode(const std::string& code) {
    currEventVersionCode = code;
    ShowSeason();
    ClosePopUp();
}

void EventSetUpManager::ClosePopUp() { EditEventVersionCodePopUp->SetActive(false); }

void EventSetUpManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CurrEventVersionCodeText, problem, EditEventVersionCodeBtn, EditEventVersionCodePopUp, EventVersionCodeListContainer,
           EventContainer, NewEventVersionCodeInputField, codeTemplate, recordTemplate, productTemplate);
    CALLS(SetUpEventVersionCodeData, EditEventVersionCodeOnClick, CreateNewEventVersionCode, ClosePopUp);
}

// --- Its cells ---

void EventSetUpVersionCodeCell::Init(const std::string& code, const GameSettingEvent& gse, bool isUsing) {
    object->name = key = CodeText->text = code;
    DateText->text = gse.DateRange();
    CellBG->color = isUsing ? glm::vec4(0, 0.8f, 0.25f, 1) : glm::vec4(0, 0.55f, 1, 1);
}

// Finds the manager by going up the tree of objects, so the cell has to sit somewhere below one.
void EventSetUpVersionCodeCell::CellOnClick() { GetComponentInParent<EventSetUpManager>()->ChangeEventVersionCode(key); }

void EventSetUpVersionCodeCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CodeText, DateText, CellBG);
    CALLS(CellOnClick);
}

void EventSetUpIAPProductCell::Init(const LimitIAPProduct& product) {
    ProductKeyText->text = NameOf(product.productEnum);
    LimitCountText->text = ToText(product.purchaseLimit);
    // An entry of the contents can be null, and is passed over.
    for (const auto& content : product.contents)
        if (content) ShowContent(*content);
}

// firstValue is an amount for coins and gems, but an ID for equipment, minions and heroes, where
// the name is looked up and shown after it. A type without a branch of its own falls to the last
// line, which shows the type's name and borrows the first icon.
void EventSetUpIAPProductCell::ShowContent(const BundleContent& content) {
    using enum BundleContent::ContentType;
    const int value = content.firstValue;
    if (content.contentType == Coin) CoinText->text = PlayerSaveDataManager::LongToShortString(value);
    else if (content.contentType == Gem) GemText->text = ToText(value);
    else if (content.contentType == Equipment) AddItem(0, Format("{0}: {1}", value, Form::EquipmentName(value)));
    else if (content.contentType == Minion) AddItem(1, Format("{0}: {1}", value, Form::MinionName(value)));
    else if (content.contentType == Pose) AddItem(2, "Pose: " + ToText(value));
    else if (content.contentType == Hero) AddItem(3, Format("{0}: {1}", value, Form::HeroName(value)));
    else AddItem(0, Format("{0}: {1}", NameOf(content.contentType), value));
}

// `icon` counts from 0 in the order of ItemCellIconSprites; `at` throws if the list is too short.
// The template must have children named "icon" and "label".
void EventSetUpIAPProductCell::AddItem(std::size_t icon, const std::string& label) {
    const Ref<Object> item = Instantiate(itemTemplate, object);
    item->Child("icon")->GetComponent<Image>()->picture = ItemCellIconSprites.at(icon);
    item->Child("label")->GetComponent<Text>()->text = label;
}

void EventSetUpIAPProductCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ProductKeyText, GemText, CoinText, LimitCountText, itemTemplate, ItemCellIconSprites);
}

}  // namespace game
