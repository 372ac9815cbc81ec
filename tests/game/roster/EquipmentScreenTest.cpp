#include "ExpectLog.h"
#include "engine/drawing/Screen.h"
#include "engine/records/Preferences.h"
#include "engine/text/Texts.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/roster/Roster.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/cards/EquipmentDetailView.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/lists/EquipScrollViewController.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

EquipmentViewController& Pages() { return *EquipmentViewController::instance; }

void ToPage(const std::string& page, const std::string& fields = "{}") {
    ToRichTitle(fields);
    Play("press HeroTab; run 0.6; press " + page + "PageButton; run 0.9; mark");
}

// Scrolls to it without a finger, which would pull the bar up.
void Tap(int id) {
    const auto list =
        Pages().currPageIndex == EquipmentViewController::FUSE_PAGE
            ? Object::FindAnywhere("FusePage")->GetComponentsInChildren<EquipScrollViewController>(/*inactiveToo=*/false).at(0)
            : Pages().scrollView;
    const bool wasExtended = std::exchange(Pages().equipmentBarExtended, true);
    list->list->ScrollTo(static_cast<int>(std::ranges::find(list->items, Item(id)) - list->items.begin()));
    Play("run 0.04");
    Pages().equipmentBarExtended = wasExtended;
    Play("press EquipItem_" + std::to_string(id) + "; run 0.4");
}

void DoubleClick(std::string_view name) {
    const glm::vec2 at = Finger::Find(name)->GetComponent<Rect>()->ScreenBox().Centre();
    for (int click = 0; click < 2; ++click) {
        for (const char* action : {"down", "up"}) Finger::Pointer(action, at);
        World::Run(0.2);
    }
}

bool Wears(const std::string& look) { return static_cast<bool>(PartyManager::instance->SpawnedHero->object->FindDeep(look + "(Clone)")); }
bool IsListed(int id) { return std::ranges::count(Pages().scrollView->items, Item(id)) == 1; }

}  // namespace

TEST(EquipmentScreen, PutsOnSwapsAndTakesOff) {
    ToPage("Equip");
    EXPECT_TRUE(Wears("Worn_FarmersBlade"));
    Tap(15);
    Play("press UseButton");
    EXPECT_EQ(Save().GetCurrEquippings()[0], 15);  // before anything has flown
    EXPECT_FALSE(Finger::CanPress("Worn1"));
    Play("run 0.8");
    EXPECT_TRUE(Wears("Worn_HearthPoker") && !Wears("Worn_FarmersBlade"));
    EXPECT_TRUE(IsListed(1) && !IsListed(15));

    for (const int id : {20, 21}) {  // only one of this kind may be worn: it gives way to the other
        Tap(id);
        Play("press UseButton; run 0.8");
        EXPECT_EQ(Save().GetCurrEquippings()[0], id);
    }

    // What another hero wears comes off, too.
    Play("press HeroNext; run 1.5; press Worn0; run 0.4; expect UseButton \"Take off\"; press UseButton; run 0.4");
    EXPECT_EQ(Save().TryGetEquippings(4)[0], 0);
    EXPECT_FALSE(Wears("Worn_FarmersBlade") || Pages().EquipingTrans[0]->object->Active());

    // A hero who isn't owned gets nothing.
    Play("press HeroNext; run 1.5; press HeroNext; run 1.5");
    Tap(18);
    EXPECT_FALSE(Finger::CanPress("UseButton"));
    EXPECT_FALSE(Save().eq_skinSetting.contains(2));
}

