#include "engine/drawing/pictures/Picture.h"
#include "engine/physics/Body.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/items/LootCard.h"
#include "game/run/items/PotionItem.h"
#include "game/run/maps/OnMap.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

using namespace game;

namespace {

class Items : public OnMap {
protected:
    void SetUp() override {
        OnMap::SetUp();
        Begin("TrapYard", /*withMinion=*/true);
        GoTo(At("spawnPoint", 0, 6), 2);
    }
    template <class T> static Ref<T> Drop(const std::string& key, const glm::vec3& place) {
        const Ref<Object> item = PoolingManager::instance->GetGameObject(Content::GetTemplate(key), Quest().coinContainer);
        item->SetPosition(place);
        return item->GetComponent<T>();
    }
    static Character& Follower() { return *InputController::instance->players->characters.at(1); }
};

TEST_F(Items, ACoinIsTakenOnceItHasLandedAndCountsAtTheEndOfItsFlight) {
    for (const int total : {7, 14}) {  // the second time it comes from the pool
        const Ref<CoinItem> coin = Drop<CoinItem>("Item_Coin", Leader().object->Position() + glm::vec3(0.8f, 0.8f, 0));
        coin->Init(7);
        World::Run(0.2);
        EXPECT_FALSE(coin->isEaten);
        ASSERT_TRUE(World::RunUntil([&] { return coin->isEaten; }, 0.5));
        coin->EatenByHero();  // as the end of the map does
        EXPECT_EQ(Quest().inGameCoin, total - 7);
        World::Run(0.3);
        EXPECT_EQ(Quest().inGameCoin, total);
        EXPECT_EQ(CoinItem::AvailableCoinCount, 0);
    }
}

TEST_F(Items, ACoinFliesOverNoWall) {
    std::vector<Ref<CoinItem>> coins;
    for (const float speed : {0.6f, 1.5f}) {  // as high and as far as a foe that falls beside the wall throws it
        coins.push_back(Drop<CoinItem>("Item_Coin", At("spawnPoint", 0, -0.4f) + glm::vec3(0, 1, 0)));
        coins.back()->Init(7);
        coins.back()->m_rigidbody->velocity = {0, 10, -speed};
    }
    World::Run(3);
    for (const Ref<CoinItem>& coin : coins) EXPECT_NEAR(coin->object->Position().y, 0, 0.3) << "it hangs in the air, or has left the map";
}

TEST_F(Items, ACoinThatIsLeftBehindCountsNoMore) {
    Drop<CoinItem>("Item_Coin", At("spawnPoint"))->Init(7);
    EXPECT_EQ(CoinItem::AvailableCoinCount, 1);
    GameManager::instance->BackToMainFromPause();
    Play("until TitleViewMenuManager 20; run 3; home");
    Enter();
    Play("until SelectAbilityView 20");
    EXPECT_EQ(CoinItem::AvailableCoinCount, 0) << "or all later foes would drop fewer";
}

TEST_F(Items, LooseChangeFallsBesideAllOtherCardsAndIsWorthWhatFoesDrop) {
    Play("learn SoapBubble; learn Prickly; run 0.2; learn LooseChange; run 0.2");
    Quest().valuePerCoin = 9;
    Leader().Damage();
    World::Run(0.1);
    const std::vector<Ref<CoinItem>> lying = Quest().coinContainer->GetComponentsInChildren<CoinItem>();
    ASSERT_EQ(lying.size(), 1);
    EXPECT_EQ(lying[0]->coinAmount, 9);
}

TEST_F(Items, APotionServesThePartyWhoeverTakesItButSPWaitsForTheSkill) {
    Leader().HP = Follower().HP = 1;
    Leader().skillSystem->isUsingSkill = true;
    const Ref<SPPotionItem> potion = Drop<SPPotionItem>("Item_SPPotion", Follower().object->Position());
    potion->Init();
    potion->SetReady();
    World::Run(0.1);
    EXPECT_EQ(Leader().HP, 1);
    Leader().skillSystem->isUsingSkill = false;
    World::Run(0.04);
    for (Character* member : {static_cast<Character*>(&Leader()), &Follower()})
        EXPECT_FLOAT_EQ(member->HP, 1 + 0.2f * member->Final(BuffType::MaxHP));
    EXPECT_FLOAT_EQ(Leader().skillSystem->currSP, Leader().skillSystem->maxSP / 2);
    EXPECT_FALSE(potion->object->Active());
}

TEST_F(Items, ALifebuoyBurstsAmongTheFoesOrGoesAfterTenSeconds) {
    Follower().cannotMove = true;
    const Ref<LifebuoyItem> left = Drop<LifebuoyItem>("Item_Lifebuoy", At("spawnPoint"));
    left->Init();
    World::Run(10.1);
    EXPECT_FALSE(left->object->Active());

    const Ref<Enemy> foe = Dummy(Leader().object->Position() + glm::vec3(2.5f, 0, 0));
    const Ref<LifebuoyItem> taken = Drop<LifebuoyItem>("Item_Lifebuoy", Leader().object->Position());
    taken->Init();
    taken->SetReady();
    EXPECT_NEAR(Lost(*foe), 6 * Leader().Final(BuffType::Attack), 0.01);
}

TEST_F(Items, ACardShowsOneRewardAtATime) {
    const Ref<LootCard> card =
        Instantiate(Content::GetTemplate("LootCard"), ReferenceAssets::instance->SafetyArea)->GetComponent<LootCard>();
    const auto shown = [&] {
        std::string names;
        for (const Ref<Object>& image : card->object->Child("CardImage")->Children())
            if (image->Active()) names += image->name;
        if (names == "CurrencyImage") names = card->CurrencyImage->picture->key;
        return names + (card->AmountText->object->Active() ? " " + card->AmountText->text : "");
    };
    using Type = LootData::Type;
    const std::pair<LootData, std::string> cases[] = {
        {{Type::Coin, 999}, "Icon_Coin x999"},        {{Type::Minion, 1}, "MinionImage"},          {{Type::Gem, 1000}, "Icon_Gem 1k"},
        {{Type::Ruby, 1250}, "Icon_Ruby 1.2k"},       {{Type::Equipment, 1, 2}, "EquipmentImage"}, {{Type::Emerald, 0}, "Icon_Emerald"},
        {{Type::Stone, 1350}, "EquipmentImage 1.4k"},
    };
    for (const auto& [loot, expected] : cases) {
        card->Init(loot);
        EXPECT_EQ(shown(), expected);
    }
    EXPECT_EQ(card->EquipmentImage->picture->key, "Icon_Stone");
}

}  // namespace
