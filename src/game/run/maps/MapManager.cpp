/*
 * Decides which map comes at each sub-level, has it loaded, and finishes the change once it is
 * there. One of the arranging methods has to fill the list of names before InitMap picks from it,
 * except in a first run, which uses the tutorial map alone. After loading, MapLoadFinishHandle
 * starts the music, moves the party and settles which kill must drop something. The manager also
 * owns the teleport point, to which it can bring the leader or the whole party.
 */
#include "game/run/maps/MapManager.h"

#include "engine/navigation/Navigation.h"
#include "engine/text/Numbers.h"
#include "engine/views/widgets/Text.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapArrangement.h"
#include "game/run/maps/MapData.h"
#include "game/run/rooms/Room.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

REGISTER(MapManager);

void MapManager::OnCreate() {
    instance = this;
    // A child of this object, not of a map, so it survives when a map is destroyed.
    teleportTrans = Object::Create("TeleportTransform", object);
}

// --- The order of maps ---

std::vector<std::string> MapManager::GetsortedLevelNames(const LevelInfoData& level) {
    return MapArrangement::ByTemplate(level, LevelManager::DifficultyTier());
}

void MapManager::ReArrangeLevel_v2(const LevelInfoData& level) {
    // Cleared in a first run as well, so that its next map isn't taken for a resumed one.
    restartLoad = false;
    if (!RunState::IsFirstRun()) sortedLevelNames = GetsortedLevelNames(level);
}

void MapManager::ReArrangeLevel(const LevelInfoData& level) {
    restartLoad = false;
    if (RunState::IsFirstRun()) return;
    sortedLevelNames = MapArrangement::ByZones(level, MapLevelSetting::instance->CurrLevelMaxCount(/*titleViewPreview=*/false, -1));
}

// --- The current map ---

void MapManager::InitMap(int subLevel) {
    // Throws when the sub-level lies beyond the arranged names; a first run ignores the number.
    currMapName = RunState::IsFirstRun() ? tutorialLevelName : sortedLevelNames.at(static_cast<std::size_t>(subLevel));
    SceneController::instance->LoadGameLevelMap(currMapName);
}

void MapManager::MapLoadFinishHandle() {
    Log::Info("SetPlayerPosition - MapLoadFinish, restartLoad: " + ToText(restartLoad));
    if (debugMapNameText) debugMapNameText->text = currMapName;
    PlayMapMusic();
    // In a resumed run the run's manager places the party, and the record tells which kill must drop once there were some.
    const bool isResumed = std::exchange(restartLoad, false);
    // The flag was cleared in the same step, so only the first map after resuming counts as
    // resumed. At sub-level 0 the party isn't moved on.
    if (!isResumed && LevelManager::instance->subLevel > 0) PartyManager::instance->MovePlayersToNext();
    // Three cases: no drop owed gives -1; a new map, or a resumed one without kills, draws a
    // number; a resumed one with kills keeps its number, since drawing again would also set the
    // kill count back to 0.
    if (!OwesDrop()) currLevelMustDropEnemyIndex = -1;
    else if (!isResumed || QuestManager::instance->currLevelKillAmount == 0) GetMustDropEnemyIndex();
    LevelManager::instance->UpdateLevelText();
}

void MapManager::PlayMapMusic() const {
    const bool isRest = !RunState::IsFirstRun() && currMapName == LevelManager::instance->currLevelData->abilityRoomName;
    if (isRest) AudioManager::instance->PlayMusic("AbilityRoom");
    else AudioManager::instance->StartLevelMusic();
}

// Every ordinary map of an act does.
bool MapManager::OwesDrop() const {
    const LevelInfoData& level = *LevelManager::instance->currLevelData;
    // Levels without a difficulty tier, or without both a rest and a boss room, owe nothing on any
    // map.
    if (!LevelManager::DifficultyTier() || level.abilityRoomName.empty() || level.bossRoomName.empty()) return false;
    return currMapName != level.abilityRoomName && currMapName != level.bossRoomName;
}

void MapManager::GetMustDropEnemyIndex() {
    constexpr int LATEST_KILL = 10;
    int enemies = 0;
    for (const Ref<EnemySpawnRoom>& room : object->GetComponentsInChildren<EnemySpawnRoom>()) enemies += room->EnemyAmount();
    // With 9 enemies the first kill drops. From 10 on it is a random one of the first 10, so the
    // number never exceeds the enemies counted.
    if (enemies == 0) currLevelMustDropEnemyIndex = -1;
    else currLevelMustDropEnemyIndex = enemies < LATEST_KILL ? 1 : Random::Range(1, LATEST_KILL + 1);
    currLevelMustDropped = false;
    // The index counts kills on this map, so counting has to begin anew with it.
    QuestManager::instance->currLevelKillAmount = 0;
}

void MapManager::AllEnemyDropLoot() {
    for (const Ref<EnemySpawnRoom>& room : object->GetComponentsInChildren<EnemySpawnRoom>()) room->AllEnemyDropLoot();
}

std::string MapManager::CurrMapName() {
    // Usable before either manager exists: the name is then empty and the level 0. A daily level 3
    // on map "A" reads "A (Daily-3)".
    const std::string name = instance ? instance->currMapName : std::string();
    const std::string level = std::to_string(LevelManager::instance ? LevelManager::instance->level : 0);
    switch (RunState::Mode()) {
        case GameMode::NightmareLevel: return name + " (Nightmare)";
        case GameMode::HellLevel: return name + " (Hell)";
        case GameMode::WorldEndLevel: return name + " (WorldEnd)";
        case GameMode::DailyLevel: return name + " (Daily-" + level + ")";
        case GameMode::DescendedLevel: return name + " (Descended-" + level + ")";
        case GameMode::BuiltLevel: return name + " (Built-" + level + ")";
        default: return name;
    }
}

// --- Teleports ---

bool MapManager::MoveTeleportPoint(const glm::vec3& place) {
    constexpr float NEAR = 5;  // metres
    // Searches at most 5 metres around. Without a hit the point still moves, and only the result
    // tells the caller that it is off the navigable ground.
    const std::optional<glm::vec3> ground = Navigation::NearestPoint(place, NEAR);
    teleportTrans->SetPosition(ground.value_or(place));
    return ground.has_value();
}

static void TeleportMember(Character& member, const glm::vec3& place) {
    // The point that a member follows is moved as well; left behind, it would still mark the old
    // place.
    if (member.followingPoint) member.followingPoint->SetPosition(place);
    member.TeleportToPosition(place);
}

void MapManager::MoveHeroToTeleportPoint(bool moveParty, bool useTeleport) {
    // Without `useTeleport` a map must be set up, since `mapData` is none between two maps. A
    // spawned leader is needed either way.
    const glm::vec3 place = (useTeleport ? teleportTrans : mapData->spawnPoint)->Position();
    const Ref<HeroGroup> party = InputController::instance->players;
    const Ref<Hero> leader = PartyManager::instance->SpawnedHero;
    party->object->SetPosition(place);
    TeleportMember(*leader, place);
    if (!moveParty) return;
    // Walks a copy of the list, so the loop stays valid should a teleport change the group. Each
    // member lands at the place plus its own offset in the party, while the leader stands on the
    // place itself.
    for (const Ref<Character>& member : std::vector(party->characters))
        if (member && member != leader) TeleportMember(*member, place + party->NewLocalPosition(member));
}

void MapManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(debugMapNameText, tutorialLevelName);
}

}  // namespace game
