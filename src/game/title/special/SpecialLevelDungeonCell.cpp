#include "game/title/special/SpecialLevelDungeonCell.h"

#include "engine/text/DateTime.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/parts/LongPressButton.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(SpecialLevelDungeonCell);
REGISTER(BossLoopDungeonCell);

void SpecialLevelDungeonCell::OnCreate() { LongPressButton::Animate(object); }

void SpecialLevelDungeonCell::Init(const std::shared_ptr<SpecialLevelInfoData>& dungeon, bool) {
    data = dungeon;
    object->name = data->LevelKey;
    const bool hasOwnPicture = data->LevelKey.find("Descended") != std::string::npos;
    CellBGImage->SetPicture(hasOwnPicture ? data->LevelKey + "_CellBG" : data->BannerImageKey);
    UpdateText();
    if (data->LevelMode == GameMode::DescendedLevel) InitRemainTime();
    else ShowToday();
}

void SpecialLevelDungeonCell::UpdateText() {
    if (TitleText) TitleText->SetTerm(data->LevelKey + "_Title");
}

void SpecialLevelDungeonCell::ShowToday() {
    SpecialLevelViewController::RemainCountTextSetUp(CountText, data);
    CellBlock->SetActive(IAPManager::instance->openAllDailyDungeonKeys.empty() && !IsOpenToday());
}

bool SpecialLevelDungeonCell::IsOpenToday() const {
    const int weekday = FirebaseUtility::GetDateTime().DayOfWeek();
    if (data->LevelMode == GameMode::BuiltLevel)
        return MapLevelSetting::instance->moreQuestInfos.at(BuiltQuestIndex).avaliableDays.at(weekday);
    return MapLevelSetting::instance->dailyQuestInfos.at(weekday) == data;
}

bool SpecialLevelDungeonCell::IsBossLoop() const { return dynamic_cast<const BossLoopLevel*>(descendedLevel.get()) != nullptr; }

void SpecialLevelDungeonCell::ShowError() {
    GetComponent<Button>()->interactable = false;
    if (!CellBlock) return;
    CellBlock->SetActive(true);
    CellBlock->Child("reason")->GetComponent<Text>()->text = "Error";
}

void SpecialLevelDungeonCell::InitRemainTime() {
    // An operator may have changed its dates.
    if (const auto read = MapLevelSetting::instance->descendedLevels.Get(data->LevelKey)) descendedLevel = read;
    if (!descendedLevel) return;
    Log::Info(data->key + " current enddate" + descendedLevel->EndDate.ToText() + " with server date " +
              FirebaseUtility::GetDateTimeString());
    remainTime.Start(descendedLevel->EndDate);
    remainTime.Advance(0, SubTitleText, "TimeLeft");
}

void SpecialLevelDungeonCell::UpdateRemainDateTime(double deltaTime) { remainTime.Advance(deltaTime, SubTitleText, "TimeLeft"); }

void SpecialLevelDungeonCell::CellOnClick() { SpecialLevelViewController::instance->DungeonCellOnClick(this); }

void SpecialLevelDungeonCell::CellBlockOnClick() {
    ReferenceAssets::instance->DisplayFailureMessage("Special_BlockMsg", /*isSuccess=*/false);
}

void SpecialLevelDungeonCell::BossLoopParentCellOnClick() {
    SpecialLevelViewController::instance->BossLoopParentCellOnClick(this, descendedLevel->LevelInfoKey);
}

void SpecialLevelDungeonCell::BossLoopChildCellOnClick() { SpecialLevelViewController::instance->BossLoopChildCellOnClick(this); }

void SpecialLevelDungeonCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TitleText, SubTitleText, CountText, CellBGImage, CellBlock, DailyQuestIndex, BuiltQuestIndex);
    CALLS(CellOnClick, CellBlockOnClick, BossLoopParentCellOnClick, BossLoopChildCellOnClick);
}

// --- A stage of a boss loop ---

void BossLoopDungeonCell::InitRemainTime() {
    SpecialLevelDungeonCell::InitRemainTime();
    untilOpenTime.Start(LevelStartDay());
    UpdateRemainDateTime(0);
}

void BossLoopDungeonCell::UpdateRemainDateTime(double deltaTime) {
    SpecialLevelDungeonCell::UpdateRemainDateTime(deltaTime);
    if (untilOpenTime.IsRunning()) untilOpenTime.Advance(deltaTime, blockObject->GetComponentInChildren<Text>(), "UntilOpenTime");
    blockObject->SetActive(untilOpenTime.IsRunning());
}

DateTime BossLoopDungeonCell::LevelStartDay() const { return descendedLevel->StartDate; }

void BossLoopDungeonCell::Describe(Fields& f) {
    SpecialLevelDungeonCell::Describe(f);
    FIELDS(blockObject);
}

}  // namespace game
