#include "game/title/tutorial/TitleViewTutorialManager.h"

#include "engine/content/Content.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/login/LoginEvent.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/CharacterEmptyCell.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/cards/EquipmentDetailView.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/lists/EquipScrollViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/minions/PartyViewMinionDetailView.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelDungeonCell.h"
#include "game/title/special/SpecialLevelViewController.h"
#include "game/title/tutorial/ExpeditionLesson.h"
#include "game/title/tutorial/TutorialPanel.h"

namespace game {

REGISTER(TitleViewTutorialManager);

using Title = TitleViewMenuManager;

void TitleViewTutorial::Describe(Fields& f) { FIELDS(useHalfBlackBGs); }

static void TrackLesson(const char* step) { FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {step}); }

// What the save's phase is after one of the first four tutorials.
static int PhaseAfter(int tutorial) { return tutorial + 2; }

// --- What the tutorials tap. Each is none when the player hasn't got it. ---

static Ref<CharacterCell> FirstMinionCard() {
    return PartyViewController::instance->minionCells.empty() ? nullptr : PartyViewController::instance->minionCells.front();
}

static Ref<CharacterEmptyCell> FirstEmptySlot() {
    return PartyViewController::instance->UsingMinionContainer
               ? PartyViewController::instance->UsingMinionContainer->GetComponentInChildren<CharacterEmptyCell>()
               : nullptr;
}

static Ref<EquipmentCell> FirstWeaponCell() {
    constexpr int FIRST_WEAPON = 0;
    return EquipmentViewController::instance->scrollView->BringIntoView(FIRST_WEAPON);
}

// A boss loop has stages, and no difficulties that a player would see.
static Ref<SpecialLevelDungeonCell> FirstDungeon() {
    const auto cells =
        SpecialLevelViewController::instance->Dungeon_Container->GetComponentsInChildren<SpecialLevelDungeonCell>(/*inactiveToo=*/false);
    const auto first = std::ranges::find_if(cells, [](const Ref<SpecialLevelDungeonCell>& cell) { return !cell->IsBossLoop(); });
    return first == cells.end() ? nullptr : *first;
}

// --- From panel to panel ---

void TitleViewTutorialManager::StartTutorial(int index) {
    currTutorialPhase = index;
    isReplay = Save().t_tutorialPhase >= PhaseAfter(Title::ADD_MINION);
    currContainer = phases.at(index);
    currContainer->SetActive(true);
    ShowPanel();
    World::Try(object, [this] { Enter(0); });
}

void TitleViewTutorialManager::TutorialGoToNext() {
    if (Time::now >= tutorialTimer) Advance();
}

// A screen that fails doesn't keep the player in the tutorial.
void TitleViewTutorialManager::Advance() {
    Panel()->SetActive(false);
    World::Try(object, [this] { Leave(currTutorialSubPhase); });
    if (++currTutorialSubPhase == currContainer->ChildCount()) return TutorialEnd(/*forceQuit=*/false);
    ShowPanel();
    World::Try(object, [this] { Enter(currTutorialSubPhase); });
}

void TitleViewTutorialManager::ShowPanel() {
    tutorialTimer = Time::now + TUTORIAL_MIN_TIME;
    if (waitDelay) return;
    const bool isHalfBlack = tutorials.at(currTutorialPhase).useHalfBlackBGs.at(currTutorialSubPhase);
    TitleViewMenuManager::instance->HalfBlackUIBlock->SetActive(isHalfBlack);
    blackCover = isHalfBlack ? nullptr : ReferenceAssets::instance->HoldUI(this, ReferenceAssets::Cover::Black);
    Panel()->SetActive(true);
}

void TitleViewTutorialManager::PointAt(const Ref<Object>& target) { Panel()->GetComponent<TutorialPanel>()->targetObject = target; }

