// Actions that give, heal and change instead of striking, and what rides on actions.
#include "Yard.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/GroundPreview.h"
#include "engine/drawing/renderers/Part.h"
#include "game/actions/buffs/HealthActions.h"
#include "game/actions/buffs/StackActions.h"
#include "game/actions/extensions/ActionExtention.h"
#include "game/actions/extensions/EquipmentActions.h"
#include "game/actions/extensions/PreviewAreaAnimation.h"
#include "game/actions/extensions/SkillAnimator.h"
#include "game/actions/utility/FormActions.h"
#include "game/actions/utility/SceneActions.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/party/PartyManager.h"

using namespace game;

namespace {

struct Support : Yard {
    Ref<Minion> caster = Join({1, 0, 0}), other = Join({2, 0, 0});

    static std::shared_ptr<BuffScriptableObject> Stronger(const std::string& name, float share = 0.5f) {
        const auto script = std::make_shared<BuffScriptableObject>();
        script->buff = MakeBuff({{BuffType::Attack, share}}, name);
        return script;
    }

    // For hero, caster and the other one: "x" where it holds.
    std::string Who(const std::function<bool(const Ref<Character>&)>& holds) {
        std::string marks;
        for (const Ref<Character>& member : party->characters) marks += holds(member) ? 'x' : '.';
        return marks;
    }
};

TEST_F(Support, ABuffGoesToWhomItsRowNames) {
    using Row = BuffScriptableObject;
    const std::pair<bool Row::*, const char*> cases[] = {{nullptr, ".x."},
                                                         {&Row::isTeamBuff, "xxx"},
                                                         {&Row::isTeamBuffExcludeSelf, "x.x"},
                                                         {&Row::toHeroBuff, "x.."},
                                                         {&Row::toMinionBuff, ".xx"}};
    for (const auto& [flag, receivers] : cases) {
        const auto script = Stronger(receivers);
        if (flag) (*script).*flag = true;
        Action<AddBuff>(caster, [&](AddBuff& action) { action.buffScriptObject = script; })->Cast(other);
        EXPECT_EQ(Who([&](const Ref<Character>& unit) { return unit->CheckContainBuff(script->buff); }), receivers);
        Action<StopBuff>(caster, [&](StopBuff& action) { action.buffScriptObject = script; })->Cast(other);
        EXPECT_FALSE(caster->CheckContainBuff(script->buff));
    }
}

TEST_F(Support, AHealGoesToWhomItNamesByTheCastersHealth) {
    const std::pair<TeamHealTarget, const char*> cases[] = {{TeamHealTarget::Self, ".x."},
                                                            {TeamHealTarget::WholeTeam, "xxx"},
                                                            {TeamHealTarget::Hero, "x.."},
                                                            {TeamHealTarget::Minions, ".xx"},
                                                            {TeamHealTarget::ExcludeSelf, "x.x"}};
    caster->InitProperty(BuffType::MaxHP, 50);
    const Ref<TeamHealingAction> heal =
        Action<TeamHealingAction>(caster, [](TeamHealingAction& action) { action.healthPercentage = 0.2f; });
    for (const auto& [whom, healed] : cases) {
        hero->HP = caster->HP = other->HP = 1;
        heal->healTarget = whom;
        heal->Cast(nullptr);
        EXPECT_EQ(Who([](const Ref<Character>& unit) { return unit->HP == 11; }), healed);
    }
}

TEST_F(Support, ARandomBuffKeepsItsOddsAndLeavesOutWhatItMust) {
    const Ref<AddRandomBuff> luck = Action<AddRandomBuff>(caster, [](AddRandomBuff& action) {
        action.buffs = {{Stronger("rare"), 1}, {Stronger("common"), 3}};
        action.canRepeatPreviousResult = true;
    });
    const auto draw = [&] {
        for (const char* name : {"rare", "common"}) caster->RemoveBuff(name);
        luck->Cast(nullptr);
        return caster->buffs.at(0)->buffName;
    };
    int rare = 0;
    for (int i = 0; i < 400; ++i) rare += draw() == "rare";
    EXPECT_NEAR(rare, 100, 30);

    luck->canRepeatPreviousResult = false;
    for (int i = 0; i < 5; ++i) EXPECT_NE(draw(), draw());

    luck->canRepeatPreviousResult = luck->skipIfAdded = true;
    luck->Cast(nullptr);
    EXPECT_EQ(caster->buffs.size(), 2u);
}

TEST_F(Support, CountedCastsGiveABuffThenRest) {
    const Ref<StackToBuff> growth = Action<StackToBuff>(caster, [](StackToBuff& action) {
        action.MaxStackCount = 3;
        action.buffTime = 5;
        action.FullStackBuff = Stronger("grown");
    });
    growth->stackFxs = {nullptr, Object::Create("first")};
    for (const float attack : {10.f, 10.f, 15.f, 15.f}) {
        growth->Cast(nullptr);
        EXPECT_EQ(caster->Final(BuffType::Attack), attack);
    }
    EXPECT_EQ(growth->currentStack, 3);
    World::Run(5.1);
    EXPECT_FALSE(growth->stackFxs[1]->Active());
    growth->Cast(nullptr);
    EXPECT_EQ(growth->currentStack, 1);
    EXPECT_TRUE(growth->stackFxs[1]->Active());
}

TEST_F(Support, AFullStackTurnsIntoItsBuffOnce) {
    const Ref<StackBuffWithFX> gather = Action<StackBuffWithFX>(caster, [](StackBuffWithFX& action) {
        action.buffScriptObject = Stronger("sheaf", 0.1f);
        action.buffScriptObject->buff->forceStack = true;
        action.buffScriptObject->buff->maxStackCount = 3;
        action.RemoveBuffWhenFullStack = true;
        action.MaxStackBuff = Stronger("barn", 1);
    });
    for (const float attack : {11.f, 12.f, 20.f, 20.f}) {
        gather->Cast(nullptr);
        EXPECT_NEAR(caster->Final(BuffType::Attack), attack, 1e-3);
    }
}

TEST_F(Support, SPComeBackASecondLater) {
    const Ref<SkillSystem> bar = GiveBar(hero, 50);
    bar->ReduceSPByAnimation(40, 0, false, false);
    Action<SPRefundAction>(hero, [](SPRefundAction& action) { action.ratio = 0.5f; })->Cast(nullptr);
    World::Run(0.9);
    EXPECT_EQ(bar->currSP, 10);
    World::Run(0.2);
    EXPECT_EQ(bar->currSP, 30);
}

TEST_F(Support, AUnitHurtsItselfPastItsArmourOrDiesWithoutLoot) {
    const Ref<Enemy> foe = Foe({5, 0, 5}, {{BuffType::Armour, 50}});
    Action<SelfTakeDamage>(foe, [](SelfTakeDamage& action) {
        action.IsDamageByPercentage = true;
        action.DamageAmount = 0.3f;
    })->Cast(nullptr);
    EXPECT_NEAR(Lost(foe), 30, 1e-3);
    Action<CommitSuicide>(foe)->Cast(nullptr);
    EXPECT_TRUE(foe->isDying && !foe->willDropItemWhenDeath);
}

// --- Forms ---

TEST_F(Support, AHeroInAnotherFormKeepsItsOwnLevelAndActsByThatForm) {
    Managers::Make<PartyManager>();
    hero->ID = 1;
    Save().h_heroLevels[1] = 7;
    Save().p_minionLevels[1] = 2;
    const Ref<Object> giant = Object::Create("giant", hero->object);
    giant->SetActive(false);
    const Ref<TransformAction> change =
        Action<TransformAction>(hero, [](TransformAction& action) { action.buffScriptObject = Stronger("giant"); });
    change->targetForm = giant->AddComponent<ActionManager>();
    change->Cast(nullptr);
    EXPECT_EQ(hero->actionManager, change->targetForm);
    EXPECT_TRUE(giant->Active() && !manager->object->Active());
    EXPECT_EQ(hero->level, 7);
}

TEST_F(Support, ColoursChangeBackByTheFirstCastsTimeAndACountIgnoresASecondCast) {
    const auto red = Material::Plain({1, 0, 0, 1}), blue = Material::Plain({0, 0, 1, 1});
    const Ref<Part> part = hero->object->AddComponent<Part>();
    const Ref<ChangeParticleMatAction> flush =
        Action<ChangeParticleMatAction>(hero, [](ChangeParticleMatAction& action) { action.changeTime = 2; });
    flush->particleChangeInfos = {{part, blue, red}};
    const Ref<TimeCountAction> count = Action<TimeCountAction>(hero, [](TimeCountAction& action) { action.TimeLimit = 2; });
    int timesUp = 0;
    count->ActionWhenTimesUp.Add([&] { ++timesUp; });
    for (int second = 0; second < 2; ++second) {
        flush->Cast(nullptr);
        count->Cast(nullptr);
        EXPECT_EQ(part->SharedMaterial(), red);
        EXPECT_EQ(timesUp, 0);
        World::Run(1);
    }
    EXPECT_EQ(part->SharedMaterial(), blue);
    World::Run(2);
    EXPECT_EQ(timesUp, 1);
}

// --- What rides on actions ---

TEST_F(Support, ChargesComeInARowAndTheirMarkersReturnAfterTheCooldown) {
    const Ref<CharactorAction> skill = Action<CharactorAction>(hero);
    const auto situation = List(skill, Condition::OnClick, 5);
    manager->InitActionSituations();
    GiveBar(hero, 0);
    const Ref<ActionMuiltChange> charges = skill->object->AddComponent<ActionMuiltChange>();
    charges->charageParitcule = {Object::Create("1"), Object::Create("2"), Object::Create("3")};
    int casts = 0;
    skill->onCast.Add([&] { ++casts, charges->Cast(); });
    const auto shown = [&] {
        return std::ranges::count_if(charges->charageParitcule, [](const Ref<Object>& marker) { return marker->Active(); });
    };
    for (const int left : {2, 1, 0, 0}) {
        World::Run(0.12);
        manager->TriggerOnClickAction();
        EXPECT_EQ(shown(), left);
    }
    EXPECT_EQ(casts, 3);
    World::Run(5);
    EXPECT_EQ(shown(), 3);
}

TEST_F(Support, AnActionStartsAheadOfItsUnitUntilTheExtensionIsGone) {
    const Ref<CharactorAction> bolt = Action<CharactorAction>(caster);
    const auto start = bolt->object->AddComponent<ActionExtention_SetStartPoint>();
    start->errorRadius = 0;
    World::Frame();
    bolt->object->SetPosition({9, 4, 9});
    bolt->Cast(nullptr);
    EXPECT_EQ(bolt->object->Position(), glm::vec3(1, 4, 1));

    Destroy(Ref<Component>(start));
    bolt->object->SetPosition({9, 4, 9});
    bolt->Cast(nullptr);
    EXPECT_EQ(bolt->object->Position(), glm::vec3(9, 4, 9));
}

TEST_F(Support, WornThingsCastOnceForTwoRequestsAndEndWithTheirOwner) {
    const Ref<Probe> seed = Action<Probe>(caster);
    const Ref<EquipCastAction> worn = seed->object->AddComponent<EquipCastAction>();
    worn->actions = {seed};
    worn->delayTime = 0.5f;
    seed->object->AddComponent<Agent>();
    seed->object->AddComponent<AgentEquipment>();
    World::Frame();
    EXPECT_TRUE(caster->actionManager->GetAddedSituation(seed));
    worn->CastActions();
    worn->CastActions();
    caster->object->SetPosition({6, 0, 0});
    World::Run(4);
    EXPECT_EQ(seed->casts, 1);
    EXPECT_NEAR(seed->object->Position().x, 6, 0.3);

    Destroy(caster->object);
    World::Run(1.1);
    EXPECT_FALSE(seed);
}

TEST_F(Support, ASequenceKeepsItsLastActionForTheReset) {
    const Ref<Animator> animator = Animate(hero);
    const Ref<MultiSkillAnimator> sequence = animator->object->AddComponent<MultiSkillAnimator>();
    const std::array probes{Action<Probe>(hero), Action<Probe>(hero), Action<Probe>(hero)};
    sequence->charactorAction.assign(probes.begin(), probes.end());
    for (int i = 0; i < 3; ++i) sequence->CountCast();
    EXPECT_EQ(std::tuple(probes[0]->casts, probes[1]->casts, animator->GetInteger("Count")), std::tuple(1, 1, 2));
    for (int i = 0; i < 20; ++i) sequence->RandomCast();
    EXPECT_EQ(probes[2]->casts, 0);
    sequence->ResetCountCast(2);
    EXPECT_EQ(std::pair(probes[2]->casts, animator->GetInteger("Count")), std::pair(1, 0));
}

TEST_F(Support, AWarningFillsInItsTimeAndGoes) {
    const Ref<Object> area = Object::Create("area");
    area->SetActive(false);
    const Ref<GroundPreview> ground = Object::Create("ground", area)->AddComponent<GroundPreview>();
    const Ref<PreviewAreaAnimation> warning = area->AddComponent<PreviewAreaAnimation>();
    warning->area = ground->object;
    warning->duration = 1;
    warning->IgnoreFirstStart = true;
    area->SetActive(true);
    EXPECT_EQ(ground->fillAmount, 1);
    World::Run(0.4);
    EXPECT_FALSE(area->Active());

    warning->Active();
    World::Run(0.5);
    EXPECT_NEAR(ground->fillAmount, 0.5, 0.021);
    World::Run(0.7);
    EXPECT_TRUE(ground->fillAmount == 1 && area->Active());
}

}  // namespace
