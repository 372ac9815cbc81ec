// The heroes' cards, and the panel of the one that is shown.
#include "game/roster/heroes/HeroViewController.h"

#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroDetailView.h"
#include "game/roster/heroes/HeroViewAbilityIcon.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/parts/LevelUpLook.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/cells/ShopHeroCell.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/TrialModeViewController.h"

namespace game {

REGISTER(HeroViewController);

static constexpr int HERO_PAGE_INDEX = 0;  // of the equipment screen

static bool OwnsHero(int id) { return Save().h_heroLevels.contains(id); }

static bool IsHeroListed(const HeroScriptData& hero) {
    // Keeps out IDs below 1, heroes marked as not available and those on the hidden list, which is
    // asked anew each time.
    return hero.ID >= 1 && hero.rare != CharacterRarity::NotAvailable && std::ranges::count(FirebaseUtility::hideHeroes, hero.ID) == 0;
}

static bool IsHighestLevel(int id) { return Save().h_heroLevels.Get(id) >= PlayerSaveDataManager::PLAYER_MAX_LEVEL; }

// A term; empty: the owned hero can be levelled now.
static std::string HeroLevelUpRefusal(int id) {
    // The first reason that applies is the one told. The highest level comes first, so no cost is
    // worked out beyond it; too few coins come before a player level that is too low. A hero may
    // not pass the player: at player level 5, a hero at 4 can rise and one at 5 can't.
    if (IsHighestLevel(id)) return "Msg_HeroReachMaxLevel";
    if (UpgradeManager::HeroLevelUpCost(id) > Save().iap_coin) return "Msg_CoinNotEnough";
    return Save().h_heroLevels.Get(id) >= Save().pl_playerLevel ? "Msg_HeroLevelToHigh" : "";
}

static void ShowTitleModels() {
    // The title may have no backdrop at the moment; then there are no models to set up.
    if (const Ref<LandmarkViewController> backdrop = TitleViewMenuManager::instance->landmarkViewController) backdrop->SetUpTitleViewHero();
}

void HeroViewController::OnCreate() { instance = this; }

// For code that can't do without the hero's data: an empty entry in the table throws instead of
// being passed on.
HeroScriptData& HeroViewController::Shown() const {
    const std::shared_ptr<HeroScriptData>& hero = PartyManager::instance->heroDatabase->datas[currID];
    if (!hero) throw std::runtime_error("there is no hero " + ToText(currID));
    return *hero;
}

// --- The cards ---

void HeroViewController::Init() {
    const int tried = SceneController::instance->autoSelectHeroView;
    // A value of 0 or more asks for a certain hero, owned or not; below 0 there is no such wish,
    // and the leader is shown. This must be settled before SetUpCell(), which shows currID.
    currID = tried < 0 ? Save().h_leader : tried;
    ShowTitleModels();
    FindUpdatable();
    SetUpCell();
}

void HeroViewController::SetUpCell() {
    const Ref<Object> cardTemplate = PartyViewController::instance->cellTemplate;
    // The cards are made only once. If they exist, or there is no template yet, the shown hero is
    // left alone as well.
    if (HeroCardContainer->ChildCount() > 0 || !cardTemplate) return;
    int ownedHeroIndex = 0;
    for (const std::shared_ptr<HeroScriptData>& hero : PartyManager::instance->heroDatabase->datas) {
        if (!IsHeroListed(*hero)) continue;
        const Ref<CharacterCell> card = Instantiate(cardTemplate, HeroCardContainer)->GetComponent<CharacterCell>();
        card->Init(hero->ID, /*_isUsing=*/hero->ID == Save().h_leader, /*_isHero=*/true);
        heroCells.push_back(card);
        // Moves each owned hero's card up behind the owned ones before it. If 1 and 3 are owned
        // out of 1 to 4, the cards stand 1, 3, 2, 4, while heroCells keeps the order of the table.
        // So a place in heroCells isn't a place on the screen.
        if (OwnsHero(hero->ID)) card->object->SetSiblingIndex(ownedHeroIndex++);
    }
    // Forced, because currID already holds this ID and the call would otherwise return at once.
    ShowDetailView(currID, OwnsHero(currID), /*forceReload=*/true);
}

// Only ever raises the mark; Reload() is what clears the flag.
void HeroViewController::FindUpdatable() {
    const auto canLevel = [](const auto& hero) {
        // HeroLevelUpRefusal() is meant for owned heroes, so owning him is tested first.
        return IsHeroListed(*hero) && OwnsHero(hero->ID) && HeroLevelUpRefusal(hero->ID).empty();
    };
    if (std::ranges::none_of(PartyManager::instance->heroDatabase->datas, canLevel)) return;
    hasUpgradableItem = true;
    EquipmentViewController::instance->SetNotiIcon(true, HERO_PAGE_INDEX);
}

// With currPage the shown hero stays and his abilities may unlock, as after a level-up. Without it
// the page starts over: the pop-up closes, the choice of the hero is made again and his card is
// scrolled into view.
void HeroViewController::Reload(bool currPage) {
    hasUpgradableItem = false;
    for (const Ref<CharacterCell>& card : heroCells) card->Refresh();
    // Must come before ShowDetailView(). Refresh() starts the unlock clip, and the bar's new setup
    // then finds it running and lets it play. The other way round, the icon would be set to open
    // at once and the clip would never be seen.
    if (currPage)
        for (const Ref<HeroViewAbilityIcon>& icon : abilityIcons) icon->Refresh();
    else abilityPopUpView->Close();
    // Reads as: if currPage is set or a certain hero is asked for, keep currID, else go back to
    // the leader. That ends the look at a hero who isn't owned.
    const int id = currPage || SceneController::instance->autoSelectHeroView >= 0 ? currID : Save().h_leader;
    ShowDetailView(id, OwnsHero(id), /*forceReload=*/true);
    if (!currPage) ScrollToShownCard();
    // Set from what the flag holds after the cards and the panel have been refreshed, and also
    // when it is false, so that an old mark goes away.
    EquipmentViewController::instance->SetNotiIcon(hasUpgradableItem, HERO_PAGE_INDEX);
}

void HeroViewController::SelectNextHero(int direction) {
    const int count = HeroCardContainer->ChildCount();
    if (count == 0) return;
    // The card is found by its hero, but the step is taken from its place on the screen, since
    // owned heroes were moved to the front.
    const auto shown = std::ranges::find_if(heroCells, [this](const Ref<CharacterCell>& card) { return card->ID == currID; });
    // Adding count keeps the sum from going below 0, where % would give a negative place. With 8
    // cards, a step of -1 from place 0 gives (0 - 1 + 8) % 8 = 7, and +1 from place 7 gives 0. If
    // no card belongs to the shown hero, it starts at the first.
    const int next = shown == heroCells.end() ? 0 : ((*shown)->object->SiblingIndex() + direction + count) % count;
    // Goes through the card's own click, so that a step and a tap have the same effect.
    HeroCardContainer->Child(next)->GetComponent<CharacterCell>()->OnClickHandle();
    ScrollToShownCard();
}

void HeroViewController::ScrollToShownCard() {
    for (const Ref<CharacterCell>& card : heroCells)
        if (card->ID == currID) HeroCardContainer->GetComponentInParent<ScrollView>()->Show(card->GetComponent<Rect>());
}

// --- The shown hero ---

void HeroViewController::ShowDetailView(int ID, bool isUnlocked, bool forceReload) {
    if (ID == currID && !forceReload) return;
    // currID changes before anything else, because Shown() and all that is called below read it.
    const int last = std::exchange(currID, ID);
    // Looking at an owned hero makes him the leader, while one who isn't owned is only shown. With
    // leader 2, viewing the locked hero 5 leaves 2 in place; once 5 is bought, a forced call with
    // the same ID makes him leader.
    const bool isNewLeader = isUnlocked && Save().h_leader != ID;  // he may have been bought where he stands
    if (isNewLeader) MakeLeader(ID);
    // A forced reload of the same leader, as after a level-up, doesn't dress him again.
    if (isNewLeader || last != ID) EquipmentViewController::instance->ReEquipAll(last, ID);
    GenerateHeroCallback();
    ShowTitleModels();
}

void HeroViewController::MakeLeader(int id) {
    Save().h_leader = id;
    SaveCaughtUp(Save().h_leader);  // who only looks at his heroes changes it, too
    if (RaidBossViewController::instance) RankingEventManager::SwitchHeroRank(id);
    // Comes after the leader has been changed in the save, so that the items put on are the new
    // leader's.
    PartyManager::instance->InitEquipmentBuff();
}

void HeroViewController::GenerateHeroCallback() {
    const bool isOwned = OwnsHero(currID);
    HeroNameText->SetTerm("C_" + Shown().Name);
    SetUpAbilityBar();
    UpgradeButton->object->SetActive(isOwned);
    PurchaseButton->SetActive(!isOwned);
    // A hero who isn't owned has no upgrades to show, and -1 asks for his base values. It is
    // forced because the texts still hold the last hero's numbers.
    SetUpHeroParameter(isOwned ? EquipmentViewController::instance->currPageIndex : -1, /*forceUpdate=*/true);
    if (isOwned) ShowLevelUp();
    else ShowUnlockCondition();
}

// Acts of Nightmare are written below 0.
static std::string UnlockingAct(int act) {
    return act >= 0 ? ToText(act + 1) : Format("{0} - {1}", 1 - act, Translations::Get("Main_Nightmare"));
}

// The amount means different things: a price for Gems, an act for ClearLevel. The other
// requirements don't use it.
void HeroViewController::ShowUnlockCondition() {
    const UnlockRequirement requirement = Shown().unlockRequirement;
    const int amount = static_cast<int>(Shown().unlockRequireAmount);
    // Both are set for every hero, on or off, since the same panel served the one before.
    GoToShopButton->SetActive(requirement == UnlockRequirement::IAP);
    HeroPurchaseCell->object->SetActive(requirement == UnlockRequirement::Gems);
    if (requirement == UnlockRequirement::Gems) {
        // The cell's hero and price have to be in place before its Init().
        HeroPurchaseCell->heroID = currID;
        HeroPurchaseCell->Price = amount;
        HeroPurchaseCell->Init();
    }
    if (requirement == UnlockRequirement::IAP) HeroCollectProgressText->SetTerm("HeroView_UnlockByPurchase");
    else if (requirement == UnlockRequirement::ClearLevel)
        HeroCollectProgressText->SetTerm("Main_UnlockAtLandmark", {UnlockingAct(amount)});
    else HeroCollectProgressText->SetTerm("Locked");
}

// Chooses the numbers by page. A hero who isn't owned, or page -1, gets the base values; the hero
// page shows what the next level would bring; the equipment page shows the values with his items.
// Other pages leave the texts alone unless forceUpdate is set, and then get those with the items.
void HeroViewController::SetUpHeroParameter(int typeIndex, bool forceUpdate) {
    HeroScriptData& hero = Shown();
    const int level = Save().h_heroLevels.Get(currID), playerLevel = Save().pl_playerLevel;
    if (!OwnsHero(currID) || typeIndex < 0) {
        // On a mere change of page the base values are already there, so nothing has to be
        // written.
        if (typeIndex != -1 && !forceUpdate) return;
        HeroAttackText->text = ToText(hero.Stats.GetTypeValue(BuffType::Attack) * PartyManager::DISPLAY_ATK_MULTIPLIER);
        HeroHPText->text = ToText(hero.Stats.GetTypeValue(BuffType::MaxHP) * PartyManager::DISPLAY_HP_MULTIPLIER);
        HeroDefenseText->text = UpgradeManager::GetHeroDefenseUpgradeString(hero, 0);
    } else if (typeIndex == HERO_PAGE_INDEX) {
        HeroAttackText->text = UpgradeManager::GetHeroAttackUpgradeString(hero, level, playerLevel);
        HeroHPText->text = UpgradeManager::GetHeroHPUpgradeString(hero, level, playerLevel);
        HeroDefenseText->text = UpgradeManager::GetHeroDefenseUpgradeString(hero, level);
    } else if (typeIndex == EquipmentViewController::EQUIP_PAGE || forceUpdate) {  // the other pages would keep the last hero's
        // The totals are worked out anew before the texts are made, so that they fit the items
        // worn now.
        PartyManager::instance->ReCalculateDisplayBuff();
        HeroAttackText->text = UpgradeManager::GetHeroAttackEquipmentString(hero, level);
        HeroHPText->text = UpgradeManager::GetHeroHPEquipmentString(hero, level);
        HeroDefenseText->text = UpgradeManager::GetHeroDefenseDataString(hero, 0);
    }
}

// --- His level ---

void HeroViewController::ShowLevelUp() {
    // Levels are saved from 0 and shown from 1.
    HeroCollectProgressText->SetTerm("Level", {ToText(Save().h_heroLevels.Get(currID) + 1)});
    upgradeCost = UpgradeManager::HeroLevelUpCost(currID);
    upgradeFailureMessage = HeroLevelUpRefusal(currID);
    const int level = Save().h_heroLevels.Get(currID);
    if (IsHighestLevel(currID)) UpgradeButtonText->SetTerm("MaxLevel");
    else if (level >= Save().pl_playerLevel) UpgradeButtonText->SetTerm("LevelUp_NeedsPlayerLevel", {ToText(level + 2)});
    else UpgradeButtonText->SetTerm("LevelUp_Button");
    if (IsHighestLevel(currID)) LevelUpLook::ShowNoPrice(UpgradeCostText);
    else LevelUpLook::ShowPrice(UpgradeCostText, upgradeCost);
    // The tint only tells that he can't be levelled; UpgradeHero() still answers a click with the
    // reason.
    LevelUpLook::Tint(UpgradeButton, upgradeFailureMessage.empty());
}

void HeroViewController::UpgradeHero() {
    constexpr int LESSON_IS_DUE = 2;  // the save's tutorial phase
    if (!OwnsHero(currID)) return;
    // Works out the cost and the refusal anew; both are used below, so neither may date from when
    // the panel was opened.
    ShowLevelUp();  // coins may have come or gone meanwhile
    if (!upgradeFailureMessage.empty()) {
        return ReferenceAssets::instance->DisplayFailureMessage(upgradeFailureMessage, /*isSuccess=*/false);
    }
    // A player who levels a hero on his own while the lesson is due has no more need of it: the
    // phase goes from 2 to 3. While the lesson is running, the phase is left to it.
    if (Save().t_tutorialPhase == LESSON_IS_DUE && !TitleViewMenuManager::instance->IsTeaching(TitleViewMenuManager::UPGRADE_HERO))
        TitleViewMenuManager::StoreTutorialPhase(LESSON_IS_DUE + 1);
    PlayerSaveDataManager::instance->UpdateCoin(upgradeCost, /*add=*/false);
    // The level after the step, still counted from 0; the mission gets it in that form.
    const int level = ++Save().h_heroLevels[currID];
    SaveChanged(Save().h_heroLevels);
    MissionManager::UpdateMissionStatus(Mission::MissionType::UpgradeHeroTo, level);
    CelebrateLevelUp();
    // Last, so that the cards, the abilities, the numbers and the next price all show the new
    // level and the coins that are left.
    Reload(/*currPage=*/true);
}

void HeroViewController::CelebrateLevelUp() {
    AudioManager::Play("Upgrade");
    LevelUpLook::Punch(HeroCollectProgressText);
    const Ref<Hero> model = PartyManager::instance->SpawnedHero;
    // The sound and the punch need no model, so they are done even while he is still loading; the
    // rest happens on the model.
    if (!model) return;
    model->charAnim->SetTrigger("Demo");
    // A child of the model, so it moves with him. Each level-up makes a new one, which removes
    // itself after its time.
    Content::Instantiate("HeroUpgradeParticle", model->object, model, [](const ContentHandle& made) {
        constexpr float LIFE = 2;  // seconds
        if (!made.Failed()) Destroy(made.GetObject(), LIFE);
    });
}

// --- Other screens ---

void HeroViewController::HeroDescriptionButtonOnClick(bool considerEquipment) {
    // The ID is copied at the click, so the page tells of this hero even if another is shown by
    // the time it opens.
    OpenPopUp<HeroDetailView>("HeroInfoPage", this, [=, id = currID](HeroDetailView& view) { view.Init(id, considerEquipment); });
}

void HeroViewController::TrialButtonOnClick() { OpenPopUp<TrialModeViewController>("TrialModePopUp", this); }

void HeroViewController::GoToShop() { ShopViewController::instance->ShowHeroSale(currID); }

void HeroViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(HeroNameText, HeroCollectProgressText, HeroAttackText, HeroHPText, HeroDefenseText, UpgradeButton, UpgradeButtonText,
           UpgradeCostText, PurchaseButton, HeroPurchaseCell, GoToShopButton, HeroCardContainer);
    FIELDS(abilityIconRef, abilityIconContainer, abilityIconContent, abilityBarRect, abilityBarFillImage, abilityPopUpView,
           abilityPopUpIconImage, abilityPopUpTitleText, abilityPopUpDescriptionText, abilityPopUpUnlockText);
    FIELDS(worldCameraTrans, cameraTransPos, cameraTransSkin, cameraTransSkin_RaidBoss, highlightImage, HeroRotateObject);
    FIELDS(CamBoothHolder, CamButtonCover, CamModeLandmarkArrowContainer, CamBoothButtonPanel, HeroMinionDisplayBtn, FaceToggle,
           FaceSelectPanel, CamRenderBlocker, CamRenderImg, IconCapViewObj, IconCaptureTargetArea, TakeIconTutorialObject);
    CALLS(SelectNextHero, UpgradeHero, HeroDescriptionButtonOnClick, TrialButtonOnClick, GoToShop, HideAbilityPopUp, Greet);
    CALLS(ReadyCamMode, SwapAnim, FaceToggleChanged, HideFaceSelectPanel, TakePhoto, SharePhoto, ClosePhoto, TakeIconPhotoButtonOnClick,
          CancelAvatarButtonOnClick, CancelTakeIconPhoto, TakeIconPhotoApply);
}

}  // namespace game