// One of the party's cards, above the covers.
Ref<CharacterCell> TitleViewTutorialManager::MakeCard(const Ref<Object>& panel) {
    if (!PartyViewController::instance->cellTemplate) return nullptr;  // it failed to load
    return Instantiate(PartyViewController::instance->cellTemplate, panel->FindDeep("CardPlace"))->GetComponent<CharacterCell>();
}

// --- What is done as a panel is left ---

void TitleViewTutorialManager::Leave(int panel) {
    switch (currTutorialPhase) {
        case Title::ADD_MINION: return LeaveAddMinion(panel);
        case Title::UPGRADE_HERO:
            if (panel == 0) {
                TitleViewMenuManager::instance->DisplayMenuView(Title::HERO_TAB);
                return EquipmentViewController::instance->SwitchSubPage(EquipmentViewController::HERO_PAGE);
            }
            HeroViewController::instance->UpgradeHero();
            return Title::StoreTutorialPhase(PhaseAfter(Title::UPGRADE_HERO));
        case Title::UPGRADE_MINION: return LeaveUpgradeMinion(panel);
        case Title::NIGHTMARE:
            if (panel == 0) return;
            Title::StoreTutorialPhase(PhaseAfter(Title::NIGHTMARE));
            return TitleViewMenuManager::instance->TutorialChangeNightmareMode();
        case Title::EXPEDITIONS: return expeditionLesson->Leave(panel);
        default: return;
    }
}

void TitleViewTutorialManager::LeaveAddMinion(int panel) {
    switch (panel) {
        case 0: return TitleViewMenuManager::instance->DisplayMenuView(Title::PARTY_TAB);
        case 2:
            if (const Ref<CharacterCell> card = FirstMinionCard()) card->OnClickHandle();
            return;
        case 4:
            if (PartyViewController::instance->detailView) PartyViewController::instance->detailView->UseButtonOnClick();
            return;
        case 5:  // who has it told again keeps his party, and his weapon below
            if (isReplay) return PartyViewController::instance->CancelSwapMode(/*showDetail=*/false);
            if (const Ref<CharacterEmptyCell> slot = FirstEmptySlot()) slot->OnClickHandle();
            return;
        case 8: return TitleViewMenuManager::instance->DisplayMenuView(Title::HERO_TAB);
        case 9: return EquipmentViewController::instance->SwitchSubPage(EquipmentViewController::EQUIP_PAGE);
        case 10:
            if (const Ref<EquipmentCell> cell = FirstWeaponCell()) {
                ReferenceAssets::instance->UIBlock->SetActive(false);  // cells take no tap under it
                cell->OnClickHandle();
                ReferenceAssets::instance->UIBlock->SetActive(true);
            }
            return;
        case 12:
            if (const Ref<EquipmentDetailView> card = EquipmentViewController::instance->DetailView)
                isReplay ? card->CloseView() : card->UseButtonOnClick();
            return;
        case 14: return EquipmentViewController::instance->SwitchSubPage(EquipmentViewController::FUSE_PAGE);
        case 15: return EquipmentViewController::instance->SwitchSubPage(EquipmentViewController::SKIN_PAGE);
        case 16:
            TitleViewMenuManager::instance->DisplayMenuView(Title::WORLD_TAB);
            return Title::StoreTutorialPhase(PhaseAfter(Title::ADD_MINION));
        default: return;
    }
}

void TitleViewTutorialManager::LeaveUpgradeMinion(int panel) {
    const Ref<CharacterCell> card = PartyViewController::instance->tutorialUpgradableCell;
    if (panel == 0) {
        TitleViewMenuManager::instance->DisplayMenuView(Title::PARTY_TAB);
        PartyViewController::instance->StartRoutine(PartyViewController::instance->MoveTutorialMinion());
    } else if (panel == 1 && card) {
        card->OnClickHandle();
    } else if (panel == 3) {
        if (card) PartyViewController::instance->Upgrade();
        Title::StoreTutorialPhase(PhaseAfter(Title::UPGRADE_MINION));
    }
}

// --- What is done as a panel comes ---