TEST(EquipmentScreen, ActsOnTheItemThatIsShown) {
    ToPage("Equip");
    Tap(14);
    const std::int64_t price = Item(2)->UpgradeCost();
    DoubleClick("CloseItemButton");  // the head's slot lies there, too
    Play("until-gone CloseItemButton 0");
    Play("press HeroPageButton; run 0.4; press Worn1; run 0.4; press ItemUpgradeButton; gained eq_enhancementStone -6");
    Play("gained iap_coin " + std::to_string(-price));
    EXPECT_EQ(Item(2)->level, 4);
    EXPECT_EQ(Item(14)->level, 12);

    // A level moves it in the list, and its cell goes on to show another one.
    Play("key Back; press EquipPageButton; run 0.9");
    Tap(37);
    Play("press ItemUpgradeButton; mark; press dismantleBtn; run 0.4; press ConfirmItemButton; until-gone UseButton 1");
    Play("gained iap_coin 900; gained eq_enhancementStone 1; gained mp_equipmentMP 5");
    EXPECT_FALSE(Item(37));
    EXPECT_EQ(Save().eq_equipments.size(), 41);

    Tap(14);
    Save().eq_enhancementStone = 0;  // since the button was drawn
    Play("mark; press ItemUpgradeButton; kept iap_coin; kept eq_enhancementStone");
}

TEST(EquipmentScreen, GuardsWhatIsLockedLentOrWorn) {
    ToPage("Equip", R"({"eq_skinSetting": {"1": [0, 7, 0, 0, 0, 0, 0, 0, 0, 7], "4": [0, 7, 0, 0, 0, 0, 0, 0, 0, 0]}})");
    Tap(14);
    Play("press LockButton");
    EXPECT_FALSE(Finger::CanPress("dismantleBtn"));
    Play("press LockButton; key Back");
    EXPECT_FALSE(Preferences::Has("lockEquip_14"));

    Play("press Worn1; run 0.4; press dismantleBtn; run 0.4; until EquippingObj 0; press ConfirmItemButton; run 0.4; kept eq_equipments");
    Play("press ConfirmItemButton; run 0.2");
    EXPECT_EQ(Save().GetCurrEquippings()[1], 0);
    EXPECT_FALSE(Wears("Worn_WayfarersCap"));
    EXPECT_EQ(Save().SkinAt(4, 1), 0);
    EXPECT_EQ(Save().SkinAt(1, 9), 7);  // a face, not the item of that number

    Tap(41);
    Play("mark; press dismantleBtn; run 0.4; until-gone ConfirmItemButton 0; press UseButton; run 0.8; press Worn0; run 0.4");
    DateTime::SetClock(DateTime(2026, 3, 6, 1));
    Play("app pause; app resume; until-gone UseButton 5");
    GameManager::instance->CheckResourceExpire();
    EXPECT_FALSE(Item(41) || Pages().EquipingTrans[0]->object->Active());
    EXPECT_EQ(Save().GetCurrEquippings()[0], 0);
}

TEST(EquipmentScreen, FusesAfterEveryConsent) {
    ToPage("Fuse");
    Play("hold EquipItem_15 0.7; run 0.4; key Back");
    EXPECT_FALSE(Pages().fuseChoice.main);
    DoubleClick("EquipItem_32");  // the list of its materials comes in its place
    EXPECT_EQ(Pages().fuseChoice.main, Item(32));
    EXPECT_EQ(Pages().fuseChoice.synthesisSource[0], -1);
    Play("press FuseMain; run 0.4");

    for (const int id : {11, 12, 13}) Tap(id);  // 12 has levels, and Tobin wears it
    Play("set load-delay 0.3; press SynthesisButton");
    Pages().Synthesis();
    Play("press ConfirmItemButton 2; until-gone ConfirmItemButton 1; press KeepItemButton 2; run 1; kept eq_equipments");
    Play("press SynthesisButton; press ConfirmItemButton 2; until-gone ConfirmItemButton 1; kept eq_equipments; press ConfirmItemButton 2");
    EXPECT_EQ(Item(11)->rare, Equipment::Rare::Rare);
    EXPECT_FALSE(Item(12) || Item(13));
    EXPECT_EQ(Save().TryGetEquippings(4)[6], 0);
    Play("run 2; until-gone ConfirmItemButton 0; press SynthesisRecordContainer; run 0.3");
    EXPECT_EQ(Pages().fuseScrollView[1]->items, (ItemList{Item(11), Item(4)}));
    EXPECT_EQ(NewPlayerPrefs::GetInt("SynthesisRecord"), 11);

    Play("key Back; run 0.5; until-gone UIWorld_Blacksmith 0");
    EXPECT_EQ(Pages().currPageIndex, EquipmentViewController::EQUIP_PAGE);
}

