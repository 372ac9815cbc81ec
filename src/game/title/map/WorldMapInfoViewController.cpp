#include "game/title/map/WorldMapInfoViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/title/map/TitleViewLevelProgressBar.h"
#include "game/title/map/WorldMapActCell.h"
#include "game/title/map/WorldMapLootCardCell.h"
#include "game/title/map/WorldMapViewController.h"

namespace game {

REGISTER(WorldMapInfoViewController);

void WorldMapInfoViewController::Init(int level, bool isDisplayingLoot) {
    Init();
    PanelBtnAnims.at(0)->Freeze(PANEL_BTN_ANIM_NAME, PanelBtnAnims[0]->Length(PANEL_BTN_ANIM_NAME));
    PanelBtnAnims.at(1)->Freeze(PANEL_BTN_ANIM_NAME, 0);

    const bool isDataUnseen = !isDisplayingLoot && level >= Save().latestSeenLevel;
    TitleText->text = TitleViewLevelProgressBar::LevelTitleTextString(level, /*forceEn=*/false);
    LevelNameText->SetTerm("Main_Landmark" + ToText(level));
    LevelDescriptionText->SetTerm(isDataUnseen ? "WorldMap_Unknown" : Format("Main_Landmark{0}_DES", level));
    LevelNameBannerImage->SetPicture("WorldMapActImage_Wide_" + ToText(level));
    for (const Ref<Object>& cover : UnseenDataObjects) cover->SetActive(isDataUnseen);
    if (!isDataUnseen) ShowCards(*MapLevelSetting::instance->levelInfos.at(level));
}

void WorldMapInfoViewController::ShowCards(const LevelInfoData& act) {
    if (const auto table = WorldMapActCell::DropTable(act))
        for (const SingleDropDataWithType& drop : table->GetDropMinionAndEquipmentList())
            WorldMapLootCardCell::GenerateBasicLootCard(drop, LootCardContainer);
    NoLootNote->SetActive(LootCardContainer->ChildCount() == 0);
    for (const std::shared_ptr<EnemyScriptData>& enemy : act.enemiesInLevel)
        Instantiate(WorldMapViewController::instance->lootCard, EnemyDataContainer)->Init(enemy);
}

void WorldMapInfoViewController::SwitchPanel(int index) {
    if (index == currPanelIndex) return;
    PanelBtnAnims.at(currPanelIndex)->PlayBackwards(PANEL_BTN_ANIM_NAME);
    PanelBtnAnims.at(index)->Play(PANEL_BTN_ANIM_NAME);
    ShowOnly(PanelViewObjects, index);
    currPanelIndex = index;
}

void WorldMapInfoViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(TitleText, PanelBtnAnims, PanelViewObjects, UnseenDataObjects, LevelNameText, LevelDescriptionText, LevelNameBannerImage,
           LootCardContainer, NoLootNote, EnemyDataContainer);
    CALLS(SwitchPanel, ClosePopUpView);
}

}  // namespace game