void TitleViewTutorialManager::Enter(int panel) {
    const auto pointAt = [this](const Ref<Component>& control) { PointAt(control ? control->object : nullptr); };
    switch (currTutorialPhase) {
        case Title::ADD_MINION:
            if (const Ref<CharacterCell> card = panel == 0 ? MakeCard(Panel()) : nullptr)
                card->Init(PartyManager::TUTORIAL_MINION_ID, /*_isUsing=*/false, /*_isHero=*/false);
            if (panel == 2) pointAt(FirstMinionCard());
            if (panel == 5) pointAt(FirstEmptySlot());
            if (panel == 10) pointAt(FirstWeaponCell());
            return;
        case Title::UPGRADE_MINION:
            if (panel == 1) pointAt(PartyViewController::instance->tutorialUpgradableCell);
            if (panel != 0) return;
            PartyViewController::instance->tutorialCell = MakeCard(currContainer->Child(1));
            return PartyViewController::instance->SetUpTutorialCard();
        case Title::EXPEDITIONS: return expeditionLesson->Enter(panel);
        case Title::BREAKTHROUGH: return EnterBreakthrough(panel);
        default: return;
    }
}

void TitleViewTutorialManager::EnterBreakthrough(int panel) {
    const Ref<SpecialLevelDungeonCell> dungeon = FirstDungeon();
    ItemDemo->SetActive(panel == 8 || panel == 9);
    switch (panel) {
        case 0:
            if (triggeredByWeapon) Panel()->GetComponentInChildren<Text>()->SetTerm("Tut_Breakthrough_1Weapon");
            return;
        case 3: TitleViewMenuManager::instance->DisplayMenuView(Title::SPECIAL_TAB); return PointAt(dungeon ? dungeon->object : nullptr);
        case 4:
            if (dungeon) dungeon->CellOnClick();
            return;
        case 6:
            TitleViewMenuManager::instance->DisplayMenuView(Title::HERO_TAB);
            StartRoutine(ShowEquipPageFirst());
            return;
        case 10: return TitleViewMenuManager::instance->DisplayMenuView(Title::WORLD_TAB);
        default: return;
    }
}

Routine TitleViewTutorialManager::ShowEquipPageFirst() {
    co_await Seconds(0.2);
    World::Try(object, [] { EquipmentViewController::instance->SwitchSubPage(EquipmentViewController::EQUIP_PAGE); });
    co_await Seconds(0.5);
    waitDelay = false;
    ShowPanel();
}

// --- The end ---

void TitleViewTutorialManager::TutorialEnd(bool forceQuit) {
    World::Try(object, [&] { RecordEnd(forceQuit); });
    if (forceQuit) TitleViewMenuManager::instance->DisplayMenuView(Title::WORLD_TAB);
    Content::ReleaseInstance(object);
    TitleViewMenuManager::instance->EndTutorial();
}

void TitleViewTutorialManager::RecordEnd(bool wasSkipped) {
    if (currTutorialPhase <= Title::NIGHTMARE) Title::StoreTutorialPhase(PhaseAfter(currTutorialPhase));
    switch (currTutorialPhase) {
        case Title::ADD_MINION: {
            if (wasSkipped) TrackLesson("10_Click Skip");
            TrackLesson("11_Add Minion Finish");
            if (isReplay) return;  // the welcome's week of gifts comes once
            const auto welcome = std::make_shared<LoginEvent>();
            welcome->SetUpNewbieLoginEvent();
            return IAPManager::instance->AddPersonalEventRuntime(welcome);
        }
        case Title::UPGRADE_HERO: return TrackLesson("Upgrade Hero Finish");
        case Title::EXPEDITIONS: return expeditionLesson->End();
        case Title::BREAKTHROUGH: Save().t_haveBreakthrough = true; return SaveChanged(Save().t_haveBreakthrough);
        default: return;
    }
}

void TitleViewTutorialManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(phases, tutorials, expeditionLesson, ItemDemo);
    CALLS(TutorialGoToNext, TutorialEnd, SwitchDelay);
}

}  // namespace game
