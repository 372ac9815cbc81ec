#include "Companions.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/items/MapItem.h"

using namespace game;

namespace {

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

// A leap has no set-up at its cast, so its template must ask for the new value.
TEST_F(Companions, ALeapGrowsWithItsMinionsAttack) {
    constexpr int BRISKET = 10;
    const Ref<Minion> lancer = Call(BRISKET);
    lancer->InitProperty(BuffType::Attack, 100);
    float damage = 0;
    lancer->actionManager->minionSpecialAttack->onDamagedAction.Add([&](const Ref<IDamagable>&, float taken) { damage = taken; });
    Foe();
    World::Run(3);
    EXPECT_NEAR(damage, 200, 40);
}

TEST_F(Companions, IciclesSlow) {
    constexpr int RIME = 11, FLURRY = 58;
    for (const int id : {RIME, FLURRY}) {
        Call(id);
        const Ref<Enemy> foe = Foe();
        const float before = foe->finalMovingSpeed;
        EXPECT_TRUE(World::RunUntil([&] { return foe->finalMovingSpeed < before; }, 8)) << id;
        Dismiss(foe);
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
