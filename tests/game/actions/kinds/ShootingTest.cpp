#include "TestTemplate.h"
#include "Yard.h"
#include "engine/physics/Body.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/range/PatternRangeAttack.h"
#include "game/actions/range/ProjectileRangeAttack.h"
#include "game/run/flow/QuestManager.h"

using namespace game;

namespace {

// Notes its launch, and stays where it is.
struct Tracer : Projectile {
    struct Launch {
        int degrees;  // from the z axis
        double time;
        float speed, ySpeed;
    };
    static inline std::vector<Launch> launches;

    void Init(const Ref<CharactorAction>&) override {
        const glm::vec3 way = object->Forward();
        launches.push_back({static_cast<int>(std::round(glm::degrees(std::atan2(way.x, way.z)))), Time::now, speed, ySpeed});
    }
};

struct Shooting : Yard {
    template <class T> Ref<T> Shooter(const std::function<void(T&)>& author = {}) {
        const Ref<Object> bullet = TestTemplate("tracer");
        bullet->AddComponent<Tracer>();
        return Action<T>(hero, [&](T& action) {
            action.bulletPrefab = bullet;
            if (author) author(action);
        });
    }

    static std::vector<int> Directions() {
        std::vector<int> degrees;
        for (const Tracer::Launch& launch : std::exchange(Tracer::launches, {})) degrees.push_back(launch.degrees);
        return degrees;
    }
};

TEST_F(Shooting, TheAimLiesAheadUnlessItIsLocked) {
    const Ref<RangeAttack> shot = Shooter<RangeAttack>();
    for (const auto& [distance, ahead] : {std::pair(40.f, 5.f), {8.f, 2.f}}) {
        manager->targetCachedPosition = {distance, 0, 0};
        EXPECT_EQ(shot->GetTargetPos(), glm::vec3(0, 1, ahead));
    }
    shot->LockTarget = true;
    shot->Cast(nullptr);
    EXPECT_EQ(Directions(), std::vector{90});
}

TEST_F(Shooting, ABurstAddsItsShotsToAnAimedOneAndEndsWithItsUnit) {
    const Ref<BurstRangeAttack> burst = Shooter<BurstRangeAttack>();
    burst->Cast(nullptr);
    World::Run(1);
    std::vector<int> milliseconds;
    for (const Tracer::Launch& launch : std::exchange(Tracer::launches, {}))
        milliseconds.push_back(static_cast<int>(std::round(launch.time * 1000)));
    EXPECT_EQ(milliseconds, (std::vector{0, 0, 200, 400}));

    burst->Cast(glm::vec3(0, 0, 5));
    hero->isDying = true;
    World::Run(1);
    EXPECT_EQ(Tracer::launches.size(), 1u);
}

TEST_F(Shooting, FansAreCentredEvenWhenTheyOverlap) {
    const Ref<ScarlettSimpleRangeAttack> fan = Shooter<ScarlettSimpleRangeAttack>([](ScarlettSimpleRangeAttack& action) {
        action.shootPerOnce = 4;
        action.angle = 100;
        action.RandomAngle = false;
    });
    fan->Cast(nullptr);
    World::Run(0.1);
    fan->Cast(nullptr);
    World::Run(1);
    EXPECT_EQ(Directions(), (std::vector{-49, -49, -16, -16, 17, 17, 50, 50}));
}

TEST_F(Shooting, ABurstGrowsWithTheCoinsOfTheRun) {
    const Ref<BrustRangeAttackMultiAmount> burst = Shooter<BrustRangeAttackMultiAmount>();
    const Ref<QuestManager> run = Managers::Make<QuestManager>();
    for (const auto& [coins, value, shots] : {std::tuple(95, 7, 9), {500, 7, 15}, {0, 7, 1}, {95, 0, 1}}) {
        run->valuePerCoin = value;
        run->inGameCoin = coins * 7;
        burst->SetUpWhenCast();
        EXPECT_EQ(burst->shootPerOnce, shots) << coins;
    }
}

TEST_F(Shooting, ShellsComeDownOnTheNearestFoeInTheirTime) {
    Foe({3, 0, 0});
    Shooter<MuiltProjectileRangeAttack>([](MuiltProjectileRangeAttack& action) {
        action.UpdateCachedPositionBeforeShot = true;
    })->Cast(nullptr);
    ASSERT_EQ(Tracer::launches.size(), 5u);
    EXPECT_NEAR(Tracer::launches[4].ySpeed, 7.36, 0.01);
    EXPECT_FLOAT_EQ(Tracer::launches[4].speed, 2);
    EXPECT_EQ(Tracer::launches[4].degrees, 90);
}

TEST_F(Shooting, RingsLieAroundTheAimTheUnitOrEachOfSeveral) {
    const auto evenly = [](PatternRangeAttack& action) {
        action.randomAngle = false;
        action.angleBetween = 0.5f;
    };
    const Ref<PatternRangeAttack> ring = Shooter<PatternRangeAttack>(evenly);
    ring->Cast(nullptr);
    EXPECT_TRUE(Directions().empty());
    const Ref<Enemy> foe = Foe({9, 0, 0}), gone = Foe({-9, 0, 0});
    ring->Cast(foe);
    World::Run(1);
    EXPECT_EQ(Directions(), (std::vector{-21, 0, 21}));
    ring->arroundSelf = true;
    ring->Cast(foe);
    World::Run(1);
    EXPECT_EQ(Directions(), (std::vector{-29, 0, 29}));

    const Ref<PackagedRangeAttack> rings = Shooter<PackagedRangeAttack>(evenly);
    rings->targets = {foe->actionManager, gone->actionManager};
    rings->Cast(nullptr);
    Destroy(gone->object);
    World::Run(2);
    EXPECT_EQ(Directions(), (std::vector{80, 90, 100}));
}

}  // namespace
