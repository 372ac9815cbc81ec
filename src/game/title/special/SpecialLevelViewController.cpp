// The lists of dungeons, and their countdowns.
#include "game/title/special/SpecialLevelViewController.h"

#include "engine/content/Content.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/events/records/LimitEventBase.h"
#include "game/run/items/LootCard.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/special/SpecialLevelDifficultyCell.h"
#include "game/title/special/SpecialLevelDungeonCell.h"

namespace game {

REGISTER(SpecialLevelViewController);

void SpecialLevelViewController::OnCreate() {
    if (!instance) instance = this;
    // Now, before the dungeons of the live settings join the list.
    if (dailyQuestCells.empty()) dailyQuestCells = Dungeon_Container->GetComponentsInChildren<SpecialLevelDungeonCell>();
}

void SpecialLevelViewController::Init() { StartRoutine(SetUp()); }

Routine SpecialLevelViewController::SetUp() {
    UpdateText();
    for (const Ref<SpecialLevelDungeonCell>& cell : dailyQuestCells) cell->object->SetActive(false);
    while (!IAPManager::instance->passes) co_await NextFrame();  // they add to the plays of a day
    SetUpDailyCells();
    SetUpOpenAllEvent();
    SortDungeonCells();
    isInited = true;

    while (!MapLevelSetting::instance->DescendedLevelInited) co_await NextFrame();
    ShowDescendedLevels();
}

void SpecialLevelViewController::ShowDescendedLevels() {
    if (!isInited || !MapLevelSetting::instance->DescendedLevelInited) return;
    bool hasEvent = false;
    for (const auto& [key, level] : MapLevelSetting::instance->descendedLevels) {
        const bool isStage = !level->parentBossLoopKey.empty();  // of a loop, which lists it before it begins
        if (!level->isAvailable && (!isStage || FirebaseUtility::HasCome(level->EndDate))) RemoveDescendedLevel(key);
        AddNewDescendedLevel(level);
        hasEvent |= level->isAvailable && !isStage && key.find("Event") != key.npos;
    }
    if (EventBottomIcon) EventBottomIcon->SetActive(hasEvent);
}

void SpecialLevelViewController::SetUpDailyCells() {
    MapLevelSetting& levels = *MapLevelSetting::instance;
    if (levels.moreQuestInfos.size() + DAILY_DUNGEON_COUNT != dailyQuestCells.size()) {
        Log::Error("Dungeon -- daily dungeon plus other built in dungeons count is not right.");
        levels.moreQuestInfos.clear();
    }
    for (int i = 0; i < DAILY_DUNGEON_COUNT; ++i)
        SetUpDailyCell(dailyQuestCells.at(i), levels.dailyQuestInfos.at(dailyQuestCells[i]->DailyQuestIndex));
    for (std::size_t i = 0; i < levels.moreQuestInfos.size(); ++i)
        SetUpDailyCell(dailyQuestCells[DAILY_DUNGEON_COUNT + i], levels.moreQuestInfos[i].infoData);
}

void SpecialLevelViewController::SetUpDailyCell(const Ref<SpecialLevelDungeonCell>& cell,
                                                const std::shared_ptr<SpecialLevelInfoData>& data) {
    cell->object->SetActive(true);
    if (dungeonCells.contains(data->LevelKey)) {
        Log::Error("Can't init descended level - key: '" + data->LevelKey + "'. same key has been used.");
        return cell->ShowError();
    }
    cell->Init(data, /*isTextNeedInit=*/false);
    dungeonCells[data->LevelKey] = cell;
}

void SpecialLevelViewController::DateChangeUpdateDailyQuest() {
    if (!isInited) return;
    if (currSelectingCell && currSelectingCell->data->GetPlayCountPerDay() > 0) BackToDungeonView(/*forceImmediately=*/true);
    ShowToday();
}

void SpecialLevelViewController::ShowToday() {
    for (const Ref<SpecialLevelDungeonCell>& cell : dailyQuestCells)
        if (cell->data) cell->ShowToday();
    SetUpOpenAllEvent();
    SortDungeonCells();
}

// --- Dungeons of the live settings ---

void SpecialLevelViewController::AddNewDescendedLevel(const std::shared_ptr<DescendedLevel>& dl) {
    if (dl->parentBossLoopKey.empty() && dl->isAvailable) LoadCell(dl, Dungeon_Container);
}

void SpecialLevelViewController::AddNewBossLoopLevel(const std::shared_ptr<DescendedLevel>& dl) { LoadCell(dl, BossLoopDungeon_Container); }

void SpecialLevelViewController::SetUpBossLoopDungeonCells(const std::string& parentKey) {
    for (const auto& [key, level] : MapLevelSetting::instance->descendedLevels)
        if (level->parentBossLoopKey == parentKey) AddNewBossLoopLevel(level);
}

static std::string CellKeyOf(const DescendedLevel& level) {
    if (!level.CellKey.empty()) return level.CellKey;
    if (!level.parentBossLoopKey.empty()) return "BossLoopDungeonCell";
    return dynamic_cast<const BossLoopLevel*>(&level) ? "BossLoopParentCell" : "DescendedDungeonCell";
}

void SpecialLevelViewController::LoadCell(const std::shared_ptr<DescendedLevel>& dl, const Ref<Object>& list) {
    const std::string key = dl->SpecialLevelInfo->LevelKey;
    if (const Ref<SpecialLevelDungeonCell> cell = dungeonCells.Get(key)) return cell->InitRemainTime();
    ++loadingCell;
    Content::Instantiate(CellKeyOf(*dl), list, this, [this, dl, key](const ContentHandle& made) {
        --loadingCell;
        const bool hasEnded = dl->parentBossLoopKey.empty() && !dl->isAvailable;
        if (made.Failed() || hasEnded || dungeonCells.contains(key)) {
            Content::ReleaseInstance(made.GetObject());
        } else {
            const Ref<SpecialLevelDungeonCell> cell = made.GetObject()->GetComponent<SpecialLevelDungeonCell>();
            cell->Init(dl->SpecialLevelInfo, /*isTextNeedInit=*/true);
            Log::Info("Dungeon Cell add: " + key);
            dungeonCells[key] = cell;
        }
        if (loadingCell > 0) return;
        SortDungeonCells();
        SortBossLoopCells();
    });
}

void SpecialLevelViewController::RemoveDescendedLevel(const std::string& key) {
    const Ref<SpecialLevelDungeonCell> cell = dungeonCells.Get(key);
    if (!cell) return;
    if (cell == currSelectingCell || cell == cachedBossLoopParentCell) BackToDungeonView(/*forceImmediately=*/true);
    dungeonCells.erase(key);
    if (!Content::ReleaseInstance(cell->object)) Destroy(cell->object);
}

// --- Order ---

template <class Cell, class Before> static void Arrange(std::vector<Ref<Cell>> cells, Before before) {
    std::erase_if(cells, [](const Ref<Cell>& cell) { return !cell->object->ActiveSelf() || !cell->data; });
    std::ranges::stable_sort(cells, [&](const Ref<Cell>& a, const Ref<Cell>& b) { return before(*a, *b); });
    for (std::size_t place = 0; place < cells.size(); ++place) cells[place]->object->SetSiblingIndex(static_cast<int>(place));
}

// Open ones first; then descended, built and daily ones; then by their keys, downwards.
void SpecialLevelViewController::SortDungeonCells() {
    const auto rank = [](const SpecialLevelDungeonCell& cell) {
        const GameMode mode = cell.data->LevelMode;
        const bool isBuilt = mode == GameMode::BuiltLevel;
        return std::tuple(!cell.IsBlocked(), isBuilt ? GameMode::DailyLevel : mode, isBuilt, cell.data->LevelKey);
    };
    Arrange(Dungeon_Container->GetComponentsInChildren<SpecialLevelDungeonCell>(),
            [&](const auto& a, const auto& b) { return rank(a) > rank(b); });
}

void SpecialLevelViewController::SortBossLoopCells() {
    const auto rank = [](const BossLoopDungeonCell& cell) { return std::pair(cell.blockObject->ActiveSelf(), cell.LevelStartDay()); };
    Arrange(BossLoopDungeon_Container->GetComponentsInChildren<BossLoopDungeonCell>(),
            [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
}

// --- Countdowns and texts ---

void SpecialLevelViewController::OnUpdate() {
    for (const auto& [key, cell] : dungeonCells) cell->UpdateRemainDateTime(Time::delta);
    CountOpenAllEvent(Time::delta);
}

void SpecialLevelViewController::UpdateRemainTimer() {
    for (const auto& [key, cell] : dungeonCells) cell->InitRemainTime();
    ShowToday();  // the screen may have been made while the clock wasn't set
}

void SpecialLevelViewController::SetUpOpenAllEvent() {
    const std::shared_ptr<LimitEventBase> event = IAPManager::instance->openAllDailyDungeonEvent;
    const bool runs = event && !event->EventKey.empty();
    AllDungeonRemainTimeText->object->SetActive(runs);
    allDungeonRemainTime.Start(runs ? event->EndDate : DateTime());
    CountOpenAllEvent(0);
}

void SpecialLevelViewController::CountOpenAllEvent(double seconds) {
    allDungeonRemainTime.Advance(seconds, AllDungeonRemainTimeText, "DailyDungeonEvent_DES");
}

void SpecialLevelViewController::UpdateText() {
    TitleText->SetTerm(currSelectingCell ? currSelectingCell->data->LevelKey + "_Title" : "SpecialDungeon");
    const bool showsLoop = cachedBossLoopParentCell && !currentInBossLoop;
    BossLoopEventInfo->SetActive(showsLoop);
    if (showsLoop && cachedBossLoopParentCell->SubTitleText) BossLoopRemainTimeText->text = cachedBossLoopParentCell->SubTitleText->text;
    for (const auto& [key, cell] : dungeonCells) cell->UpdateText();
}

void SpecialLevelViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TitleText, DungeonPageAnimation, AllDungeonRemainTimeText, EventBottomIcon, Dungeon_Container, dailyQuestCells,
           BossLoopDungeon_Container, BossLoopEventInfo, BossLoopRemainTimeText, Difficulty_DungeonBanner, Difficulty_RemainCountText,
           difficultyCells, lootCard);
    CALLS(BackToDungeonView);
}

}  // namespace game
