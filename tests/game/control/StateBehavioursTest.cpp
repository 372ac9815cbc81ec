#include "Field.h"
#include "game/combat/Units.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/enemies/HeadLook.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"

using namespace game;

namespace {

struct StateBehaviours : Field {
    // One visit of a state with these behaviours. A play of it is a second.
    static void Enter(Character& unit, const std::string& behaviours) {
        SetAnimator(unit, R"({"parameters": {"Count": 3, "Random": 0, "Timer": 0, "Level": -1, "CurrentSP": 0, "TargetDistance": -1,
            "Distance": -1, "Flag": false, "Rage": false, "IsUsingSkill": false, "BeingTargeted": false, "Go": "trigger"},
            "states": {"Tested": {"behaviours": {)" +
                              behaviours + R"(}}, "Idle": {}}})");
        World::Frame();
    }
    static void Leave(Character& unit) {
        unit.charAnim->Play("Idle");
        World::Frame();
    }
    // At half health and 40 SP, with two stacks of "Angry", and a foe 5 m away as its target.
    void SetUp() override {
        hero->HP /= 2;
        hero->skillSystem->AddSP(40);
        for (int i = 0; i < 2; ++i) hero->SetUpBuff(MakeBuff({{BuffType::Defense, 0.1f}}, "Angry"), nullptr, 0, false, false);
        hero->currTarget = foe;
    }
    Ref<Enemy> foe = Spawn("Thornling", {3, 0, 4}, [](Enemy& made) { made.GetComponent<BasicAI>()->panda->SetEnabled(false); });
};

TEST_F(StateBehaviours, CastWhenTheyShould) {
    const struct {
        const char* behaviours;
        const char* casts;  // of actions 0 and 1: after half a second, after a whole one, after leaving
    } cases[] = {
        {R"("CastBehaviour": {"Delay": 0.5})", "00 10 10"},
        {R"("CastBehaviour": {"skillNo": 1, "Delay": 100})", "00 00 01"},
        {R"("CastBehaviour": {"Delay": 99})", "00 00 00"},
        {R"("LoopCastBehaviour": {"Delay": 0.2})", "20 40 40"},
        {R"("CastIfTimeBehaviour": [{"Delay": 0.2}, {"skillNo": 1, "Delay": 0.7}], "TimerBehaviour": {})", "10 10 10"},
        {R"("RageCastBehaviour": [{}, {"skillNo": 1, "CastDifficulty": 2}], "SetBoolTimerBehaviour": {"boolName": "Rage", "Delay": 0.7})",
         "00 10 10"},
        {R"("RandomCastBehaviour": {"castChanceSet": [{"skillNo": 0}, {"skillNo": 1, "chance": 2}]})", "01 01 01"},
        {R"("RandomCastBehaviour": {"castChanceSet": [{"skillNo": 0}]})", "00 00 00"},
        {R"("CheckBuffCastBehaviour": {"skillNoIfNoBuff": 1, "buffToCheck": {"buff": {"buffName": "Angry"}}})", "10 10 10"},
        {R"("CheckBuffCastBehaviour": {"skillNoIfNoBuff": 1, "buffToCheck": {"buff": {"buffName": "Calm"}}})", "01 01 01"},
        {R"("CastNormalizedBehaviour": {"skillInfos": [{"normalizedTime": 0.7}, {"skillNo": 1}, {"normalizedTime": 1.5}]})", "01 11 11"},
        {R"("CastNormalizedCountBehaviour": {"skillInfos": [{"conditionOperator": "Equal", "count": 2}, {"skillNo": 1, "count": 3}]},
            "SetCountBehaviour": {"count": 2, "normalizedTime": 0.6})",
         "00 10 10"},
        {R"("CastHealthBasedNormalizedBehaviour": {"skillInfos": [{"maxHpPercent": 0.4}, {"skillNo": 1, "minHpPercent": 0.5, "maxHpPercent": 1}]})",
         "01 01 01"},
        {R"("CastConditionBehaviour": {"normalizedTime": 0.6, "castConditions": [{"castConditionType": "HealthLessThan", "value": 0.6},
            {"castConditionType": "ManaHigherThan", "value": 0.3}, {"castConditionType": "ComboLessThan", "value": 1},
            {"castConditionType": "CountBuffMoreThan", "stringValue": "ngr", "value": 1}]})",
         "00 10 10"},
        {R"("CastConditionBehaviour": {"castConditions": [{"value": 0.6}, {"castConditionType": "ManaLessThan", "value": 0.4}]})",
         "00 00 00"},
        {R"("TriggerSkillsBehaviour": {"skillNo": 1}, "BeforeCastBehaviour": {})", "01 01 01"},
    };
    const Ref<CountedAction> first = AddAction(*hero), second = AddAction(*hero);
    const auto counts = [&] { return std::to_string(first->casts) + std::to_string(second->casts); };
    for (const auto& each : cases) {
        first->casts = second->casts = 0;
        Enter(*hero, each.behaviours);
        World::Run(0.5);
        std::string seen = counts();
        World::Run(0.5);
        seen += " " + counts();
        Leave(*hero);
        EXPECT_EQ(seen + " " + counts(), each.casts) << each.behaviours;
    }
}