TEST(EquipmentScreen, BreaksThroughAtTheHighestLevel) {
    ToPage("Fuse");
    for (const int id : {18, 16}) Tap(id);  // level 49 of 50, with two slots
    Play("press SynthesisButton; run 0.4; kept eq_equipments");
    Save().eq_enhancementStone = 100;
    Play("hold FuseMain 0.7; run 0.4; press ItemUpgradeButton; key Back; run 3; press SynthesisButton");
    EXPECT_FALSE(Item(16));
    ASSERT_TRUE(Items::Potential(*Item(18)));
    Play("until SkillDesc 3; run 0.1; press Item_Breakthrough_popup");
    const std::string told = Object::FindAnywhere("SkillDesc")->GetComponent<Text>()->text;
    EXPECT_TRUE(told.find('+') != std::string::npos && told.find('<') == std::string::npos) << told;
    Play("press Item_Breakthrough_popup; until-gone SkillDesc 0; run 1");

    const int twin = PartyManager::instance->AddEquipment(Item(18)->dataTreeID, 4, "", 0, 1);
    Pages().Refresh();
    for (const int id : {18, twin}) Tap(id);
    Play("mark; press SynthesisButton; press KeepItemButton 2; run 1; kept eq_equipments");  // the potential may be a good one
    Play("press SynthesisButton; press ConfirmItemButton 2; run 1");
    EXPECT_FALSE(Item(twin));
}

TEST(EquipmentScreen, BadgesFollowTheSave) {
    ToPage("Fuse");
    for (const int id : {6, 7, 20, 25, 31, 32, 4}) Pages().RemoveEquipment(Item(id));
    EXPECT_TRUE(Pages().SubNotiIcons[2]->ActiveSelf());
    for (const int id : {11, 12, 13}) Tap(id);
    Play("press SynthesisButton; press ConfirmItemButton 1; run 0.1; press ConfirmItemButton 1; run 2");
    PartyManager::instance->AddEquipment(49, 4, "", 0, 3);
    Play("run 0.1");
    EXPECT_FALSE(Pages().SubNotiIcons[2]->ActiveSelf());

    EXPECT_TRUE(Pages().SubNotiIcons[1]->ActiveSelf());
    PlayerSaveDataManager::instance->UpdateEnhancementStone(300, /*add=*/false);
    Play("run 0.1");
    EXPECT_TRUE(Pages().SubNotiIcons[1]->ActiveSelf());  // a slot is free, and something fits
    for (int& id : Save().eq_hero_equippings[1]) id = std::max(id, 1);
    Pages().Refresh();
    EXPECT_FALSE(Pages().SubNotiIcons[1]->ActiveSelf());
}

TEST(EquipmentScreen, DressesTheHero) {
    ToPage("Skin");
    EXPECT_TRUE(IsListed(9) && !IsListed(10));                                 // one of five straw hats
    EXPECT_FALSE(IsListed(2) || IsListed(42) || IsListed(40) || IsListed(4));  // shown, the twig, a face, no look
    Tap(37);
    EXPECT_TRUE(Wears("Worn_PartyHat") && !Wears("Worn_WayfarersCap"));
    Play("press Look1; run 0.4");
    EXPECT_FALSE(Finger::CanPress("InitSkinCell_25"));
    Play("press InitSkinCell_57; run 0.2");
    EXPECT_TRUE(Wears("Worn_WayfarersCap") && !Wears("Worn_PartyHat"));

    Play("press Face2; save eq_skinSetting/1/9 2; press Face3; run 0.4; press buyConfirmShopBtn; press Face3 3; save eq_skinSetting/1/9 3");
    Play("gained iap_coin -100000; save eq_skinPose/5/1000 1");
    EXPECT_FALSE(Object::FindAnywhere("Face8"));

    Play("press HeroNext; run 1.5");
    EXPECT_TRUE(Wears("Worn_FarmersBlade"));
    Play("press EquipPageButton; press SetEffectButton 1; expect StatCrit/value 13%; key Back");  // 5% without the sword's power
    Play("key Back");
    EXPECT_EQ(TitleViewMenuManager::instance->lastViewIndex, TitleViewMenuManager::WORLD_TAB);
}

