// Puts the party into a level.
#include "engine/navigation/Agent.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "engine/text/Numbers.h"
#include "engine/views/layout/Rect.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Hero.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/Attaching.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

namespace {

Ref<HeroGroup> Party() { return InputController::instance->players; }

void Play() { GameManager::instance->currGameState = GameManager::GameState::Playing; }

void ShowBar(const Ref<Character>& unit, bool shown) {
    if (unit->HPBar) unit->HPBar->object->SetActive(shown);
}

}  // namespace

void PartyManager::Place(Placement initCase) {
    StopRoutine(placement);                                                            // of a run that was left
    if (initCase != Placement::NextSubLevel) StopRoutine(arrivals);                    // who is still to come, comes there
    placement = InputController::instance->StartRoutine(SetPlayerPosition(initCase));  // which goes with the run's scene
}

void PartyManager::InitPlayerSnake(bool isRestart) { Place(isRestart ? Placement::Resume : Placement::LevelStart); }
void PartyManager::ReInitPlayerSnake() {
    if (QuestManager::instance) QuestManager::instance->ClearMinionReliveCountDown();
    Place(Placement::Revive);
}
void PartyManager::MovePlayersToNext() { Place(Placement::NextSubLevel); }

Routine PartyManager::SetPlayerPosition(Placement initCase) {
    if (initCase == Placement::NextSubLevel) {
        co_await NextFrame();
    } else {
        ClearParty(initCase);
        co_await SpawnLeader();
    }
    co_await ArriveAtMap(initCase);
    if (initCase == Placement::NextSubLevel) {
        co_await EnterNextSubLevel();
        co_return;
    }
    ReadyLeader(initCase);
    if (initCase == Placement::Revive) ReviveParty();
    else if (initCase == Placement::Resume) co_await ResumeRun();
    else co_await BeginRun();
}

// --- The leader ---

void PartyManager::ClearParty(Placement initCase) {
    const Ref<HeroGroup> party = Party();
    for (const Ref<Character>& member : std::exchange(party->characters, {})) {
        if (!member) continue;
        member->group = nullptr;  // it is no loss: the party is made anew
        Destroy(member->object);
    }
    if (initCase != Placement::Revive) return;
    party->Init();
    party->SetUpDropRate(LevelManager::instance->currDropRateData);
    if (const Ref<MapData> map = MapManager::instance->mapData) map->BuffParty();
}

Routine PartyManager::SpawnLeader() {
    constexpr int FIRST_HERO = 1;  // goes when the save names one that there isn't
    const int wanted = PlayerSaveDataManager::instance->GetCurrHeroID();
    const int id = heroDatabase->datas.Has(wanted) ? wanted : FIRST_HERO;
    if (!cachedLeader || cachedLeaderID != id) {
        const ContentHandle template_ = Content::Load("Ref_" + heroDatabase->datas[id]->Name);
        while (!template_.IsDone()) co_await NextFrame();
        if (template_.Failed()) {
            GameManager::instance->BackToTitle(/*showAds=*/false);  // rather than to stay behind the loading screen
            throw std::runtime_error("the party has no leader: " + template_.Error());
        }
        ReleaseWithScene(template_);
        cachedLeader = template_.GetObject();
        cachedLeaderID = id;
    }
    const Ref<InputController> input = InputController::instance;
    SpawnedHero = Instantiate(cachedLeader, input->object)->GetComponent<Hero>();
    SpawnedHero->immuneTimer = 2;
    SpawnedHero->ID = id;
    if (input->PlayerLeaderPrefab) Instantiate(input->PlayerLeaderPrefab, SpawnedHero->object);
    SpawnedHero->object->SetActive(false);
    SpawnedHero->Init();
    co_await NextFrame();
}

Routine PartyManager::ArriveAtMap(Placement initCase) {
    while (!MapManager::instance || !MapManager::instance->mapData) co_await NextFrame();
    MapManager::instance->MoveHeroToTeleportPoint(/*moveParty=*/false, /*useTeleport=*/false);
    if (initCase == Placement::Revive || initCase == Placement::NextSubLevel) {
        co_await Seconds(0.1);
    } else {
        co_await Seconds(0.3);
        Log::Info("Hide loading scene");
        SceneController::instance->HideLoadingScreen();
    }
    ShowEffect(initCase == Placement::Revive ? "MinionGetFX" : "TeleportFX", SpawnedHero->object->Position());
    co_await Seconds(0.3);

    SpawnedHero->object->SetActive(true);
    SpawnedHero->object->SetLocalScale(1);
    if (SpawnedHero->agent) SpawnedHero->agent->SetEnabled(true);
    SpawnedHero->isAgentDisable = 0;
    if (const Ref<CameraController> camera = CameraController::instance) {
        camera->target = SpawnedHero->object;
        camera->ResetPosition();
        Log::Info("CameraController set position to hero");
    }
}

