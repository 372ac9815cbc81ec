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
#include "game/roster/lists/EquipScrollViewController.h"
#include "game/roster/minions/PartyViewController.h"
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

// --- From panel to panel ---

Ref<TutorialPanel> TitleViewTutorialManager::Panel() const {
    return currContainer->Child(currTutorialSubPhase)->GetComponent<TutorialPanel>();
}

void TitleViewTutorialManager::StartTutorial(int index) {
    currTutorialPhase = index;
    isReplay = Save().t_tutorialPhase >= PhaseAfter(Title::ADD_MINION);
    currContainer = phases.at(index);
    currContainer->SetActive(true);
    ShowPanel();
    Panel()->shown.Invoke();
}

void TitleViewTutorialManager::TutorialGoToNext() {
    if (Time::now >= tutorialTimer) Advance();
}

void TitleViewTutorialManager::Advance() {
    const Ref<TutorialPanel> last = Panel();
    last->object->SetActive(false);
    last->left.Invoke();
    if (++currTutorialSubPhase == currContainer->ChildCount()) return TutorialEnd(/*forceQuit=*/false);
    ShowPanel();
    Panel()->shown.Invoke();
}

void TitleViewTutorialManager::ShowPanel() {
    tutorialTimer = Time::now + TUTORIAL_MIN_TIME;
    if (waitDelay) return;
    const bool isHalfBlack = tutorials.at(currTutorialPhase).useHalfBlackBGs.at(currTutorialSubPhase);
    TitleViewMenuManager::instance->HalfBlackUIBlock->SetActive(isHalfBlack);
    blackCover = isHalfBlack ? nullptr : ReferenceAssets::instance->HoldUI(this, ReferenceAssets::Cover::Black);
    Panel()->object->SetActive(true);
}

// --- What panels do. A thing is none when the player hasn't got it. ---

// Brought into view.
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

static Ref<Component> Find(TitleViewTutorialManager::Thing thing) {
    using Thing = TitleViewTutorialManager::Thing;
    PartyViewController& party = *PartyViewController::instance;
    switch (thing) {
        case Thing::FirstMinion: return party.minionCells.empty() ? nullptr : party.minionCells.front();
        case Thing::EmptySlot: return party.UsingMinionContainer->GetComponentInChildren<CharacterEmptyCell>();
        case Thing::UpgradableMinion: return party.tutorialUpgradableCell;
        case Thing::FirstWeapon: return FirstWeaponCell();
        case Thing::FirstDungeon: return FirstDungeon();
    }
    return nullptr;
}

void TitleViewTutorialManager::PointAt(Thing thing) {
    const Ref<Component> found = Find(thing);
    Panel()->targetObject = found ? found->object : nullptr;
}

// One of the party's cards, above the covers.
Ref<CharacterCell> TitleViewTutorialManager::MakeCard() {
    if (!PartyViewController::instance->cellTemplate) return nullptr;  // it failed to load
    return Instantiate(PartyViewController::instance->cellTemplate, Panel()->object->FindDeep("CardPlace"))->GetComponent<CharacterCell>();
}

void TitleViewTutorialManager::ShowTutorialMinion() {
    if (const Ref<CharacterCell> card = MakeCard()) card->Init(PartyManager::TUTORIAL_MINION_ID, /*_isUsing=*/false, /*_isHero=*/false);
}

// Who has it told again keeps his party, and his weapon below.
void TitleViewTutorialManager::PlaceMinion() {
    if (isReplay) PartyViewController::instance->CancelSwapMode(/*showDetail=*/false);
    else Panel()->PressTarget();
}

// Not by a tap: cells take none while the input is held.
void TitleViewTutorialManager::OpenWeapon() {
    if (const Ref<EquipmentCell> cell = FirstWeaponCell()) EquipmentViewController::instance->SelectEquipment(cell);
}

void TitleViewTutorialManager::WearWeapon() {
    if (const Ref<EquipmentDetailView> card = EquipmentViewController::instance->DetailView)
        isReplay ? card->CloseView() : card->UseButtonOnClick();
}

void TitleViewTutorialManager::OpenEquipmentPage(int page) { EquipmentViewController::instance->SwitchSubPage(page); }

void TitleViewTutorialManager::ShowUpgradableMinion() {
    const Ref<PartyViewController> party = PartyViewController::instance;
    party->tutorialCell = MakeCard();
    party->SetUpTutorialCard();
    party->StartRoutine(party->MoveTutorialMinion());
    PointAt(Thing::UpgradableMinion);
}

void TitleViewTutorialManager::ChangeToNightmare() {
    Title::StoreTutorialPhase(PhaseAfter(Title::NIGHTMARE));
    TitleViewMenuManager::instance->TutorialChangeNightmareMode();
}

void TitleViewTutorialManager::TellOfWeapon() {
    if (triggeredByWeapon) Panel()->object->FindDeep("words")->GetComponent<Text>()->SetTerm("Tut_Breakthrough_1Weapon");
}

void TitleViewTutorialManager::ShowEquipPageFirst() { StartRoutine(ShowPanelOverEquipPage()); }

Routine TitleViewTutorialManager::ShowPanelOverEquipPage() {
    co_await Seconds(0.2);
    World::Try(object, [this] { OpenEquipmentPage(EquipmentViewController::EQUIP_PAGE); });
    co_await Seconds(0.5);
    waitDelay = false;
    ShowPanel();
}

void TitleViewTutorialManager::ShowItemDemo(bool shown) { ItemDemo->SetActive(shown); }

void TitleViewTutorialManager::BackToWorld() { TitleViewMenuManager::instance->DisplayMenuView(Title::WORLD_TAB); }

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
    CALLS(PointAt, ShowTutorialMinion, PlaceMinion, OpenWeapon, WearWeapon, OpenEquipmentPage, ShowUpgradableMinion, ChangeToNightmare,
          TellOfWeapon, ShowEquipPageFirst, ShowItemDemo, BackToWorld);
}

}  // namespace game
