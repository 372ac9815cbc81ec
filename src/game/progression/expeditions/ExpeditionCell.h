#pragma once

#include "game/Prelude.h"

namespace game {

class ExpeditionItemIcon;
class ExpeditionScriptableObject;
struct Expedition;

// One expedition on the screen: it waits for its team, counts down, or can be claimed.
class ExpeditionCell : public Component {
public:
    static constexpr int GEM_TO_BUY_UNIT = 1000;
    enum Look { COMPLETED, RUNNING, WAITING };

    Ref<Text> TitleText;
    Ref<Text> CountDownText;
    Ref<Text> StaminaUseText;  // its parent is all that shows the cost
    std::vector<Ref<ExpeditionItemIcon>> RewardItems;
    std::vector<Ref<Object>> CountDownProgressObj;  // running, finished
    std::vector<Ref<Object>> CardButtonsContainer;  // by Look

    // --- The panel that opens under it ---
    Ref<ClipPlayer> SelectMemberCell;
    Ref<Object> requirementBasic, requirementBonus;  // the first line of each is copied for the others; their parents hold the headings
    Ref<Object> NoWishesSign;
    std::vector<Ref<ExpeditionItemIcon>> memberIcons;
    Ref<Button> btn_autoArrange, btn_start;

    // --- Covers it while no team is free ---
    Ref<Object> LockedObj;  // its children: the offer, and what it says when nothing is left to buy
    Ref<Button> btn_buyByPass, btn_buyByGem;

    std::shared_ptr<Expedition> expedition;
    std::shared_ptr<ExpeditionScriptableObject> expeditionData;
    std::vector<int> fullfilledRequirements, fullfilledBonus;  // members who have each tag
    bool showFastDone = false;                                 // the screen's shared box is open for this row

    // --- Showing ---
    void Init(const std::shared_ptr<Expedition>& e);
    void Show(const std::shared_ptr<Expedition>& e, const std::shared_ptr<ExpeditionScriptableObject>& data);  // all but the title
    void ShowMembers();
    void RefreshRequirements();
    void ShowRequirements();  // as the counts stand
    void InitEmpty(bool broughtGemUnit, bool broughtPassUnit);
    void ShowPanel(bool open);
    void ReadClock();
    void UpdateTime(float deltatime);              // nothing unless it runs
    static std::string TimeSpanText(int seconds);  // "04:00:00", "1.04:00:00"

    // --- Its controls ---
    void CellOnClick();
    void ChooseMember(int slot);
    void AutoArrange();
    void StartExpedition();
    void FinishExpedition();
    void FastDone();
    void HideFastDonePopUp();
    void BuyUnitByGem();
    void BuyUnitByPass();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void ShowRewards();
    void ShowTime();
    Routine SelectMemberCellDisplayer();
    Routine ScrollToCellAfter(float duration);

    bool CanStart();
    void Depart();
    void PayForFastDone(int price);
    void PayForTeam();

    Look look = WAITING;
    double requireSecond = 0;  // left while it runs, its whole length before
    int shownSecond = -1;
    bool isPanelOpen = false;
    Routine panelMotion;
};

}  // namespace game
