#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/Roster.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/cards/EquipmentIcon.h"
#include "game/shell/screens/ReferenceAssets.h"

using namespace game;

template <class T> static Ref<T> MakeCard(const char* key) {
    return Instantiate(Content::GetTemplate(key), ReferenceAssets::instance->SafetyArea)->GetComponent<T>();
}

TEST(Cards, ShowWhatTheSaveHolds) {
    ToRichTitle();
    Save().h_heroLevels[4] = Save().pl_playerLevel;
    const int highest = Save().p_minionLevels[14] = UpgradeManager::MinionMaxLevel(CharacterRarity::Normal);
    const struct {
        int id;
        bool isHero, isLocked, isUpgradable;
        std::string level, progress;  // no progress: no bar
    } cases[] = {
        {1, true, false, true, "Level 13", ""},     {4, true, false, false, "Level 21", ""},     {2, true, true, false, "", ""},
        {1, false, false, true, "Level 4", "40/8"}, {13, false, false, false, "Level 2", "0/4"}, {8, false, true, false, "", ""},
        {14, false, false, false, "Max", "25"},
    };
    const auto card = MakeCard<CharacterCell>("CharacterCell");
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.id);
        card->Init(expected.id, /*_isUsing=*/false, expected.isHero);
        EXPECT_EQ(card->LockPanels[0]->Active(), expected.isLocked);
        EXPECT_EQ(card->UpgradableIcon->Active(), expected.isUpgradable);
        EXPECT_EQ(card->LevelText->text, expected.level);
        EXPECT_EQ(card->CollectProgress->object->Active() ? card->CollectProgressText->text : "", expected.progress);
    }
    card->Refresh();
    EXPECT_EQ(card->level, highest);
    EXPECT_EQ(MissionManager::instance->maxLevelMisions, std::vector{14});
}

TEST(Cards, OfAnotherPlayersItemTellItsPotentialAndOfferNothing) {
    ToRichTitle();
    const auto item = std::make_shared<Equipment>(*Item(15));
    item->DecoUpgrade(/*save=*/false);
    ReferenceAssets::instance->DisplayNewEquipmentView(item, /*showNewLabel=*/false, /*myEquipment=*/false);
    Play("until DecoDescLabel 1; run 0.5; until-gone ItemUpgradeButton 0; until-gone dismantleBtn 0; until-gone UseButton 0");
    EXPECT_NE(Finger::Read("DecoDescLabel").find('+'), std::string::npos);
    Play("key Back; until-gone DecoDescLabel 0");
}

TEST(Cards, OfABadRecordAreEmpty) {
    ToRichTitle();
    const auto card = MakeCard<CharacterCell>("SimpleCharacterCell");
    card->SimpleInit(7777, /*_isHero=*/false, -3, 1 << 30);
    card->SimpleDisplayMinionOnClick();
    EXPECT_FALSE(card->IconImage->picture);

    const auto icon = MakeCard<EquipmentIcon>("EquipmentIcon");
    icon->Init(-9, 77);
    EXPECT_FALSE(icon->EquipmentIconImage->picture);
    for (const auto& [kind, rarity] : {std::pair{7777, 1}, {1, 77}}) {
        ReferenceAssets::instance->DisplayNewEquipmentView(kind, rarity, /*showNewLabel=*/false);
        Play("until CloseCardButton 1; run 0.5");
        EXPECT_EQ(Finger::Read("UIMenuBox/slot/Head/Facts/NameText"), "");
        EXPECT_EQ(Object::FindAnywhere("NewItemCardView(Clone)")->GetComponent<Canvas>()->order,
                  1006);  // no higher for those that are closed
        Play("press CloseCardButton; until-gone CloseCardButton 1");
    }
}
