#pragma once

#include "engine/motion/Tween.h"
#include "game/progression/missions/Mission.h"

namespace game {

class MissionCell;

// The missions' three pages and their badge. It also grants gems, coins and experience for others, with their motions in the title's bar.
class MissionViewController : public Component {
public:
    enum Page { DAILY_PAGE, ACHIEVEMENT_PAGE, EVENT_PAGE };
    static inline Ref<MissionViewController> instance;

    std::string missionCellRef;  // key of the template below, which the title loads as it starts
    Ref<Object> missionCellTemplate;
    Ref<Text> currPageTitleText;
    std::vector<Ref<Toggle>> pageTabs;
    std::vector<Ref<Object>> missionCellContainers;  // by page
    Ref<ScrollView> missionContent;
    Ref<Object> emptyMission;
    Ref<Text> emptyText;
    Ref<Object> notiIcon;  // on its side button: a reward waits
    Ref<Text> notiCountText;
    Ref<Image> playerExpBarImage;
    Ref<ClipPlayer> playerExpBarAnimation, diamondAnimation, coinAnimation;

    void Init();
    void RefreshPage();  // as it is shown
    void TurnPage(int toPage);
    void RedeemAll();
    void Redeem(Mission& mission);
    void RefreshType(Mission::MissionType type);
    void RefreshNotiCount();
    void RefreshAllCell();
    void RefreshCellText();

    // --- Granted and saved within the call ---
    void RedeemGetDiamond(int amount);
    void RedeemGetCoin(int amount);
    void RedeemGetPlayerExp(int amount);

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    static Page PageOf(const Mission& mission);
    Routine LoadTemplate();
    void InitCells();
    void GenerateDueCells(Mission::MissionType type);
    void GenerateCell(const std::shared_ptr<Mission>& mission);
    void SortCells();
    void ShowEmptySign();
    std::vector<std::shared_ptr<Mission>> ReadyOnPage() const;
    Routine ShowExpGain(int fromLevel);

    std::vector<Ref<MissionCell>> cells;  // none until it is first shown
    int currentPage = DAILY_PAGE;
    Routine expGain, templateLoad;
    Tween expFill;
};

}  // namespace game
