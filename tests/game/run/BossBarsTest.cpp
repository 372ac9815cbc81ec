#include "engine/drawing/Camera.h"
#include "engine/views/Views.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/run/WholeRun.h"
#include "game/run/hud/BossCursor.h"
#include "game/run/hud/BossHPBar.h"
#include "game/run/hud/InGameExpBar.h"
#include "services/Ask.h"

using namespace game;

namespace {

class BossBars : public WholeRun {
protected:
    void SetUp() override {
        WholeRun::SetUp();
        Begin();
    }

    // One that stands still, with nothing that lessens a hit.
    static Ref<Boss> Meet(float HP, bool locks = false) {
        const Ref<Boss> boss = Object::Create("boss")->AddComponent<Boss>();
        boss->ID = 6;
        boss->HPLock = locks;
        boss->HPBarBreakImmuneTime = 1;
        boss->InitProperty(BuffType::MaxHP, HP);
        boss->HP = HP;
        Quest().InitBoss(boss, /*isLastBoss=*/true);
        return boss;
    }
};

TEST_F(BossBars, ShareTheHitPointsEvenly) {
    for (const auto& [HP, count] : {std::pair(1000.f, 1), {6000.f, 2}, {6250.f, 2}, {12000.f, 4}, {50000.f, 4}}) {
        Meet(HP);
        EXPECT_EQ(Quest().bossHPBarCount, count) << HP;
        EXPECT_FLOAT_EQ(Quest().CurrentBossHPBarAmount(), HP / static_cast<float>(count));
    }
}

TEST_F(BossBars, ALockedOneEndsAHitAndGivesARest) {
    const Ref<Boss> boss = Meet(7500, /*locks=*/true);
    boss->ReduceHPByDamage(7000);
    EXPECT_NEAR(boss->HP, 5000, 0.2f);
    Play("run 0.1; expect lastBossHPBarCountText \"X 2\"");
    EXPECT_TRUE(boss->HPBarImmuning);
    EXPECT_EQ(boss->HPBarBreakImmuneTimer, 1);
    EXPECT_EQ(Quest().bossBar->lastBossHPShieldHolder->ChildCount(), 2);
}

TEST_F(BossBars, ATrailFollowsHitsAndHealingBringsBarsBack) {
    const Ref<Boss> boss = Meet(7500);
    const BossHPBar& bar = *Quest().bossBar;
    World::Run(0.1);
    boss->HP = 1250;
    World::Run(0.4);
    EXPECT_EQ(std::pair(bar.lastBossHPImage->fill, bar.lastBossHPDarkImage->fill), std::pair(0.5f, 1.f));
    World::Run(1.4);
    EXPECT_EQ(bar.lastBossHPDarkImage->fill, 0.5f);

    boss->HP = 3750;
    Quest().BossHealHandle();
    EXPECT_EQ(Quest().bossHPBarCount, 2);
    boss->HP = 7500;
    Quest().BossRecoverHPAnim();
    Play("run 2; expect lastBossHPBarCountText \"X 3\"");
    EXPECT_TRUE(Quest().isBossState);
    EXPECT_EQ(bar.lastBossHPImage->fill, 1);
}

TEST_F(BossBars, TakeThePlaceOfTheExperienceBarUntilTheBossIsGone) {
    const Ref<Boss> boss = Meet(100);
    Play("run 1; expect bossNameText \"Old Tusk\"");
    EXPECT_FALSE(Quest().expBar->object->Active());
    Quest().EatAllCoinImmediately();  // gives nothing now, but must not keep later ones from it
    Quest().uncalculatedExp = 100;
    Quest().ClearBossCursors(boss, /*instantHide=*/false);
    Play("until SelectAbilityView 6");
    EXPECT_FALSE(Quest().bossBar->object->Active());
}

TEST_F(BossBars, ShowWhatTheBossSuffersAndTheTimeOfHisFightIsKept) {
    const glm::vec3 place = PartyManager::instance->SpawnedHero->object->Position() + glm::vec3(0, 0, 1.5f);
    const Ref<Boss> tusk = Instantiate(Content::GetTemplate("RefEnemy_OldTusk"), place, {1, 0, 0, 0})->GetComponent<Boss>();
    EnemyGenerateManager::instance->NewEnemyInit(tusk, nullptr, /*treasureEnemyCheckAvailable=*/false);
    Play("learn NettleRash");
    EXPECT_TRUE(World::RunUntil([] { return Quest().bossBar->lastBossBuffStatsCanvas->ChildCount() > 0; }, 8));

    tusk->HP = 1;
    ASSERT_TRUE(World::RunUntil([&] { return !tusk || tusk->isDying; }, 8));
    World::Run(1);
    EXPECT_TRUE(OperatorRead("Leaderboard/Live/BossFightRecord/MainStage-1/Old Tusk/Record").Exists());
}

TEST_F(BossBars, AnArrowPointsAtABossBeyondTheScreen) {
    const Ref<Boss> boss = Meet(100);
    const BossCursor& cursor = *Quest().bossCursors.at(boss);
    const auto arrowFor = [&](const glm::vec3& way) {
        boss->object->SetPosition(PartyManager::instance->SpawnedHero->object->Position() + way);
        World::Frame();
        return cursor.arrowImage->Enabled() ? cursor.GetComponent<Rect>()->Position() / glm::vec2(540, 960) : glm::vec2(0);
    };
    EXPECT_EQ(arrowFor({1, 0, 1}), glm::vec2(0));
    EXPECT_FLOAT_EQ(arrowFor({30, 0, 0}).x, 0.85f);
    EXPECT_FLOAT_EQ(arrowFor({-10, 0, 60}).y, 0.85f);
    EXPECT_FLOAT_EQ(arrowFor({20, 0, -80}).y, -0.85f) << "behind the camera";
}

TEST_F(BossBars, TheLeadersBarLeavesTheFaceOfABossFree) {
    const Ref<Boss> boss = Meet(100);
    const Ref<Object> eye = Object::Create("EyeL", boss->object);
    eye->SetLocalPosition({0, 1.4f, 0});
    const Ref<Character> leader = PartyManager::instance->SpawnedHero;
    const auto barWithBossAt = [&](const glm::vec3& way) {
        boss->object->SetPosition(leader->object->Position() + way);
        World::Run(1);
        return leader->HPBarBaseImage->rect->ScreenBox().Centre().y - Camera::Main()->WorldToScreen(leader->object->Position()).y;
    };
    EXPECT_LT(barWithBossAt({0, 0, 4}), 0) << "it hangs below his feet";
    EXPECT_GT(barWithBossAt({0, 0, -1.8f}), 0) << "the boss stands below him, and faces him";
    EXPECT_LT(barWithBossAt({6, 0, 0}), 0);
    GameManager::instance->currGameState = GameManager::GameState::GameOver;
    EXPECT_GT(barWithBossAt({0, 0, -1.8f}), 0) << "also after the run's end";
}

}  // namespace