TEST_F(StateBehaviours, WriteTheirParameters) {
    const struct {
        const char* behaviours;
        const char* parameter;
        float within, after;  // half a second into the state, and after it
    } cases[] = {
        {R"("AnimatorAddCountBehaviour": {"CountName": "Count", "AddAmount": 2, "Delay": 0.1})", "Count", 5, 5},
        {R"("CountBehaviour": {})", "Count", 4, 4},
        {R"("CountBuffBehaviour": {"buffName": "Angry"})", "Count", 2, 2},
        {R"("SetSpecialAtkProbBehaviour": {})", "Count", -2, -2},
        {R"("CheckAvatarBehaviour": {"avatars": ["small", "", "large"], "intName": "Count"})", "Count", 1, 1},
        {R"("RandomChanceBehaviour": {"scale": 0, "reduce": 1})", "Random", -2.7f, -2.7f},
        {R"("SetBoolBehaviour": {"boolName": "Flag", "SetTrue": true, "triggerState": "OnExit"})", "Flag", 0, 1},
        {R"("SetAnimationTriggerBehaviour": {"trigger": "Go"}, "ClearTriggerBehaviour": {"triggerName": "Go", "triggerState": "OnExit"})",
         "Go", 1, 0},
        {R"("CheckBuffSetBoolBehaviour": {"BoolName": "Flag", "OnOff": true, "buffToCheck": {"buff": {"buffName": "Angry"}}})", "Flag", 1,
         1},
        {R"("CheckShieldSetBoolBehaviour": {"BoolName": "Flag", "ShieldName": "Bubble"})", "Flag", 1, 1},
        {R"("UpdateStateBehaviour": [{"actionState": "UseSkill"}, {"actionState": "Defence"}])", "IsUsingSkill", 1, 1},
        {R"("TimerBehaviour": {})", "Timer", 0.5f, 0.5f},
        {R"("SetLevelBehaviour": {})", "Level", 0, 0},
        {R"("SPAddBehaviour": {"sp": 15}, "SPUpdateBehaviour": {})", "CurrentSP", 55, 55},
        {R"("DistanceBehaviour": {})", "Distance", 5, 5},
        {R"("UpdateTargetDistanceBehaviour": {})", "TargetDistance", 5, 5},
        {R"("UpdateTargetDistanceBehaviour": {"triggerState": "OnUpdate"})", "TargetDistance", 0, 0},
    };
    hero->actionManager->specialAtkProb = 2.7f;
    for (const auto& each : cases) {
        Enter(*hero, each.behaviours);
        World::Run(0.5);
        EXPECT_NEAR(hero->charAnim->GetFloat(each.parameter), each.within, 0.01f) << each.behaviours;
        Leave(*hero);
        EXPECT_NEAR(hero->charAnim->GetFloat(each.parameter), each.after, 0.01f) << each.behaviours;
    }
}

