#include <gtest/gtest.h>

#include "game/Managers.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

// Alder's model in the title scene.
class LooksTest : public testing::Test {
protected:
    Managers managers;
    LooksTest() {
        party = Object::Create("Party")->AddComponent<PartyManager>();
        Object::Create("Title")->AddComponent<TitleViewMenuManager>()->SetEnabled(false);  // there, but never started
        hero = Object::Create("Alder")->AddComponent<Hero>();
        hero->ID = 1;
        places = hero->object->AddComponent<HeroEquipmentPos>();
        for (int i = 0; i < EQUIP_POS_COUNT; ++i) {
            places->equipmentTransform.push_back(Object::Create("place" + std::to_string(i), hero->object));
            places->originalVisual.push_back(Object::Create("own" + std::to_string(i), hero->object));
        }
        party->SpawnedHero = hero;
    }
    std::string Shown(EquipPos pos) {
        const auto children = places->GetEquipmentTransform(pos)->Children();
        return children.empty() ? "" : children.front()->name;
    }
    bool OwnIsShown(EquipPos pos) { return places->originalVisual[static_cast<std::size_t>(pos)]->ActiveSelf(); }

    Ref<PartyManager> party;
    Ref<Hero> hero;
    Ref<HeroEquipmentPos> places;
};

TEST_F(LooksTest, ADefinitionDressesTheModelOnce) {
    const auto sword = party->equipmentDatabase->data[1];
    sword->ApplySkin(hero);
    sword->ApplySkin(hero);  // again before the first one is there
    World::Run(0.1);
    sword->ApplySkin(hero);
    World::Run(0.1);
    EXPECT_EQ(places->GetEquipmentTransform(EquipPos::Weapon)->ChildCount(), 1);
    EXPECT_EQ(Shown(EquipPos::Weapon), "Worn_FarmersBlade(Clone)");
    EXPECT_FALSE(OwnIsShown(EquipPos::Weapon));
    sword->ClearSkin(hero);
    EXPECT_EQ(Shown(EquipPos::Weapon), "");
    EXPECT_TRUE(OwnIsShown(EquipPos::Weapon));

    sword->ApplySkin(hero);
    sword->ClearSkin(hero);  // before it is there
    World::Run(0.1);
    EXPECT_EQ(Shown(EquipPos::Weapon), "");
    EXPECT_TRUE(OwnIsShown(EquipPos::Weapon));

    EquipmentDataTree forOthers;
    forOthers.visualEquips = {{EquipPos::Head, "Worn_StrawHat"}};
    forOthers.visualHeroOnly = {2};
    forOthers.ApplySkin(hero);
    EXPECT_FALSE(forOthers.IsHeroSkin(1));
    EXPECT_TRUE(OwnIsShown(EquipPos::Head));
}

TEST_F(LooksTest, ChosenLooksTakeTheWornItemsPlace) {
    constexpr int HEAD = 1;
    Save().GetCurrEquippings()[HEAD] = party->AddEquipment(3, 0, "", 0, 1);
    Save().SetEquipmentSkin(HEAD, 7);
    World::Run(0.1);
    EXPECT_EQ(Shown(EquipPos::Head), "Worn_WayfarersCap(Clone)");
    Save().SetEquipmentSkin(HEAD, 0);  // back to what is worn
    World::Run(0.1);
    EXPECT_EQ(Shown(EquipPos::Head), "Worn_StrawHat(Clone)");
    constexpr int WEAPON = 0;
    Save().GetCurrEquippings()[WEAPON] = party->AddEquipment(0, 0, "", 0, 1);
    party->InitEquipmentBuff();
    World::Run(0.1);
    EXPECT_EQ(Shown(EquipPos::Weapon), "Worn_TwigSword(Clone)");
    Save().SetEquipmentSkin(WEAPON, 1);
    World::Run(0.1);
    EXPECT_EQ(Shown(EquipPos::Weapon), "Worn_FarmersBlade(Clone)");
    EXPECT_EQ(places->GetEquipmentTransform(EquipPos::Weapon)->ChildCount(), 1);
    Save().SetEquipmentSkin(WEAPON, 0);
    World::Run(0.1);
    EXPECT_EQ(Shown(EquipPos::Weapon), "Worn_TwigSword(Clone)");
    Save().SetEquipmentSkin(8, -1);  // takes hair off that there never was
    Save().SetFaceSkin(4);
    EXPECT_EQ(Save().eq_skinSetting.at(1), (std::vector<int>{0, 0, 0, 0, 0, 0, 0, 0, -1, 4}));
}

TEST_F(LooksTest, ANewModelWearsTheChosenLooks) {
    Save().eq_skinSetting[1] = {0, 0, 0, 0, 279, 0, 0, 0, 275, 0};  // as after a restart
    party->InitEquipmentBuff();
    World::Run(0.1);
    EXPECT_EQ(Shown(EquipPos::ExtraHair), "Worn_BedHair_1(Clone)");
    EXPECT_EQ(Shown(EquipPos::Hip), "Worn_Sparks(Clone)");
}

TEST_F(LooksTest, ThePanelShowsWhatEquipmentAdds) {
    const auto stat = [&](const std::shared_ptr<Buff>& layer, BuffType type) { return layer->GetTypeValue(type); };
    party->InitEquipmentBuff();
    EXPECT_FLOAT_EQ(stat(party->TitleViewDisplayCalFinal, BuffType::Attack), 100);

    Save().GetCurrEquippings()[0] = party->AddEquipment(1, 0, "", 0, 1);  // attack 2, and 5 % more
    party->InitEquipmentBuff();
    party->ReCalculateDisplayBuff();  // as often as one likes
    EXPECT_FLOAT_EQ(party->heroEquipmentProperties.GetTypeValue(BuffType::Attack), 2);
    EXPECT_FLOAT_EQ(stat(party->TitleViewDisplayCalFinal, BuffType::Attack), (100 + 20) * 1.05f);
    EXPECT_FLOAT_EQ(stat(party->TitleViewDisplayCalFinal, BuffType::SPRate), 1);
    EXPECT_EQ(UpgradeManager::GetHeroAttackEquipmentString(*party->heroDatabase->datas[1], 0), "100 <color=#00FFFF>(+26)</color>");
}

}  // namespace
