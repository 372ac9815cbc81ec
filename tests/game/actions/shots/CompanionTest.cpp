#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/items/MapItem.h"

using namespace game;

namespace {

// The test scene with its hero alone, who only watches.
struct Companions : testing::Test {
    Ref<Character> hero;

    void SetUp() override {
        const std::shared_ptr<Operation> loading = Scene::Load("TestScene");
        ASSERT_TRUE(World::RunUntil([&] { return loading->done && InputController::Leader(); }, 5));
        hero = InputController::Leader();
        hero->actionManager->actions.at(0)->action->actionRange = 0;
        for (const Ref<Character>& unit : FindAll<Character>())
            if (unit != hero) unit->Destroy();
        World::Frame();
    }

    Ref<Minion> Call(int id) {
        Ref<Minion> called;
        PartyManager::instance->AddMinion(id, hero->object->Position() + glm::vec3(1, 0, -1),
                                          [&](const Ref<Minion>& minion) { called = minion; });
        World::RunUntil([&] { return bool(called); }, 1);
        return called;
    }

    // It takes anything, and neither yields nor, unless asked to, fights.
    Ref<Enemy> Foe(bool fights = false) {
        const glm::vec3 place = hero->object->Position() + glm::vec3(0, 0, 3);
        const Ref<Enemy> foe =
            EnemyGenerateManager::instance->SummonNewEnemy(place, Content::GetTemplate("RefEnemy_Thornling"), /*elite=*/false);
        foe->InitProperty(BuffType::MaxHP, 1e4f);
        foe->InitProperty(BuffType::RepelResist, 0);
        foe->HP = 1e4f;
        if (!fights) foe->ApplyStun(NEVER);
        return foe;
    }

    void Dismiss(const Ref<Character>& foe) {
        foe->Destroy();
        for (const Ref<Minion>& minion : FindAll<Minion>()) minion->Destroy();  // one that dies would come back
        World::Run(2);
    }
};

TEST_F(Companions, EachUsesItsSpecialAndDealsAboutWhatItsRowSays) {
    constexpr int SECONDS = 36;
    for (const auto& row : PartyManager::instance->minionDatabase->datas) {
        if (row->rare == CharacterRarity::NotAvailable) continue;
        SCOPED_TRACE(row->Name);
        const Ref<Minion> minion = Call(row->ID);
        const Ref<Enemy> foe = Foe();
        const Ref<CharactorAction> special = minion->actionManager->minionSpecialAttack;
        const float expected = minion->selfBaseProperties.GetTypeValue(BuffType::Attack) / 1.2f * SECONDS;
        int casts = 0;
        if (special) special->onCastEnd.Add([&] { ++casts; });  // some raise no `onCast`
        for (int i = 0; i < SECONDS / 6; ++i) {
            hero->HP = hero->Final(BuffType::MaxHP) * 0.99f;  // for the healers
            World::Run(5);
            hero->currTarget = foe;
            minion->actionManager->TriggerFollowPlayerSkillActions();
            minion->actionManager->TriggerOnClickAction();
            World::Run(1);
        }
        const float share = (1e4f - foe->HP) / expected;
        EXPECT_TRUE(!special || casts > 2);
        EXPECT_NEAR(share, 1.2, 0.45);  // a healer's time goes into heals, the others' specials add to it
        Dismiss(foe);
    }
}

TEST_F(Companions, BeesStingWithTheirKeepersAttackOnlyWhenHeListsThemAndAllLeave) {
    constexpr int BUMBLE = 19, GOURD = 57;
    for (const auto& [id, sting] : {std::pair(BUMBLE, 1.5f * 0.5f), {GOURD, 100 * 0.12f}}) {
        const Ref<Minion> keeper = Call(id);
        keeper->InitProperty(BuffType::Attack, 100);
        const Ref<Enemy> foe = Foe();
        World::Run(3);
        const std::vector<Ref<Minion>> all = FindAll<Minion>();
        ASSERT_EQ(all.size(), 3u);
        EXPECT_NEAR(all.back()->actionManager->actions[0]->action->actionValue, sting, sting * 0.15f) << id;
        foe->Destroy();
        World::Run(5);
        EXPECT_EQ(FindAll<Minion>().size(), 1u);
        keeper->Destroy();
    }
}

TEST_F(Companions, AScarecrowDrawsTheBlows) {
    constexpr int SLATE = 35;
    const Ref<Enemy> foe = Foe(/*fights=*/true);
    std::string struck;  // for each blow: s at the scarecrow, p at one of the party
    foe->actionManager->actions.at(0)->action->onCast.Add([&] { struck += foe->currTarget.As<Hero>() ? 'p' : 's'; });
    Call(SLATE);
    World::Run(9);
    EXPECT_TRUE(struck.starts_with('s') && struck.ends_with('p')) << struck;
}

TEST_F(Companions, KnockedOutCoinsCountAsDroppedOnes) {
    constexpr int TRUFFLE = 67;
    QuestManager::instance->valuePerCoin = 7;
    Call(TRUFFLE);
    Foe();
    World::Run(3);
    QuestManager::instance->EatAllCoin();
    World::Run(2.5);
    EXPECT_EQ(QuestManager::instance->inGameCoin, 14);
    EXPECT_EQ(CoinItem::AvailableCoinCount, 0);
}

TEST_F(Companions, ShieldsAreHandedOutAgainAndDontPileUp) {
    constexpr int LINNET = 20, TUCK = 50;
    for (const auto& [id, taken] : {std::pair(LINNET, 3.f), {TUCK, 0.f}}) {
        Call(id);
        const Ref<Enemy> foe = Foe();
        const auto hit = [&](float damage) {
            return hero->ITakeDamage(Side::Enemy, damage, DamageKind::Pure, 0, /*showText=*/false, /*ignoreImmune=*/true);
        };
        std::size_t parts = 0;
        for (int i = 0; i < 3; ++i) {
            World::Run(13);
            EXPECT_FLOAT_EQ(hit(5), taken) << id;
            hit(20);
            if (i == 0) parts = hero->object->Components().size() + hero->object->Children().size();
        }
        EXPECT_EQ(hero->object->Components().size() + hero->object->Children().size(), parts) << id;
        Dismiss(foe);
    }
}

TEST_F(Companions, BesideTickTockWhirlsAtHisChimeAlone) {
    constexpr int TICK = 88, TOCK = 89;
    Save().p_usingMinion = {TICK, TOCK, PartyManager::EMPTY_MINION_INDEX};
    const Ref<Minion> tock = Call(TOCK);
    int whirls = 0;
    tock->actionManager->minionSpecialAttack->onCast.Add([&] { ++whirls; });
    Foe();
    World::Run(8);
    tock->actionManager->TriggerOnClickAction();
    EXPECT_EQ(whirls, 0);
    Call(TICK);
    World::Run(10);
    EXPECT_EQ(whirls, 2);
}

}  // namespace
