#include "game/progression/missions/MissionViewController.h"

#include <set>

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/progression/missions/MissionCell.h"
#include "game/progression/missions/MissionManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(MissionViewController);

void MissionViewController::OnCreate() { instance = this; }

void MissionViewController::Init() { RefreshAllCell(); }

// --- Pages ---

MissionViewController::Page MissionViewController::PageOf(const Mission& mission) {
    return mission.isDailyMission ? DAILY_PAGE : mission.isEvent ? EVENT_PAGE : ACHIEVEMENT_PAGE;
}

void MissionViewController::RefreshPage() {
    if (!missionCellTemplate && !templateLoad) templateLoad = StartRoutine(LoadTemplate());
    if (cells.empty()) InitCells();
    TurnPage(DAILY_PAGE);
}

// The title's start-up could not. While the page is looked at, this tries again.
Routine MissionViewController::LoadTemplate() {
    constexpr float PAUSE = 3;  // seconds
    while (true) {
        co_await TitleViewMenuManager::instance->LoadTemplate(missionCellRef, &missionCellTemplate);
        if (missionCellTemplate) break;
        co_await Seconds(PAUSE);
        if (!missionContent->IsActive()) co_return;
    }
    InitCells();
    ShowEmptySign();
}

void MissionViewController::TurnPage(int toPage) {
    constexpr std::array titleTextKeys{"Mission_Daily", "Mission_Achievement", "Mission_Event"};
    currentPage = toPage;
    currPageTitleText->SetTerm(titleTextKeys.at(toPage));
    for (int page = 0; page < std::ssize(pageTabs); ++page) pageTabs[page]->SetOnQuietly(page == toPage);
    ShowOnly(missionCellContainers, toPage);
    ShowEmptySign();
    missionContent->SetNormalizedPosition({0, 1});
}

void MissionViewController::ShowEmptySign() {
    emptyMission->SetActive(std::ranges::none_of(
        cells, [this](const Ref<MissionCell>& cell) { return PageOf(*cell->mission) == currentPage && !cell->mission->isHidden; }));
    emptyText->SetTerm(missionCellTemplate ? "Missions_Empty" : "Missions_Loading");
}

// --- Rows ---

void MissionViewController::InitCells() {
    for (const auto& [type, missions] : MissionManager::instance->missionDictionary) GenerateDueCells(type);
    SortCells();
}

// Of a kind, and of each enemy tag, those that are redeemed and the first that is not.
void MissionViewController::GenerateDueCells(Mission::MissionType type) {
    if (!missionCellTemplate) return;  // it is still to come
    const bool isByTag = type == Mission::MissionType::KillTagEnemy;
    std::set<int> waiting;
    for (const std::shared_ptr<Mission>& mission : MissionManager::instance->missionDictionary.Get(type)) {
        const int line = isByTag ? mission->additionalRequireAmount : 0;
        if (mission->isHidden || (waiting.contains(line) && !mission->canShowMoreThanOne)) continue;
        if (std::ranges::none_of(cells, [&](const Ref<MissionCell>& cell) { return cell->mission == mission; })) GenerateCell(mission);
        if (!mission->isRedeemed && !mission->canShowMoreThanOne) waiting.insert(line);
    }
}

void MissionViewController::GenerateCell(const std::shared_ptr<Mission>& mission) {
    const Ref<MissionCell> cell = Instantiate(missionCellTemplate, missionCellContainers.at(PageOf(*mission)))->GetComponent<MissionCell>();
    cell->Init(mission);
    cells.push_back(cell);
}

// Those that are ready come first, the redeemed ones last; then as in their table.
void MissionViewController::SortCells() {
    std::ranges::sort(cells, {},
                      [](const Ref<MissionCell>& cell) { return std::pair(cell->mission->stateIndex, cell->mission->missionID); });
    for (const Ref<MissionCell>& cell : cells) cell->object->MoveToLast();
}

void MissionViewController::RefreshType(Mission::MissionType type) {
    if (cells.empty()) return;
    for (const Ref<MissionCell>& cell : cells)
        if (cell->mission->missionType == type) cell->Refresh();
    GenerateDueCells(type);
    SortCells();
    ShowEmptySign();
}

void MissionViewController::RefreshAllCell() { MissionManager::instance->CheckAll(); }

void MissionViewController::RefreshCellText() {
    for (const Ref<MissionCell>& cell : cells) cell->SetUpText();
}

void MissionViewController::RefreshNotiCount() {
    std::array<int, 3> ready{};  // by page
    for (const std::shared_ptr<Mission>& mission : MissionManager::instance->missions) ready[PageOf(*mission)] += mission->IsReady();
    for (std::size_t page = 0; page < ready.size(); ++page) pageTabs.at(page)->object->Child("notice")->SetActive(ready[page] > 0);
    const int notiCount = ready[DAILY_PAGE] + ready[ACHIEVEMENT_PAGE] + ready[EVENT_PAGE];
    notiCountText->text = ToText(notiCount);
    notiIcon->SetActive(notiCount > 0);
    TitleViewMenuManager::instance->UpdateMoreButtonNotiIcon();
}

// --- Redeeming ---

void MissionViewController::Redeem(Mission& mission) {
    if (!mission.IsReady()) return;
    Log::Info("Mission: " + mission.key + " is redeeming");
    FirebaseLoginManager::instance->CatchUp([&mission] { mission.Redeem(); });
    RefreshType(mission.missionType);
    RefreshNotiCount();
}

// The achievements' page takes those of events, too.
std::vector<std::shared_ptr<Mission>> MissionViewController::ReadyOnPage() const {
    std::vector<std::shared_ptr<Mission>> ready;
    for (const Ref<MissionCell>& cell : cells) {
        const Mission& mission = *cell->mission;
        if (MissionManager::IsDailyKind(mission.missionType) != (currentPage == DAILY_PAGE)) continue;
        if (mission.IsReady() && (currentPage != EVENT_PAGE || mission.isEvent)) ready.push_back(cell->mission);
    }
    return ready;
}

// A row that is redeemed brings the next one of its kind, which may be ready, too.
void MissionViewController::RedeemAll() {
    std::vector<std::shared_ptr<Mission>> ready = ReadyOnPage();
    if (ready.empty()) ReferenceAssets::instance->DisplayFailureMessage("Msg_NoRewardCanBeRedeem", /*isSuccess=*/false);
    for (; !ready.empty(); ready = ReadyOnPage())
        for (const std::shared_ptr<Mission>& mission : ready) Redeem(*mission);
}

void MissionViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(missionCellRef, currPageTitleText, pageTabs, missionCellContainers, missionContent, emptyMission, emptyText, notiIcon,
           notiCountText);
    FIELDS(playerExpBarImage, playerExpBarAnimation, diamondAnimation, coinAnimation);
    CALLS(TurnPage, RedeemAll);
}

}  // namespace game
