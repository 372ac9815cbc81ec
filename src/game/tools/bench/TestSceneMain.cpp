#include "game/tools/bench/TestSceneMain.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/views/widgets/Text.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/summons/SummonSpell.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/run/camera/CameraController.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(TestSceneMain);

std::shared_ptr<Equipment> EquipmentQuickSet::ToEquipment() const {
    const auto item = std::make_shared<Equipment>();
    item->dataTreeID = _dataTreeID;
    item->rare = static_cast<decltype(item->rare)>(_rare);
    item->level = _level;
    return item;
}

void EquipmentQuickSet::Describe(Fields& f) { FIELDS(_dataTreeID, _rare, _level); }

void TestSceneMain::OnCreate() { instance = this; }

void TestSceneMain::OnDestroy() { PartyManager::instance->fixedLevels.reset(); }

void TestSceneMain::OnStart() {
    const Ref<HeroGroup> party = InputController::instance->players;
    FirebaseLoginManager::LoadLocalData();
    GameManager::instance->currGameState = GameManager::GameState::Playing;
    LevelManager::instance->currLevelData = level;
    LevelManager::instance->currDropRateData = level->dropRateDatas.at(0);
    LevelManager::instance->baseEnemyLevel = enemyStartingLevel;
    PartyManager::instance->fixedLevels = {.hero = heroStartingLevel, .minion = minionStartingLevel, .summonedPassive = 3};
    party->endsRun = false;
    party->object->SetPosition(spawnPosition->Position());
    if (hero) SetUpTester();
    for (const Ref<Object>& original : minions) {
        if (!original) continue;
        const Ref<Minion> minion = Spawn(original).As<Minion>();
        minion->InitPassive(minionStartingLevel);
        party->AddNewMember(minion);
    }
    for (const Ref<Character>& unit : FindAll<Character>()) PutIntoPlay(unit);
    for (const Ref<Character>& dummy : dummies) {
        dummy->InitProperty(BuffType::MaxHP, dummyHP);
        dummy->InitProperty(BuffType::MeleeAttackReceiveRate, 1);
        dummy->InitProperty(BuffType::RangeAttackReceiveRate, 1);
        dummy->HP = dummyHP;
    }
    for (const auto& buff : testBuffs) buff->ApplyBuff(Ref<CharacterGroup>(party), 0, nullptr, /*skipRecalculate=*/false);
    CDTrackingInit();
}

Ref<Character> TestSceneMain::Spawn(const Ref<Object>& original) const {
    const Ref<Object> made = Instantiate(original, spawnPosition->Position(), spawnPosition->Rotation());
    made->SetActive(true);
    const Ref<Character> unit = made->GetComponent<Character>();
    unit->Init();  // before the party's passives reach it: haste on a pace of 0 would freeze it
    return unit;
}

void TestSceneMain::SetUpTester() {
    tester = Spawn(hero);
    const Ref<Hero> asHero = tester.As<Hero>();
    if (asHero && !tester.As<Minion>()) {
        const Ref<InputController> input = InputController::instance;
        if (input->PlayerLeaderPrefab) Instantiate(input->PlayerLeaderPrefab, tester->object);
        input->players->AddNewMember(tester);
        LevelManager::instance->FillAbilityPool(tester->ID);
    }
    tester->actionManager->InitPriorityActionSituations();
    if (const Ref<CameraController> camera = CameraController::instance) {
        camera->target = tester->object;
        camera->ResetPosition();
    }
    if (!asHero) return;
    PartyManager::instance->SpawnedHero = asHero;
    std::vector<std::shared_ptr<Equipment>> worn;
    for (const EquipmentQuickSet& item : equippings) worn.push_back(item.ToEquipment());
    PartyManager::instance->InitEquipmentBuff(worn);
}

void TestSceneMain::PutIntoPlay(const Ref<Character>& unit) const {
    unit->Init();
    unit->damagedImmuneTime = 0;
    for (const Ref<SummonSpell>& spell : unit->object->GetComponentsInChildren<SummonSpell>()) spell->ignoreNavMeshChecking = true;
    const Ref<Enemy> enemy = unit.As<Enemy>();
    if (enemy) {
        enemy->willDropItemWhenDeath = false;
        enemy->randomSize = 0;
    }
    if (!unit->actionManager) return;
    if (!unit->group && enemy) return EnemyGenerateManager::instance->NewEnemyInit(enemy, nullptr, /*treasureEnemyCheckAvailable=*/true);
    if (!unit->group) {
        const Ref<Object> own = Object::Create("Group");
        own->SetPosition(unit->object->Position());
        const Ref<HeroGroup> group = own->AddComponent<HeroGroup>();
        group->endsRun = false;
        group->AddNewMember(unit);
    }
    unit->actionManager->InitActionData(enemy ? enemyStartingLevel : unit.As<Minion>() ? minionStartingLevel : heroStartingLevel);
    if (enemy) enemy->InitHpBar();
    if (unit->skillSystem) unit->skillSystem->firesAlways = true;
}

void TestSceneMain::CDTrackingInit() {
    if (cdTrackingActions.empty() && CDTrackingText) CDTrackingText->object->SetActive(false);
    for (const Ref<CharactorAction>& action : cdTrackingActions) {
        if (!action) continue;
        const Ref<ActionManager> manager = action->character->actionManager;
        for (const auto& situation : manager->actions)
            if (situation->action == action) trackingSituations[manager].push_back(situation);
    }
}

void TestSceneMain::StartCalculateDamage() {
    constexpr float PLENTY = 1e8f;
    if (dummyImmunePS) dummyImmunePS->Stop();
    for (std::size_t i = 0; i < std::min<std::size_t>(dummies.size(), 2); ++i) {
        if (!dummies[i]) continue;
        dummies[i]->isDying = false;
        dummies[i]->Heal(PLENTY, /*byPotion=*/false, /*displayText=*/false, /*healLink=*/false, /*triggerOnHealAction=*/false);
    }
    startCalculateTime = Time::now;
    startCalculateDamage = true;
}

void TestSceneMain::MaxLevel() {
    for (EquipmentQuickSet& item : equippings) item._level = item._rare * 10 + 9;
}

void TestSceneMain::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(hero, minions, spawnPosition, equippings, testBuffs, heroStartingLevel, minionStartingLevel, enemyStartingLevel);
    FIELDS(level, dummies, dummyHP, dummyImmunePS, CDTrackingText, cdTrackingActions);
    CALLS(StartCalculateDamage, MaxLevel);
}

}  // namespace game