TEST(EquipmentScreen, ALookThatLoadsForAModelWhichLeavesHoldsNothing) {
    ToPage("Skin");
    Play("set load-delay 1; press HeroNext; press EquipItem_37; run 5");
    EXPECT_EQ(ReferenceAssets::instance->UIBlockCount(), 0);
}

TEST(EquipmentScreen, SortsFiltersAndPullsTheBarUp) {
    NewPlayerPrefs::SetInt("SortingEquipmentOption", 0);
    ToPage("Equip");
    EXPECT_EQ(Pages().scrollView->items.at(3), Item(17));  // Mythic, of level 1
    Play("press SortButton; run 0.4; press OnlyHats; press CancelSortButton");
    EXPECT_TRUE(IsListed(14));

    Play("drag EquipItem_15 0 300; run 1.2");
    EXPECT_TRUE(Pages().equipmentBarExtended);
    EXPECT_FALSE(Pages().DetailView);
    Play("drag EquipItem_15 0 -600; run 1.2");
    EXPECT_FALSE(Pages().equipmentBarExtended);

    Play("press SortButton; run 0.4; press OnlyRings; press ByLevel; press ApplySortButton");
    EXPECT_EQ(Pages().scrollView->items, (ItemList{Item(14), Item(12), Item(13), Item(11)}));
    EXPECT_EQ(NewPlayerPrefs::GetInt("SortingEquipmentOption"), 1);
}

TEST(EquipmentScreen, EveryItemsCardFitsTheShortestScreen) {
    ToPage("Equip");
    Play("window 1600 900");
    const Ref<EquipmentCell> cell = Pages().EquipingTrans[0];
    for (const auto& kind : PartyManager::instance->equipmentDatabase->data) {
        if (kind->SkinOnly) continue;
        SCOPED_TRACE(kind->Name);
        cell->equipment = Item(28);  // of the lowest rarity, whose lines are the longest
        cell->equipment->dataTreeID = kind->ID;
        cell->ShowEquipmentDetailView();
        World::Run(0.4);
        EXPECT_LT(Object::FindAnywhere("CloseItemButton")->GetComponent<Rect>()->ScreenBox().max.y, Screen::Height());
        for (const Ref<Text>& text : Pages().DetailView->object->GetComponentsInChildren<Text>(/*inactiveToo=*/true))
            EXPECT_EQ(text->Plain().find_first_of("{_"), std::string::npos) << text->Plain();
        Play("key Back");
    }
}

TEST(EquipmentScreen, TheLessonToldAgainChangesNothing) {
    ToPage("Equip", R"({"p_usingMinion": [8192, 4, 6]})");
    Play("press EquipHelpButton; press LessonButton 1");
    for (int panel = 1; panel <= 17; ++panel) Play(Format("until AddMinion{0} 5; run 0.6; press AddMinion{0}", panel));
    Play("home; kept eq_hero_equippings; kept p_usingMinion");
}

// Another device of the player has got it.
TEST(EquipmentScreen, AnItemOfALaterVersionCanOnlyBeWorn) {
    ToRichTitle();
    Item(1)->dataTreeID = 7777;
    Play("press HeroTab; run 0.6; press EquipPageButton; run 0.4; press Worn0; run 1");
    EXPECT_FALSE(Finger::CanPress("ItemUpgradeButton"));
    Play("press EquipItem_15; press UseButton 2; run 2; save eq_hero_equippings/1/0 15");
}

TEST(EquipmentScreen, MendsABrokenSave) {
    ToRichTitle();
    Save().SetCurrEquipping(4, 777);
    Item(28)->ID = 0;
    Item(29)->dataTreeID = 7777;
    ExpectLog("Remove error Equipings: 777");
    Play("press HeroTab; run 0.6; press EquipPageButton; run 0.4; save eq_hero_equippings/1/4 0; press FusePageButton; run 0.4");
    EXPECT_TRUE(IsListed(28) && !IsListed(29));
}