void PartyManager::ReadyLeader(Placement initCase) {
    SpawnedHero->SetEnabled(true);
    MapManager::instance->mapData->AddExtraLight(SpawnedHero->object);
    Party()->AddNewMember(SpawnedHero);
    SpawnedHero->actionManager->InitPriorityActionSituations();
    if (!RunState::IsTrial()) {
        Log::Info("~~begin initequipmentbuff");
        InitEquipmentBuff();
    }
    SpawnedHero->isReady = true;
    SpawnedHero->actionManager->InitActionData(-1);
    Log::Info("ActionData Init: " + std::to_string(static_cast<int>(initCase)));
}

// --- The four moments ---

Routine PartyManager::EnterNextSubLevel() {
    UnhidePlayers();
    co_await Seconds(0.1);
    const Ref<LevelManager> level = LevelManager::instance;
    level->isGoingToNextLevel = false;
    if (!level->SelectAbilityView || !level->SelectAbilityView->Active()) Play();  // else its pick does
}

void PartyManager::ReviveParty() {
    Play();
    AddMinions([](int) { return true; },
               [](const Ref<Minion>& minion) {
                   if (minion) ShowEffect("MinionGetFX", minion->object->Position());
               });
    LevelManager::instance->ReApplyHeroAbilities();
    if (const Ref<Room> room = QuestManager::instance->currBlockingRoom) room->CheckRoomClear();
}

Routine PartyManager::ResumeRun() {
    co_await Seconds(0.5);
    LevelManager::instance->LoadRestartGameAbilities(/*apply=*/true);
    co_await NextFrame();
    const auto loading = std::make_shared<int>(0);
    *loading += AddMinions([](int id) { return !QuestManager::instance->minionReliveIcons.contains(id); },
                           [loading](const Ref<Minion>&) { --*loading; });
    while (*loading > 0) co_await NextFrame();
    RestorePartyState();
    Play();
}

void PartyManager::RestorePartyState() {
    const RestartGameData& stored = QuestManager::instance->restartData.value();
    const auto restore = [](const Ref<Character>& unit, float hp, float sp) {
        unit->HP = hp;
        unit->CheckStateAfterDamaged(0, /*blocked=*/false);
        if (unit->skillSystem) unit->skillSystem->AddSP(sp);
    };
    for (const Ref<Character>& member : std::vector(Party()->characters))
        if (member && member != SpawnedHero && stored.partyHPs.contains(member->ID))
            restore(member, stored.partyHPs.at(member->ID), stored.partySPs.Get(member->ID));
    restore(SpawnedHero, stored.heroCurrHP, stored.heroCurrSP);
}

Routine PartyManager::BeginRun() {
    if (PlayerSaveDataManager::data->t_tutorialPhase == 0) {
        Play();
        co_return;
    }
    co_await Seconds(1);
    LevelManager::instance->DisplayAbilitySelectView(/*fairy=*/false);
    if (RunState::IsTrial()) co_return;
    Log::Info("ActionData Init End");
    arrivals = InputController::instance->StartRoutine(BringMinions());
}

// They arrive one by one, as the leader makes room at the spawn point.
Routine PartyManager::BringMinions() {
    constexpr float ROOM = 0.5f;  // metres for each slot
    const auto isReady = std::make_shared<bool>(true);
    const std::array<int, 3> slots = PlayerSaveDataManager::data->p_usingMinion;
    for (std::size_t slot = 0; slot < slots.size(); ++slot) {
        if (slots[slot] == EMPTY_MINION_INDEX) continue;
        const float distance = static_cast<float>(slot + 1) * ROOM;
        while (SpawnedHero && !(*isReady && HasLeftSpawnPoint(distance))) co_await NextFrame();
        if (!SpawnedHero) break;
        const glm::vec3 place = MapManager::instance->mapData->spawnPoint->Position();
        ShowEffect("TeleportFX", place);
        *isReady = false;
        co_await Seconds(0.1);
        AddMinion(slots[slot], place, [isReady](const Ref<Minion>&) { *isReady = true; });
        co_await NextFrame();
    }
    Log::Info("All minions spawned");
}

bool PartyManager::HasLeftSpawnPoint(float distance) const {
    const Ref<MapData> map = MapManager::instance->mapData;
    return map && map->spawnPoint && glm::distance(map->spawnPoint->Position(), SpawnedHero->object->Position()) >= distance;
}

// --- Minions ---

int PartyManager::AddMinions(const std::function<bool(int id)>& comes, const std::function<void(const Ref<Minion>&)>& cb) {
    int count = 0;
    for (const int id : PlayerSaveDataManager::data->p_usingMinion) {
        if (id == EMPTY_MINION_INDEX || !comes(id)) continue;
        ++count;
        AddMinion(id, Party()->object->Position(), cb);
    }
    return count;
}

