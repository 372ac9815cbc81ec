#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class LevelInfoData;

// What there is to know of an act: on one page its story and loot, on the other its enemies.
class WorldMapInfoViewController : public PopUpViewBase {
public:
    static constexpr const char* PANEL_BTN_ANIM_NAME = "InfoPageTabs_Enable_anim";

    Ref<Text> TitleText;
    std::vector<Ref<ClipPlayer>> PanelBtnAnims;  // this and the next two by page
    std::vector<Ref<Object>> PanelViewObjects;
    std::vector<Ref<Object>> UnseenDataObjects;
    Ref<Text> LevelNameText;
    Ref<Text> LevelDescriptionText;
    Ref<Image> LevelNameBannerImage;
    Ref<Object> LootCardContainer;
    Ref<Object> NoLootNote;
    Ref<Object> EnemyDataContainer;

    void Init(int level, bool isDisplayingLoot);
    void SwitchPanel(int index);
    void ClosePopUpView() { ClosePopUp(); }

    void Describe(Fields& f) override;

private:
    using PopUpViewBase::Init;
    void ShowCards(const LevelInfoData& act);

    int currPanelIndex = 0;
};

}  // namespace game
