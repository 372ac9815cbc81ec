#include "Field.h"
#include "game/combat/Units.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/data/abilities/BuffScriptableObject.h"

using namespace game;

namespace {

class TickCounter : public Component, public TaskSource {
public:
    int ticks = 0;
    void Count() { ++ticks; }
    void DescribeTasks(TreeTasks& tasks) override { tasks("Count", &TickCounter::Count); }
};

struct EnemyTrees : Field {
    // It stands ready, with a buff to run in.
    Ref<BasicAI> Thinker(const std::string& tree, const glm::vec3& place = {0, 0, 6}, UpdatePriority priority = UpdatePriority::EachFrame) {
        const Ref<Enemy> enemy = Spawn("Thornling", place, [&](Enemy& made) {
            const Ref<BasicAI> ai = made.GetComponent<BasicAI>();
            const auto script = std::make_shared<TreeScript>();
            FromJson(tree, *script);
            made.object->AddComponent<TickCounter>();
            ai->panda->SetScript(script);
            ai->updatePriority = priority;
            ai->runBuff = std::make_shared<BuffScriptableObject>();
            ai->runBuff->buff = MakeBuff({{BuffType::MovingSpeed, 1}});
            SetAnimator(made, R"({"use": "Enemy", "states": {"Appear": null}})");
        });
        return enemy->GetComponent<BasicAI>();
    }
};

TEST_F(EnemyTrees, ThinkInTurnsByTheirPriority) {
    const struct {
        int normal, low;
        int normalTicks, lowTicks;  // of each, in 180 frames
    } cases[] = {{3, 0, 30, 0}, {20, 2, 15, 30}, {0, 15, 0, 12}};
    for (const auto& each : cases) {
        std::vector<Ref<BasicAI>> all;
        for (int i = 0; i < each.normal + each.low; ++i)
            all.push_back(Thinker(R"("Count")", {i - 10, 0, 9}, i < each.normal ? UpdatePriority::Normal : UpdatePriority::Low));
        World::Run(3.6);
        for (const Ref<BasicAI>& ai : all) {
            const int expected = ai->updatePriority == UpdatePriority::Normal ? each.normalTicks : each.lowTicks;
            EXPECT_NEAR(ai->GetComponent<TickCounter>()->ticks, expected + 1, 1) << each.normal << " and " << each.low;
            ai->character->Destroy();
        }
        World::Frame();
        EXPECT_TRUE(enemies->AINormal.empty() && enemies->AILow.empty());
    }
}

TEST_F(EnemyTrees, TasksTakeItWhereTheySay) {
    const struct {
        const char* task;
        float nearest, farthest;  // metres from the hero, from 6
    } cases[] = {
        {"WalkToTarget(9, 2)", 1.7f, 2},       {"WalkToTarget(0.5, 2)", 4.4f, 5},
        {"RunToTarget(0.5, 2)", 3, 3.8f},      {"FleeFromTarget(9, 8)", 6.1f, 18},
        {"FleeRunFromTarget(9, 8)", 6.1f, 18}, {"WalkToRandom(1, 3)", 5.99f, 6.01f},
        {"RunToTargetHorse(1, 1)", 0, 30},     {"RepositionRunFromTarget(9, 3)", 1.9f, 4.1f},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.task);
        const Ref<BasicAI> ai = Thinker(std::string(R"(["FindPlayer", ")") + each.task + R"(", "Count"])");
        const double began = Time::now;
        ASSERT_TRUE(World::RunUntil([&] { return ai->GetComponent<TickCounter>()->ticks > 0; }, 8));
        EXPECT_GE(Apart(ai->character, hero), each.nearest);
        EXPECT_LE(Apart(ai->character, hero), each.farthest);
        EXPECT_EQ(Time::now - began > 5, std::string_view(each.task).starts_with("RunToTargetHorse"));
        EXPECT_TRUE(ai->character->buffs.empty()) << "it has stopped running";
        ai->character->Destroy();
        hero->agent->Warp({0, 0, 0});
    }
}

TEST_F(EnemyTrees, NothingIsLeftOfATaskThatIsBrokenOff) {
    const Ref<BasicAI> runner = Thinker(R"T(["CheckMovable", "FindPlayer", "RunToTarget(9, 0.1)"])T", {0, 0, 15});
    const Ref<BasicAI> turner = Thinker(R"(["CheckMovable", "FindPlayer", "FaceTarget"])", {5, 0, 0}, UpdatePriority::Normal);
    const float speed = runner->character->selfBaseProperties.GetTypeValue(BuffType::MovingSpeed);
    for (int stun = 0; stun < 3; ++stun) {
        turner->object->LookAt({9, 0, 0});
        World::Run(0.4);
        EXPECT_FLOAT_EQ(runner->character->agent->speed, 2 * speed);
        EXPECT_EQ(enemies->AIPerFrame.size(), 2u);
        runner->character->ApplyStun(0.1f);
        turner->character->ApplyStun(0.1f);
        EXPECT_FLOAT_EQ(runner->character->agent->speed, speed);
        EXPECT_EQ(enemies->AIPerFrame, std::vector{runner->panda});
    }
}

TEST_F(EnemyTrees, AQueuedSkillWaitsUntilItsUnitIsFree) {
    const Ref<BasicAI> ai = Thinker(R"("Count")");
    const Ref<CountedAction> skill = AddAction(*ai->character);
    const int number = static_cast<int>(ai->character->actionManager->actions.size()) - 1;
    EXPECT_TRUE(ai->GetControlable());
    ai->UseSkills(number);
    EXPECT_FALSE(ai->GetControlable()) << "its tree would begin something else";
    ai->character->ApplyStun(0.5f);
    World::Run(0.4);
    EXPECT_EQ(skill->casts, 0);
    World::Run(0.2);
    EXPECT_EQ(skill->casts, 1);
    EXPECT_FALSE(ai->isNotReapeted(number));
    EXPECT_TRUE(ai->isNotReapeted(number));
}

TEST_F(EnemyTrees, AHurtEnemyFindsThePartyAnywhere) {
    const Ref<BasicAI> ai = Thinker(R"("Count")", {15, 0, 15});
    EXPECT_FALSE(ai->FindPlayer());
    ai->character->HP -= 1;
    EXPECT_TRUE(ai->FindPlayer());
}

TEST_F(EnemyTrees, EnemiesStayInTheirWaveAreFrozenAtADefeatAndCanBeSweptAway) {
    const Ref<Object> wave = Object::Create("wave");
    const Ref<Enemy> enemy = Spawn("Thornling", {0, 0, 9}, [&](Enemy& made) { made.object->SetParent(wave); });
    enemies->NewEnemyInit(enemy, nullptr, false);
    ASSERT_EQ(wave->ChildCount(), 1);
    EXPECT_EQ(enemies->enemyGroups, std::vector{wave->Child(0)->GetComponent<EnemyGroup>()});

    enemies->StopAllSnake();
    World::Run(1.5);
    EXPECT_NEAR(PlaceOf(enemy).z, 9, 0.05f);
    enemies->RestartAllSnake();
    World::Run(1);
    EXPECT_LT(PlaceOf(enemy).z, 7.5f);
    EXPECT_LE(enemy->immuneTimer, 0);

    Content::FailNext("EnemyDeathFX");  // they go without their puff
    ExpectLog("EnemyDeathFX");
    enemies->ForceRemoveEnemies();
    World::Run(0.1);
    EXPECT_FALSE(enemy);
    EXPECT_EQ(wave->ChildCount(), 0);
    EXPECT_FALSE(enemies->isCheckingEmptyEnemy) << "the coins were pulled";
}

}  // namespace