void PartyManager::AddMinion(int id, const glm::vec3& pos, std::function<void(const Ref<Minion>&)> cb) {
    const auto& row = minionDatabase->datas[id];
    const auto found = cachedMinions.find(id);
    if (!cb) cb = [](const Ref<Minion>&) {};
    if (found != cachedMinions.end() && found->second) return AddMinionFollowUp(found->second, id, pos, cb);
    if (!row) return cb(nullptr);
    Content::Load("Ref_" + row->Name, InputController::instance, [this, id, pos, cb = std::move(cb)](const ContentHandle& loaded) {
        if (loaded.Failed()) return cb(nullptr);
        ReleaseWithScene(loaded);
        cachedMinions[id] = loaded.GetObject();
        AddMinionFollowUp(loaded.GetObject(), id, pos, cb);
    });
}

void PartyManager::AddMinionFollowUp(const Ref<Object>& prefab, int id, const glm::vec3& pos,
                                     const std::function<void(const Ref<Minion>&)>& cb) {
    const Ref<Minion> minion = Instantiate(prefab, InputController::instance->object)->GetComponent<Minion>();
    minion->ID = id;
    minion->Init();
    minion->object->SetPosition(pos);
    minion->InitPassive(PlayerSaveDataManager::data->p_minionLevels.Get(id));
    minion->immuneTimer = 1;
    Party()->AddNewMember(minion);
    minion->actionManager->InitActionData(-1);
    cb(minion);
}

Ref<Minion> PartyManager::SummonMinion(const glm::vec3& pos, const Ref<Object>& prefab, const Ref<Character>& summonFrom) {
    constexpr float NEAR = 3;  // metres
    const glm::vec3 place = Navigation::NearestPoint(pos, NEAR).value_or(summonFrom ? summonFrom->object->Position() : pos);
    const Ref<Minion> minion = Instantiate(prefab, InputController::instance->object)->GetComponent<Minion>();
    minion->object->SetPosition(place);
    minion->Init();
    minion->isSummoned = true;
    minion->immuneTimer = 1;

    int level = -1;
    if (const Ref<Minion> summoner = summonFrom.As<Minion>()) {
        level = GetUnitLevel(summoner->ID, /*isMinion=*/true);
        minion->InitPassive(fixedLevels ? fixedLevels->summonedPassive : level);
        summonedMinions[summonFrom].push_back(minion);
    } else {
        minion->InitPassive(0);
    }
    AddIdleMinion(minion, level);
    return minion;
}

void PartyManager::AddIdleMinion(const Ref<Minion>& hero, int level) {
    hero->SetEnabled(true);
    hero->isReady = true;
    hero->object->SetParent(nullptr, Attach::KeepWorld);
    Party()->AddNewMember(hero);
    if (hero.As<DecorationMinion>()) hero->actionManager->InitActionSituations();
    else hero->actionManager->InitActionData(level);
}

void PartyManager::RemoveLivingMinions(const Ref<Character>& character) {
    const auto found = summonedMinions.find(character);
    if (found == summonedMinions.end()) return;
    const std::vector<Ref<Minion>> minions = std::move(found->second);  // their deaths come back here
    summonedMinions.erase(found);
    for (const Ref<Minion>& minion : minions)
        if (minion) minion->Death(/*isFall=*/false);
}

void PartyManager::ClearCachedPrefabs() {
    StopRoutine(placement);
    StopRoutine(arrivals);
    cachedLeader = nullptr;
    cachedMinions.clear();
    summonedMinions.clear();
}

// --- While the map changes ---

void PartyManager::HidePlayers() {
    for (const Ref<Character>& member : std::vector(Party()->characters)) {
        if (!member) continue;
        ShowBar(member, /*shown=*/false);
        if (member == SpawnedHero) {
            member->isForceMoving = false;
            continue;
        }
        member->object->SetLocalScale(0);
        if (const Ref<Collider> body = member->GetComponent<Collider>()) body->SetEnabled(false);
    }
}

void PartyManager::UnhidePlayers() {
    Party()->ResetFollowingPoints();
    for (const Ref<Character>& member : std::vector(Party()->characters)) {
        if (!member) continue;
        const bool isLeader = member == SpawnedHero;
        if (!isLeader) {
            member->object->SetActive(true);
            member->object->SetLocalScale(1);
        }
        if (const Ref<Collider> body = member->GetComponent<Collider>()) body->SetEnabled(true);
        member->ReloadVisualEffect();
        const Ref<Hero> hero = member.As<Hero>();
        const bool isFull = Approximately(member->HP, member->Final(BuffType::MaxHP));
        ShowBar(member, !member->HideHPBar && (isLeader || !isFull || (hero && hero->SPMax > 0)));
        if (!isLeader && member->HPBar) member->SetHPBarPosition(/*forceSet=*/true);
        member->onTeleportedEvent.Invoke();
    }
}

}  // namespace game
