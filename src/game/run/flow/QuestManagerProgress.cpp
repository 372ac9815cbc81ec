// What a run earns: experience and levels, coins and loot.
#include "game/run/flow/QuestManager.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/physics/Body.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/progression/missions/MissionManager.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/flow/RunState.h"
#include "game/run/hud/InGameExpBar.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/wheels/TreasureMonsterLuckyDrawWheelView.h"

namespace game {

namespace {

constexpr float EXP_BAR_SECONDS = 0.01f;  // for each point

// The colliders go off and the body turns kinematic so that physics neither blocks nor drags the
// item while PullTowards sets its place. Whatever lies below -1 starts from -10: an item at -40
// then needs 20 frames of 0.5 to reach a leader at height 0.
void LiftForPull(MapItem& item) {
    constexpr float BELOW_GROUND = -1, DEEPEST = -10;  // metres; what fell off the map doesn't have far to come
    item.SetCollidersEnabled(false);
    if (const Ref<Body> body = item.GetComponent<Body>()) body->kinematic = true;
    const glm::vec3 place = item.object->Position();
    if (place.y < BELOW_GROUND) item.object->SetPosition({place.x, DEEPEST, place.z});
    item.SetReady();
    item.ignoreMinion = true;
}

// One frame of its way. True: it has arrived.
bool PullTowards(Object& item, const glm::vec3& leader, float height) {
    // The step is a fifth of what is left, so a squared step of 0.035 means the item is within
    // about 0.94 of the leader (0.2 * 0.94 = 0.187, squared 0.035).
    constexpr float RISE = 0.5f, SHARE = 0.2f, LAST_STEP_SQUARED = 0.035f;
    // Below the given height it only rises, so it comes up through the ground before it moves
    // sideways.
    if (item.Position().y < height) {
        item.Translate({0, RISE, 0});
        return false;
    }
    item.SetPosition(glm::mix(item.Position(), leader, SHARE));
    const glm::vec3 step = (leader - item.Position()) * SHARE;
    return glm::dot(step, step) <= LAST_STEP_SQUARED;
}

}  // namespace

// --- Kills ---

void QuestManager::AddKillCount(const Ref<Enemy>& enemy) {
    // Kills only gather in uncalculatedExp; GetInGameExp moves them into the level. With 2 per
    // kill and a buff of 1.5 an ordinary enemy gives 3, an elite 9 and a boss 15. A boss of the
    // last level gives nothing, nor does a summoned enemy that is no boss.
    constexpr float BOSS = 5, ELITE = 3;  // ordinary kills
    const Ref<HeroGroup> party = RunState::Party();
    const float each = InGameExpPerKill * (party ? party->groupInGameExpBuff : 1);
    if (enemy.As<Boss>()) uncalculatedExp += LevelManager::instance && LevelManager::instance->isLastLevel ? 0 : BOSS * each;
    else if (!enemy->isSummoned) uncalculatedExp += enemy->isElite ? ELITE * each : each;

    const auto table = EnemyGenerateManager::instance ? EnemyGenerateManager::instance->enemyDatabase : nullptr;
    const auto row = table ? table->datas[enemy->ID] : nullptr;
    if (!row) return;
    // Summoned enemies count here too. at() throws for a tag past the end, so the list must keep a
    // slot for each tag.
    for (const EnemyScriptData::Tag tag : row->Tags) ++tagEnemyKillCounts.at(static_cast<std::size_t>(tag));
}

// True for one kill of a map at most, since the flag set at the end turns later calls away. With
// an index of 3 the first two kills give false and the third true; a negative index means no fixed
// card.
bool QuestManager::CheckLevelFixedDrop() {
    const Ref<MapManager> map = MapManager::instance;
    if (!map || map->currLevelMustDropEnemyIndex < 0 || map->currLevelMustDropped) return false;
    ++currLevelKillAmount;
    UpdatePartyHP(/*forceUpdate=*/false);  // stored together with the card that it may bring
    map->currLevelMustDropped = currLevelKillAmount >= map->currLevelMustDropEnemyIndex;
    return map->currLevelMustDropped;
}

// --- Coins and loot ---

void QuestManager::AddInGameCoin(std::int64_t amount) {
    inGameCoin += amount;
    ShowTakings();
}

void QuestManager::AddDroppedLoot(const LootData& lootData) {
    eatenLoots.push_back(lootData);
    ShowTakings();
}

void QuestManager::ShowTakings() {
    // Without the card counter the coin text isn't refreshed either.
    if (!DropCardCount) return;
    DropCardCount->text = ToText(eatenLoots.size());
    ReferenceAssets::instance->CoinText->text = PlayerSaveDataManager::LongToShortString(inGameCoin);
}

// Coins first.
std::vector<Ref<MapItem>> QuestManager::LyingItems() const {
    std::vector<Ref<MapItem>> items;
    if (!coinContainer) return items;
    for (const Ref<CoinItem>& coin : coinContainer->GetComponentsInChildren<CoinItem>(/*inactiveToo=*/false)) items.push_back(coin);
    for (const Ref<Loot>& loot : coinContainer->GetComponentsInChildren<Loot>(/*inactiveToo=*/false)) items.push_back(loot);
    // An eaten item may still be on its way to a panel and must not be eaten twice.
    std::erase_if(items, [](const Ref<MapItem>& item) { return item->isEaten; });
    return items;
}

void QuestManager::EatAllCoin() {
    if (!GameManager::IsPlaying()) return;
    EnemyGenerateManager::instance->isCheckingEmptyEnemy = false;
    // A pull that still runs is stopped first, or two loops would move the same items.
    StopRoutine(EatAllCoinCoroutine);
    EatAllCoinCoroutine = StartRoutine(EatAllCoinLoop());
}

Routine QuestManager::EatAllCoinLoop() {
    co_await Seconds(0.5);
    const Ref<Character> leader = RunState::LivingLeader();
    if (!leader) co_return;  // a revive starts the pull anew
    std::vector<Ref<MapItem>> items = LyingItems();
    if (!items.empty()) AudioManager::Play("AllCoin");
    for (const Ref<MapItem>& item : items) LiftForPull(*item);
    // Started while EatAllCoinCoroutine is still set, so GetInGameExp gives the experience
    // meanwhile but stores the run only after the pull.
    StartSettlement();

    // Taken once: a leader who moves up or down later doesn't change how far the items rise first.
    const float height = leader->object->Position().y;
    while (leader && !leader->isDying) {
        // What was eaten may be back in the pool, ready for its next use.
        std::erase_if(items, [this](const Ref<MapItem>& item) { return !item || item->isEaten || !item->object->IsUnder(coinContainer); });
        if (items.empty()) break;
        for (const Ref<MapItem>& item : items)
            if (PullTowards(*item->object, leader->object->Position(), height)) item->EatenByHero();
        co_await NextFrame();
    }
    co_await Seconds(0.5);  // for their flight to the panels
}

void QuestManager::EatAllCoinImmediately() {
    EnemyGenerateManager::instance->isCheckingEmptyEnemy = false;
    // The pull must end before its items are handed over here, as both work on the same ones.
    StopRoutine(EatAllCoinCoroutine);
    const std::vector<Ref<MapItem>> items = LyingItems();
    for (const Ref<MapItem>& item : items) item->SetCollidersEnabled(false);
    for (const Ref<MapItem>& item : items) item->EatenByHero();
    StartSettlement();
}

// --- Experience within the run ---

float QuestManager::RequiredInGameExp(int level) {
    // Level 0 needs the base alone. Level 6 adds 6 increments, level 7 adds 8 (7 + 1) and level 10
    // adds 14 (10 + 4).
    constexpr int LAST_GENTLE_LEVEL = 6;  // above it the step is twice as high
    const float steps = static_cast<float>(level) + static_cast<float>(std::max(level - LAST_GENTLE_LEVEL, 0));
    return IN_GAME_REQUIRE_EXP_BASE + IN_GAME_REQUIRE_EXP_INCREMENT * steps;
}

void QuestManager::StartSettlement() {
    // A call during a settlement is dropped, but what was earned meanwhile stays in
    // uncalculatedExp for the next one.
    if (expBar && !getInGameExpCoroutine) getInGameExpCoroutine = StartRoutine(GetInGameExp());
}

// Gives one level at most; what is beyond waits for the next time. Without the bar only the takings are stored.
Routine QuestManager::GetInGameExp() {
    const bool givesExp = expBar->IsShown();
    co_await Seconds(0.2);
    // Leaving here keeps uncalculatedExp as it is, so nothing is lost if the party is revived.
    if (RunState::Is(RunState::State::GameOver) || !RunState::LivingLeader()) co_return;
    if (givesExp && !killedTreasureMonsterKey.empty()) co_await SpinTreasureWheel();
    // A won run still gets its wheel above, but no experience and no new record.
    if (RunState::Is(RunState::State::GameWin)) co_return;
    if (givesExp) {
        Log::Info("Get In Game Exp: " + ToText(uncalculatedExp));
        // Emptied before any further wait, so that kills during the level-up count for the next
        // settlement. With 90 of 100 and 30 new points, LevelUp gets 30 and leaves 20, and the bar
        // then fills to 20 of the new requirement in 0.2 seconds.
        float shown = std::exchange(uncalculatedExp, 0.f);
        currInGameExp += shown;
        if (currInGameExp >= currInGameRequireExp) {
            co_await LevelUp(shown);
            shown = currInGameExp;
        }
        expBar->FillTo(currInGameExp / currInGameRequireExp, shown * EXP_BAR_SECONDS);
    }
    while (EatAllCoinCoroutine || LevelManager::instance->SelectAbilityView->Active()) co_await NextFrame();
    // Comes after the wait because SaveRestartGameData leaves out level and experience while the
    // ability choice is open.
    SaveRestartGameData(/*nextMap=*/false);
}

Routine QuestManager::LevelUp(float gained) {
    // Has to precede the freeze block, which would keep the experience out of the record.
    SaveRestartGameData(/*nextMap=*/false);  // a game that ends during the choice still owes this level
    // Held until the routine ends; the waits and the bar below therefore run in real time.
    const TimeHold time(this);
    gameUpdateFreezeBlock->SetActive(true);
    const float overflow = currInGameExp - currInGameRequireExp;
    // Only the part that fills the old level is animated: 30 gained with 20 over takes 0.1
    // seconds.
    const float seconds = (gained - overflow) * EXP_BAR_SECONDS;
    currInGameExp = overflow;
    ++currInGameLevel;
    expBar->FillTo(1, seconds).RealTime();
    co_await RealSeconds(seconds);
    expBar->InGameExpBarAnim->Play("InGameUpLevel");
    AudioManager::Play("Upgrade");
    co_await RealSeconds(0.15);
    expBar->Show(currInGameLevel, 0);
    currInGameRequireExp = RequiredInGameExp(currInGameLevel);
    co_await RealSeconds(0.15);
    LevelManager::instance->DisplayAbilitySelectView(/*fairy=*/false);
    // Lifted only after the choice has been called up, since SaveRestartGameData takes either of
    // the two as a sign of a level without its pick.
    gameUpdateFreezeBlock->SetActive(false);
}

// --- The wheel of a treasure monster ---

Routine QuestManager::SpinTreasureWheel() {
    const TimeHold time(this);
    // Set before the wheel is asked for, as the callback that clears it might run at once.
    isDrawWheelLoading = true;
    // Taking the key out keeps the next settlement from showing the same wheel again.
    ShowTreasureWheel(std::exchange(killedTreasureMonsterKey, {}));
    while (isDrawWheelLoading) co_await NextFrame();
    co_await RealSeconds(0.2);
}

void QuestManager::ShowTreasureWheel(const std::string& wheelKey) {
    const bool isEvent = wheelKey == TreasureEnemy::EVENT_LUCKY_DRAW_WHEEL_KEY;
    // Both callbacks copy the key: the caller's string is a temporary that ends with the call.
    const auto fill = [this, isEvent, wheelKey](TreasureMonsterLuckyDrawWheelView& wheel) {
        const bool isCounted = restartData && restartData->LoadOtherParameters(wheelKey, 0) > 0;  // a killed run brings it back
        // The day's count drops once per wheel. The mark stored under its key makes a resumed run
        // show the wheel again without a second deduction.
        if (!isCounted) {
            SaveChanged(--(isEvent ? Save().tm_todayEventTreasureCount : Save().tm_todayTreasureCount));
            MissionManager::UpdateMissionStatus(Mission::MissionType::DailyTreasureEnemy, 0);
            if (restartData) restartData->SaveOtherParameters(wheelKey, 1);
        }
        tmDrawWheelView = &wheel;
        wheel.Init(isEvent);
    };
    OpenPopUp<TreasureMonsterLuckyDrawWheelView>(wheelKey, this, fill, [this, wheelKey] {
        killedTreasureMonsterKey = wheelKey;  // the next room tries again
        isDrawWheelLoading = false;
    });
}

// --- What the player gets at the end ---

void QuestManager::UpdateGameEndExp() {
    if (RunState::IsRaidOrTrial()) return;
    const LevelManager& level = *LevelManager::instance;
    const float base = static_cast<float>(level.calculatedLevel + 1) * 0.35f * std::pow(static_cast<float>(level.subLevel + 1), 1.63f);
    // With calculatedLevel 9, subLevel 3, a multiplier of 1 and a bonus of 0.5: 10 * 0.35 * 4^1.63
    // is about 33.5, times 1.5 gives 50.
    gainPlayerExp = RoundToInt(base * level.currDropRateData->expAmountMultiplier * (periodBonusEvent->PlayerExpBonus + 1));
}

void QuestManager::DoubleBonusCount() {
    inGameCoin *= 2;
    // Must come before the doubling: with 5 tokens, 5 more are added and the count becomes 10.
    AddEventToken(BonusCount);
    BonusCount *= 2;
}

void QuestManager::SaveInGameCoin(int multiplier, bool) {
    // Credits only what the multiplier adds, and so must use the old amount: 200 coins times 3
    // credit 400 and leave inGameCoin at 600.
    PlayerSaveDataManager::instance->UpdateCoin(inGameCoin * (multiplier - 1));
    inGameCoin *= multiplier;
    if (gameEndViewController) gameEndViewController->SwitchButton(GameEndViewController::ButtonType::Coin, 1);
}

}  // namespace game
