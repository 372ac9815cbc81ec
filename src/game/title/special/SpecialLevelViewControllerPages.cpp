// From page to page, and from a difficulty into its run.
#include "game/title/special/SpecialLevelViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "engine/views/widgets/Group.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/GetSpecialLevelAttemptView.h"
#include "game/title/special/SpecialLevelDifficultyCell.h"
#include "game/title/special/SpecialLevelDungeonCell.h"

namespace game {

static constexpr const char* FROM_LEFT = "ShopTitle_SwitchPageLeft";
static constexpr const char* FROM_RIGHT = "ShopTitle_SwitchPageRight";
static constexpr float PAGE_SECONDS = 0.4f;

void SpecialLevelViewController::DungeonCellOnClick(const Ref<SpecialLevelDungeonCell>& cell) {
    if (pageSwitch) return;
    currSelectingCell = cell;
    SetUpDifficultyView();
    difficultyBack.Push(this, [this] { BackToDungeonView(/*forceImmediately=*/false); });
    SwitchDungeonPage(DIFFICULTY_PAGE);
}

void SpecialLevelViewController::BossLoopParentCellOnClick(const Ref<SpecialLevelDungeonCell>& cell, const std::string& parentKey) {
    if (pageSwitch || !std::dynamic_pointer_cast<BossLoopLevel>(MapLevelSetting::instance->descendedLevels.Get(parentKey))) return;
    currSelectingCell = cachedBossLoopParentCell = cell;
    SetUpBossLoopDungeonCells(parentKey);
    bossLoopBack.Push(this, [this] { BackToDungeonView(/*forceImmediately=*/false); });
    SwitchDungeonPage(BOSS_LOOP_PAGE);
}

void SpecialLevelViewController::BossLoopChildCellOnClick(const Ref<SpecialLevelDungeonCell>& cell) {
    if (pageSwitch) return;
    currentInBossLoop = static_cast<bool>(cachedBossLoopParentCell);
    DungeonCellOnClick(cell);
}

void SpecialLevelViewController::BackToDungeonView(bool forceImmediately) {
    if (!currSelectingCell || (pageSwitch && !forceImmediately)) return;
    difficultyBack.Pop();
    if (std::exchange(currentInBossLoop, false) && !forceImmediately) {
        currSelectingCell = cachedBossLoopParentCell;
        return SwitchDungeonPage(BOSS_LOOP_PAGE);
    }
    bossLoopBack.Pop();
    currSelectingCell = cachedBossLoopParentCell = nullptr;
    if (forceImmediately) ShowListAtOnce();
    else SwitchDungeonPage(DUNGEON_PAGE);
}

void SpecialLevelViewController::SwitchDungeonPage(int index) {
    if (index != currentDungeonPage && !pageSwitch) pageSwitch = StartRoutine(MovePages(index));
}

Routine SpecialLevelViewController::MovePages(int index) {
    pageHold = ReferenceAssets::instance->HoldUI(this);
    enteredPage = index;
    const bool goesBack = index < currentDungeonPage;
    MovePage(currentDungeonPage, goesBack ? FROM_RIGHT : FROM_LEFT, PAGE_SECONDS, -1);
    MovePage(index, goesBack ? FROM_LEFT : FROM_RIGHT, 0, 1);
    co_await Seconds(PAGE_SECONDS / 2);
    UpdateText();
    co_await Seconds(PAGE_SECONDS / 2);
    ArriveAt(index);
}

void SpecialLevelViewController::ShowListAtOnce() {
    StopRoutine(pageSwitch);
    UpdateText();
    for (const int page : {currentDungeonPage, enteredPage})
        if (page != DUNGEON_PAGE) MovePage(page, FROM_RIGHT, 0.2f, -1);
    MovePage(DUNGEON_PAGE, FROM_LEFT, 0.3f, 1);
    ArriveAt(DUNGEON_PAGE);
}

void SpecialLevelViewController::MovePage(int page, const char* clip, float from, float speed) {
    DungeonPageAnimation.at(page)->GetComponent<Group>()->input = false;
    DungeonPageAnimation[page]->PlayFrom(clip, from, speed);
}

void SpecialLevelViewController::ArriveAt(int page) {
    currentDungeonPage = enteredPage = page;
    DungeonPageAnimation.at(page)->GetComponent<Group>()->input = true;
    pageHold.reset();
}

// --- Difficulties ---

void SpecialLevelViewController::SetUpDifficultyView() {
    RemainCountTextSetUp(Difficulty_RemainCountText, currSelectingCell->data);
    Difficulty_DungeonBanner->SetPicture(currSelectingCell->data->BannerImageKey);
    SetUpDifficultyRows();
}

void SpecialLevelViewController::SetUpDifficultyRows() {
    const SpecialLevelInfoData& dungeon = *currSelectingCell->data;
    const std::vector<int> locks = MapLevelSetting::instance->LockedDungeonRecord.Get(dungeon.LevelKey);
    for (int i = 0; i < static_cast<int>(difficultyCells.size()); ++i) {
        const bool isOffered = i < static_cast<int>(dungeon.datas.size()) && std::ranges::find(locks, -i) == locks.end();
        difficultyCells[i]->Init(isOffered ? dungeon.datas[i] : nullptr, i, dungeon.LevelKey);
    }
}

void SpecialLevelViewController::UnlockDungeonDifficulty(const std::string& levelKey) {
    if (currSelectingCell && currSelectingCell->data->LevelKey == levelKey) SetUpDifficultyRows();
}

void SpecialLevelViewController::UpdateDifficultyCellAvailable() {
    if (!currSelectingCell) return;
    for (const Ref<SpecialLevelDifficultyCell>& row : difficultyCells) row->CheckAvailable();
}

// --- Plays of the day ---

static int PlaysLeft(const SpecialLevelInfoData& dungeon) {  // more may be used than are allowed since a pass has ended
    return std::max(dungeon.GetPlayCountPerDay() - Save().sl_todayQuestCounts.Get(dungeon.LevelKey), 0);
}

static bool ArePlaysUsedUp(const SpecialLevelInfoData& dungeon) { return dungeon.GetPlayCountPerDay() > 0 && PlaysLeft(dungeon) == 0; }

void SpecialLevelViewController::RemainCountTextSetUp(const Ref<Text>& text, const std::shared_ptr<SpecialLevelInfoData>& data) {
    if (!text || !data) return;
    const int allowance = data->GetPlayCountPerDay();
    text->object->Parent()->SetActive(allowance > 0);
    text->text = Format("{0}/{1}", PlaysLeft(*data), allowance);
    text->color = ArePlaysUsedUp(*data) ? SpecialLevelDifficultyCell::LACKING : SpecialLevelDifficultyCell::ENOUGH;
}

void SpecialLevelViewController::RefreshAllRemainCountText() {
    for (const auto& [key, cell] : dungeonCells) RemainCountTextSetUp(cell->CountText, cell->data);
    if (currSelectingCell) RemainCountTextSetUp(Difficulty_RemainCountText, currSelectingCell->data);
    UpdateDifficultyCellAvailable();
}

void SpecialLevelViewController::DifficultyCellOnClick(const Ref<SpecialLevelDifficultyCell>& cell) {
    if (!currSelectingCell || TitleViewMenuManager::instance->IsStartingGame()) return;
    const SpecialLevelInfoData& dungeon = *currSelectingCell->data;
    if (ArePlaysUsedUp(dungeon)) return OfferAttempts();
    if (Save().s_stamina < cell->data->requiredStamina)
        return ReferenceAssets::instance->DisplayFailureMessage("Msg_StaminaNotEnough", /*isSuccess=*/false);
    ChooseLevel(cell->diffInt);
    TitleViewMenuManager::instance->StartGameFromSpecialLevel(cell->data->requiredStamina);
    if (dungeon.GetPlayCountPerDay() > 0) PlayerSaveDataManager::instance->notedPrice.dungeon = dungeon.LevelKey;
}

// The choice is stored as well, for a run that is resumed after a new start.
void SpecialLevelViewController::ChooseLevel(int difficulty) {
    const SpecialLevelDungeonCell& cell = *currSelectingCell;
    const GameMode mode = PlayerSaveDataManager::instance->currGameMode = cell.data->LevelMode;
    if (mode == GameMode::DailyLevel)
        NewPlayerPrefs::SetInt("startGameWeekday", PlayerSaveDataManager::instance->startGameWeekday = cell.DailyQuestIndex);
    if (mode == GameMode::DescendedLevel)
        NewPlayerPrefs::SetString("selectedDescendedLevelKey", MapLevelSetting::instance->selectedDungeonLevelKey = cell.data->LevelKey);
    if (mode == GameMode::BuiltLevel)
        NewPlayerPrefs::SetInt("selectedBuiltLevelIndex", MapLevelSetting::instance->selectedBuiltLevelIndex = cell.BuiltQuestIndex);
    MapLevelSetting::instance->selectedLevelIndex = difficulty;
}

void SpecialLevelViewController::OfferAttempts() {
    if (GetSpecialLevelAttemptView::AttemptsLeft(*currSelectingCell->data) <= 0)
        return ReferenceAssets::instance->DisplayFailureMessage("SpecialLevel_ReachMaxCountMsg", /*isSuccess=*/false);
    OpenPopUp<GetSpecialLevelAttemptView>("SpecialLevelCountRefreshPopUp", this,
                                          [cell = currSelectingCell](GetSpecialLevelAttemptView& view) { view.Init(cell); });
}

void SpecialLevelViewController::RefreshSpecialLevelPlayCount(const Ref<SpecialLevelDungeonCell>& cell) {
    if (!cell || !ArePlaysUsedUp(*cell->data)) return;  // the dungeon or the day has ended since the offer was made
    PlayerSaveData& save = Save();
    ++save.sl_todayRefreshQuestCounts[cell->data->LevelKey];
    save.sl_todayQuestCounts[cell->data->LevelKey] = 0;
    SaveChanged(save.sl_todayRefreshQuestCounts, save.sl_todayQuestCounts);
    PlayerSaveDataManager::instance->UpdateGem(REFRESH_PRICE, /*add=*/false);
    RefreshAllRemainCountText();
}

}  // namespace game
