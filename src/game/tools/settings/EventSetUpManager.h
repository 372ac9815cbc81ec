#pragma once

#include <string>

#include "game/tools/settings/GameSettingEvent.h"

namespace game {

struct BundleContent;
struct LimitIAPProduct;

// A line of the list of seasons.
class EventSetUpVersionCodeCell : public Component {
public:
    Ref<Text> CodeText, DateText;
    Ref<Image> CellBG;

    void Init(const std::string& code, const GameSettingEvent& gse, bool isUsing);
    void CellOnClick();
    void Describe(Fields& f) override;

private:
    std::string key;
};

// A product of an event, with what it holds.
class EventSetUpIAPProductCell : public Component {
public:
    Ref<Text> ProductKeyText, GemText, CoinText, LimitCountText;
    Ref<Object> itemTemplate;                                   // its children: an icon and a label
    std::vector<std::shared_ptr<Picture>> ItemCellIconSprites;  // equipment, minion, pose, hero

    void Init(const LimitIAPProduct& product);
    void Describe(Fields& f) override;

private:
    void ShowContent(const BundleContent& content);
    void AddItem(std::size_t icon, const std::string& label);
};

// Shows an operator the seasons of the editors' tree. It writes nothing.
class EventSetUpManager : public Component {
public:
    Ref<Text> CurrEventVersionCodeText, problem;
    Ref<Button> EditEventVersionCodeBtn;
    Ref<Object> EditEventVersionCodePopUp, EventVersionCodeListContainer, EventContainer;
    Ref<TextField> NewEventVersionCodeInputField;
    Ref<EventSetUpVersionCodeCell> codeTemplate;
    Ref<Text> recordTemplate;
    Ref<EventSetUpIAPProductCell> productTemplate;

    void SetUpEventVersionCodeData();
    void EditEventVersionCodeOnClick();
    void CreateNewEventVersionCode();
    void ChangeEventVersionCode(const std::string& code);
    void ClosePopUp();
    void Describe(Fields& f) override;

private:
    void ShowSeason();

    std::string currEventVersionCode;
    OrderedMap<std::string, GameSettingEvent> gameSettingEvents;
};

}  // namespace game
