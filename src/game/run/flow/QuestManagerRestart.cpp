// The run as it is stored, so that it goes on after the game was closed or killed.
#include "game/run/flow/QuestManager.h"

#include "engine/content/Content.h"
#include "engine/text/Numbers.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/run/flow/RunState.h"
#include "game/run/hud/InGameExpBar.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

namespace {

// Another version of the game may have given up some maps: others take their places.
void ReplaceLostMaps(RestartGameData& stored, const LevelInfoData& level) {
    std::vector<std::string>& maps = stored.sortedLevelNames;
    const auto isLost = [](const std::string& map) { return !Content::Exists(map); };
    // An empty list also returns here, so front() below has a map to name.
    if (std::ranges::none_of(maps, isLost)) return;
    if (std::ranges::all_of(maps, isLost)) throw std::runtime_error("There is no map " + maps.front());
    // The cleared rooms are places on the current map and mean nothing on its replacement.
    if (isLost(maps.at(static_cast<std::size_t>(stored.subLevel)))) stored.triggeredRooms.clear();
    // A whole new list is drawn, but only the gaps take from it: A, lost, C with D, E, F drawn
    // becomes A, E, C.
    const std::vector<std::string> drawn = MapManager::GetsortedLevelNames(level);
    for (std::size_t i = 0; i < std::min(maps.size(), drawn.size()); ++i)
        if (isLost(maps[i])) maps[i] = drawn[i];
}

// Throws for a record that names no place of this game.
void FindStoredPlace(RestartGameData& stored) {
    const std::shared_ptr<LevelInfoData> level = MapLevelSetting::instance->LevelData(RunState::Mode(), stored.level);
    if (!level) throw std::runtime_error("Level out of range");
    // These checks come before ReplaceLostMaps, which uses subLevel as an index. An empty map list
    // is accepted; any other needs a map for each sub-level.
    if (stored.subLevel < 0 || stored.subLevel >= level->levelCount) throw std::runtime_error("Sub-level out of range");
    const std::vector<std::string>& maps = stored.sortedLevelNames;
    if (!maps.empty() && std::ssize(maps) < level->levelCount) throw std::runtime_error("Too few maps");
    ReplaceLostMaps(stored, *level);
}

}  // namespace

// --- Writing ---

static void TakePicks(RestartGameData& stored) {
    const LevelManager& level = *LevelManager::instance;
    stored.selectedAbilityIndexes = level.selectedAbilityIndexes;
    // The record is reused from save to save, so without this the names would pile up.
    stored.selectedAbilityNames.clear();
    for (const LevelManager::Ability& ability : level.selectedAbilities) stored.selectedAbilityNames.push_back(ability->name);
}

// A defeat's record stays as it is until a revive. Cards that lie or fly count as taken: a cleared room won't drop them again.
void QuestManager::WriteRestartData() {
    if (!restartData || RunState::Is(RunState::State::GameOver)) return;
    restartData->minionReliveTime = minionReliveTime;
    // The revival times above are on this process's clock and can be read later only against this
    // value.
    restartData->gameCurrentTime = static_cast<float>(Time::now);
    // Starts anew from the cards in hand each time, so a card that lies there over several saves
    // is added once.
    restartData->eatenLoots = eatenLoots;
    for (const Ref<Loot>& card : FindAll<Loot>()) restartData->eatenLoots.push_back(card->data);
    restartData->tagEnemyKillCounts = tagEnemyKillCounts;
    restartData->currLevelKillAmount = currLevelKillAmount;
    restartData->currLevelMustDropEnemyIndex = MapManager::instance->currLevelMustDropEnemyIndex;
    restartData->Save();
}

void QuestManager::InitRestartData() {
    // Replaces any record held before; what isn't set here starts from its default.
    RestartGameData& stored = restartData.emplace();
    stored.sortedLevelNames = MapManager::instance->sortedLevelNames;
    stored.level = LevelManager::instance->level;
    TakePicks(stored);
    stored.requiredStamina = TitleViewMenuManager::requiredStamina;
    // A raid's heroCurrHP stays 0, which TakeOverStoredRun reads as a run that is over.
    if (RunState::IsRaid()) stored.RaidBossEventKey = MapLevelSetting::instance->selectedDungeonLevelKey;
    else stored.heroCurrHP = PartyManager::instance->SpawnedHero->HP;
    WriteRestartData();
}