TEST_F(StateBehaviours, ChangeTheirUnit) {
    const Ref<BasicAI> ai = foe->GetComponent<BasicAI>();
    const struct {
        Ref<Character> unit;
        const char* behaviours;
        std::function<bool()> holds;
        bool within, after;
    } cases[] = {
        {hero, R"("DefenceBehaviour": {})", [&] { return hero->isShieldOn; }, true, false},
        {hero, R"("DefenceBehaviour": {"UntilLenght": 0.4})", [&] { return hero->isShieldOn; }, false, false},
        {hero, R"("isUseSkillBehaviour": {}, "EndSkillBehaviour": {})", [&] { return hero->skillSystem->isUsingSkill; }, true, false},
        {hero, R"("SetMoveBehaviour": {}, "ShakeCameraBehaviour": {})", [&] { return hero->agent->Enabled(); }, false, true},
        {hero, R"("RestartAgentBehaviour": {})", [&] { return hero->agent->Enabled(); }, true, true},
        {hero, R"("IgnoreFollowingPointBehaviour": {})", [&] { return hero->allowForceMoving; }, false, true},
        {hero, R"("LockPartyHPUpdateBehaviour": {})", [&] { return QuestManager::instance->lockUpdatePartyHP; }, true, false},
        {hero, R"("LookTargetBehaviour": {"rotateSpeed": 5})", [&] { return hero->object->Forward().x > 0.59f; }, true, true},
        {hero, R"("StopBuffBehaviour": {"buffName": "Angry", "triggerState": "OnExit"})", [&] { return hero->buffs.empty(); }, false, true},
        {foe, R"("CheckHeroTargetBehaviour": {})", [&] { return foe->charAnim->GetBool("BeingTargeted"); }, true, true},
        {foe, R"("ReTargetBehaviour": [{}, {"targetGroup": "Ally"}])", [&] { return foe->currTarget == hero; }, true, true},
        {foe, R"("SetImmuneBehaviour": {"isImmune": true})", [&] { return foe->immuneTimer == 100; }, true, true},
        {foe, R"("SetRageBehaviour": {"Delay": 0.2})", [&] { return ai->rage; }, true, true},
        {foe, R"("EndWaitUntilBehaviour": {})", [&] { return ai->waitUntil; }, false, true},
    };
    for (const auto& each : cases) {
        Enter(*each.unit, each.behaviours);
        World::Run(0.5);
        EXPECT_EQ(each.holds(), each.within) << each.behaviours;
        Leave(*each.unit);
        EXPECT_EQ(each.holds(), each.after) << each.behaviours;
    }
}

TEST_F(StateBehaviours, AHeadFollowsTheTargetOnlySoFarAndComesBack) {
    const Ref<Object> head = foe->GetComponent<HeadLook>()->head;
    const auto degrees = [&] { return glm::degrees(glm::angle(head->LocalRotation())); };
    foe->object->LookAt({9, 0, 0});
    foe->currTarget = hero;
    Enter(*foe, R"("HeadLookBehaviour": {})");
    World::Run(1);
    EXPECT_NEAR(degrees(), 60, 3);
    Leave(*foe);
    World::Run(1);
    EXPECT_NEAR(degrees(), 0, 3);
}

TEST_F(StateBehaviours, AZoomEndsWhereItBegan) {
    const CameraController& eye = *CameraController::instance;
    for (int skill = 0; skill < 5; ++skill) {  // each before the camera is back from the last
        Enter(*hero, R"("ZoomBehaviour": {"targetZoom": 1.25, "restore": true})");
        World::Run(0.3);
        EXPECT_GT(eye.offsetFloat, 1.15f);
        Leave(*hero);
        World::Run(0.1);
    }
    World::Run(1);
    EXPECT_NEAR(eye.offsetFloat, 1, 0.021);

    QuestManager::instance->isBossState = true;  // a boss has its own zoom
    Enter(*hero, R"("ZoomBehaviour": {"targetZoom": 1.25, "restore": true})");
    World::Run(0.3);
    EXPECT_NEAR(eye.offsetFloat, 1, 0.021);
}

TEST_F(StateBehaviours, OutliveThePartyAndLetGoWithTheirUnit) {
    hero->Destroy();
    Enter(*foe, R"("LockPartyHPUpdateBehaviour": {}, "LookTargetBehaviour": {"LookAtPlayer": true}, "PuppetBehaviour": {},
        "StopBuffBehaviour": {"isTeam": true, "isHeroOnly": true}, "CheckHeroTargetBehaviour": {},
        "CheckBuffSetBoolBehaviour": {"isHeroOnly": true, "BoolName": "Flag", "buffToCheck": {"buff": {"buffName": "Angry"}}},
        "CheckBuffCastBehaviour": {"isHeroOnly": true, "buffToCheck": {"buff": {"buffName": "Angry"}}})");
    World::Run(0.1);
    EXPECT_TRUE(foe->charAnim->GetBool("Flag"));
    EXPECT_TRUE(QuestManager::instance->lockUpdatePartyHP);
    foe->Destroy();
    World::Frame();
    EXPECT_FALSE(QuestManager::instance->lockUpdatePartyHP);
}

}  // namespace
