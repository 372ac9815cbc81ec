#include "game/title/map/WorldMapActCell.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/parts/LongPressButton.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/title/map/LevelRewardDisplayController.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/map/TitleViewLevelProgressBar.h"
#include "game/title/map/WorldMapLootCardCell.h"
#include "game/title/map/WorldMapViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(WorldMapActCell);

std::shared_ptr<LevelDropRateScriptableObject> WorldMapActCell::DropTable(const LevelInfoData& act) {
    if (act.dropRateDatas.empty()) return nullptr;
    return act.dropRateDatas[std::clamp(MapLevelSetting::instance->displayingModeIndex, 0, static_cast<int>(act.dropRateDatas.size()) - 1)];
}

void WorldMapActCell::Init(const std::shared_ptr<LevelInfoData>& levelData) {
    constexpr float ZIGZAG = 60;  // units
    data = levelData;
    object->name = "Act" + ToText(data->levelno + 1);
    CellBoxObject->SetPosition({0, data->levelno % 2 == 0 ? ZIGZAG : -ZIGZAG});
    UpdateLockState();
    UpdateCellText();
    if (const auto& pictures = WorldMapViewController::instance->CellBGSprites; data->levelno < static_cast<int>(pictures.size()))
        CellBGImage->picture = pictures[data->levelno];
    longPressButton->onPressEvent = [this] { LongPressAnim->Play("WorldMapCellLongPressButton"); };
    longPressButton->onReleaseEvent = [this] { LongPressAnim->Play("WorldMapCellLongPressButtonRelease"); };
}

void WorldMapActCell::UpdateLockState() {
    const MainDifficulty* difficulty = MainDifficulty::Displayed();
    const bool isCleared = difficulty && difficulty->Reached() >= ActEnd(data->levelno);
    LockLevelViewObject->SetActive(!isCleared && data->levelno != TitleViewMenuManager::instance->progressBar->maxLevelLandmark);
    RewardPanelObject->SetActive(!isCleared);
    DropLootPanelObject->SetActive(isCleared);
    if (isCleared) SetUpDropLoot();
    else SetBossReward();
}

void WorldMapActCell::UpdateCellText() {
    ActText->text = TitleViewLevelProgressBar::LevelTitleTextString(data->levelno, /*forceEn=*/true);
    LevelNameText->SetTerm("Main_Landmark" + ToText(data->levelno));
}

void WorldMapActCell::UpdateCurrSelectedObject() {
    CurrSelectedObject->SetActive(MapLevelSetting::instance->landmarkIndex == data->levelno);
}

void WorldMapActCell::SetUpDropLoot() {
    constexpr std::size_t PLACES = 4;
    if (const auto table = DropTable(*data); table != dropData) {
        dropData = table;
        DropLootContainer->DestroyChildren();
        const auto drops = table ? table->GetDropMinionAndEquipmentList() : std::vector<SingleDropDataWithType>();
        const bool overflows = drops.size() > PLACES;
        for (std::size_t i = 0; i < (overflows ? PLACES - 1 : drops.size()); ++i)
            WorldMapLootCardCell::GenerateBasicLootCard(drops[i], DropLootContainer);
        if (overflows) Instantiate(WorldMapViewController::instance->lootCard, DropLootContainer)->Init(data->levelno);
    }
    DropLootPanelObject->SetActive(DropLootContainer->ChildCount() > 0);
}

void WorldMapActCell::SetBossReward() {
    enum Slot { CHEST, CARD, HERO_CARD, GEMS };
    const std::shared_ptr<BundleContent> reward = MapLevelSetting::instance->GetLevelReward(data->levelno).reward;
    if (!reward) return;
    const auto show = [&](Slot slot) {
        ShowOnly(BossRewards, slot);
        LevelRewardDisplayController::ShowCardOrAmount(BossRewards.at(slot), *reward);
    };
    switch (reward->contentType) {
        case BundleContent::ContentType::Gem: return show(GEMS);
        case BundleContent::ContentType::Hero: return show(HERO_CARD);
        case BundleContent::ContentType::Minion:
        case BundleContent::ContentType::Equipment: return show(CARD);
        case BundleContent::ContentType::SpecificPoolDraw:
            ShowOnly(BossRewards, CHEST);
            BossRewards.at(CHEST)->GetComponent<Image>()->picture =
                ChestSprites.at(LevelRewardDisplayController::IsPlainChest(*reward) ? 0 : 1);
            return;
        default: return;
    }
}

void WorldMapActCell::CellOnClick() {
    const int distance = data->levelno - MapLevelSetting::instance->landmarkIndex;
    if (distance == 0) return;
    WorldMapViewController::instance->UpdateCurrAct(data->levelno, /*closeView=*/true);
    TitleViewMenuManager::instance->SwitchLandmark(distance);
}

void WorldMapActCell::InfoButtonOnClick() {
    WorldMapViewController::instance->DisplayLevelDetailView(data->levelno, DropLootPanelObject->ActiveSelf());
}

void WorldMapActCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CellBoxObject, CurrSelectedObject, LockLevelViewObject, longPressButton, LongPressAnim, ActText, LevelNameText, CellBGImage,
           DropLootPanelObject, DropLootContainer, RewardPanelObject, BossRewards, ChestSprites);
    CALLS(CellOnClick, InfoButtonOnClick);
}

}  // namespace game