void QuestManager::SaveRestartGameData(bool nextMap) {
    const Ref<Character> leader = RunState::LivingLeader();
    if (!restartData || !leader || RunState::IsRaid()) return;  // a raid is never taken up again
    RestartGameData& stored = *restartData;
    // The portal may be reached as a level-up begins, which is stored as experience until its pick.
    if (!gameUpdateFreezeBlock->ActiveSelf() && !LevelManager::instance->SelectAbilityView->Active()) {
        // Points not yet settled are put in with the level's own, so the sum may exceed the
        // requirement: 90 and 30 are stored as 120 of 100.
        stored.currInGameExp = currInGameExp + uncalculatedExp;
        stored.currInGameLevel = currInGameLevel;
    }
    stored.inGameCoin = inGameCoin;
    for (const Ref<CoinItem>& coin : FindAll<CoinItem>()) {
        // Coins under coinContainer or already eaten are sure to be the player's; the others are
        // lost when the party moves on. With 100 in hand, 5 flying, 10 in the container and 7
        // elsewhere, the record gets 122, or 115 on the way to the next level.
        const bool goesWithMap = !coin->isEaten && !coin->object->IsUnder(coinContainer);
        if (!goesWithMap || !LevelManager::instance->isGoingToNextLevel) stored.inGameCoin += coin->coinAmount;
    }
    TakePicks(stored);
    if (nextMap) {
        // Cleared rooms belong to the map that is being left.
        stored.triggeredRooms.clear();
        stored.subLevel = LevelManager::instance->subLevel;
    }
    TakePartyState(*leader);
    stored.heroCurrSP = leader->skillSystem ? leader->skillSystem->currSP : 0;
    WriteRestartData();
}

// Needs a record and a party; both callers check the first, and a living leader proves the second.
void QuestManager::TakePartyState(const Character& leader) {
    restartData->heroCurrHP = leader.HP;
    restartData->partyHPs.clear();
    restartData->partySPs.clear();
    for (const Ref<Character>& member : RunState::Party()->characters) {
        // One entry per ID, from its first living member. The fallen are left out, and
        // TakeOverStoredRun takes a missing entry as a sign that the minion may still be away.
        if (!member || member == &leader || member->isSummoned || member->HP <= 0 || restartData->partyHPs.contains(member->ID)) continue;
        restartData->partyHPs[member->ID] = member->HP;
        if (member->skillSystem) restartData->partySPs[member->ID] = member->skillSystem->currSP;
    }
}

void QuestManager::SetUpLoseRestartData() {
    if (!restartData) return;
    // A separate record that takes only the progress from this object. Its heroCurrHP stays 0, the
    // mark of a lost run, and restartData itself isn't touched, so a revive can go on from it.
    RestartGameData lost{RunProgress(*this)};
    lost.sortedLevelNames = restartData->sortedLevelNames;
    lost.level = restartData->level;
    lost.subLevel = restartData->subLevel;
    for (const Ref<CoinItem>& coin : FindAll<CoinItem>())  // what flies to its panel still gets there
        if (coin->isEaten) lost.inGameCoin += coin->coinAmount;
    for (const Ref<Loot>& card : FindAll<Loot>())
        if (card->isEaten) lost.eatenLoots.push_back(card->data);
    TakePicks(lost);
    lost.RaidBossEventKey = restartData->RaidBossEventKey;
    lost.requiredStamina = restartData->requiredStamina;
    if (RaidBossInGameViewController::instance) lost.RaidBossDamage = RaidBossInGameViewController::instance->damage;
    lost.Save();
}

// Keeps frequent changes from writing the record each time: while the routine runs, a request only
// raises a flag. A forced one drops the running routine and starts afresh once the game is
// playing.
void QuestManager::UpdatePartyHP(bool forceUpdate) {
    if (!restartData || RunState::IsRaidOrTrial()) return;
    if (UpdatePartyHPCoroutine && !forceUpdate) {
        waitingForUpdatePartyHP = true;
        return;
    }
    StopRoutine(UpdatePartyHPCoroutine);
    UpdatePartyHPCoroutine = StartRoutine(UpdatePartyHPIEnumerator(/*waitsForPlay=*/forceUpdate));
}

// Requests that come while it rests are answered by one more snapshot.
Routine QuestManager::UpdatePartyHPIEnumerator(bool waitsForPlay) {
    constexpr double REST = 4;  // real seconds
    while (waitsForPlay && !GameManager::IsPlaying()) co_await NextFrame();
    do {
        // Lowered before the snapshot, so a request that comes from here on gets another round.
        // Requests at 0, 1 and 3 seconds lead to two snapshots, at about 0 and 4 seconds.
        waitingForUpdatePartyHP = false;
        co_await NextFrame();  // until all that this frame does to the party is done
        const Ref<Character> leader = RunState::LivingLeader();
        // Asked anew after each wait, as the record may be gone or the leader fallen by then.
        if (restartData && leader && GameManager::IsPlaying()) {
            TakePartyState(*leader);
            // Coins, experience and picks keep the values of the last SaveRestartGameData.
            WriteRestartData();
        }
        co_await RealSeconds(REST);
        while (waitingForUpdatePartyHP && lockUpdatePartyHP) co_await NextFrame();
    } while (waitingForUpdatePartyHP);
}

void QuestManager::UpdateRaidBossHPRestartData(std::int64_t damage) {
    constexpr double REST = 2;  // seconds
    // Calls within the rest are dropped, not queued; the next one that passes replaces the stored
    // figure. Calls at 10, 11 and 12 seconds write at 10 and 12.
    if (!restartData || Time::now < raidBossDamageUpdateTimer) return;
    raidBossDamageUpdateTimer = Time::now + REST;
    restartData->RaidBossDamage = damage;
    WriteRestartData();
}

// --- Reading ---

bool QuestManager::LoadRestartGameData() {
    RestartGameData stored;
    try {
        // value() throws when no run is stored, so a missing record ends in the same branch as an
        // unreadable one.
        stored = RestartGameData::Load().value();
        FindStoredPlace(stored);
    } catch (const std::exception& error) {
        FirebaseUtility::ErrorMessageHandle(std::string("LoadRestartGameData Error Caught: ") + error.what());
        RestartGameData::Forget();
        // Forget leaves the deletion to the next write; this makes it happen now, or the next
        // start could meet the same record.
        NewPlayerPrefs::Flush();
        return false;
    }
    // Reached only with a checked record, so restartData never holds one that failed.
    TakeOverStoredRun(restartData.emplace(std::move(stored)));
    return true;
}

// The version that stored the run may have had other things to find.
static bool IsInContent(const LootData& loot) {
    const PartyManager& party = *PartyManager::instance;
    // Only minions and equipment are looked up; other loot passes as it is.
    if (loot.type == LootData::Type::Minion) return party.minionDatabase->datas.Has(loot.value);
    return loot.type != LootData::Type::Equipment || party.equipmentDatabase->data.Has(loot.value);
}

// Everything up to ShowTakings is done for lost runs too, as the end screen needs it. The rest is
// for a run that goes on.
void QuestManager::TakeOverStoredRun(const RestartGameData& stored) {
    MapLevelSetting::instance->selectedLevelIndex = stored.level;  // a lost run comes here without passing the title
    if (stored.requiredStamina > 0) TitleViewMenuManager::requiredStamina = stored.requiredStamina;
    MapManager& maps = *MapManager::instance;
    maps.sortedLevelNames = stored.sortedLevelNames;
    maps.currLevelMustDropEnemyIndex = stored.currLevelMustDropEnemyIndex;
    // With an index of 5 and 5 kills the card has already fallen and isn't given again.
    maps.currLevelMustDropped = stored.currLevelKillAmount >= stored.currLevelMustDropEnemyIndex;
    currLevelKillAmount = stored.currLevelKillAmount;

    // Copies the progress part alone; the other members of this object keep their values.
    RunProgress::operator=(stored);
    currInGameLevel = std::max(currInGameLevel, 0);
    std::erase_if(eatenLoots, std::not_fn(&IsInContent));
    // A list stored with fewer tags is filled up with zeros, so AddKillCount finds each slot.
    tagEnemyKillCounts.resize(EnemyScriptData::TAG_COUNT);
    currInGameRequireExp = RequiredInGameExp(currInGameLevel);
    expBar->Show(currInGameLevel, currInGameExp / currInGameRequireExp);

    // Counted after the filter above, so loot that no longer exists isn't included.
    droppedCardCount = static_cast<int>(eatenLoots.size());
    droppedEqCount = static_cast<int>(std::ranges::count(eatenLoots, LootData::Type::Equipment, &LootData::type));
    ShowTakings();

    if (Approximately(stored.heroCurrHP, 0)) return;
    playerReliveCount = stored.playerReliveCount;
    LevelManager::instance->treasureEnemySpawnedIndex = stored.treasureEnemySpawnedIndex;
    // A stored mark means that wheel was begun but its run was cut off. If both are there, the
    // event's wheel wins, being last.
    for (const char* wheel : {TreasureEnemy::DEFAULT_LUCKY_DRAW_WHEEL_KEY, TreasureEnemy::EVENT_LUCKY_DRAW_WHEEL_KEY})
        if (stored.perLiveParameters.contains(wheel)) killedTreasureMonsterKey = wheel;
    for (const auto& [id, wait] : stored.minionReliveTime) {
        // A revival due at 130 in a record written at 100 has 30 seconds left; on a new clock at 8
        // it is due at 38.
        const float left = wait.second - stored.gameCurrentTime;  // its clock was another process's
        minionReliveTime[id] = {wait.first, static_cast<float>(Time::now) + left};
        // A minion with stored HP was alive when the record was written, whatever its old time
        // says.
        const bool isAway = left > 0 && !stored.partyHPs.contains(id);
        if (isAway && PartyManager::instance->minionDatabase->datas.Has(id)) ShowReliveIcon(id);
    }
}

}  // namespace game
