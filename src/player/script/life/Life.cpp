// `life ACTS`: a new player plays by finger alone until so many acts are won, and decides as it goes.
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/records/Files.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/rules/Slots.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/title/map/MainDifficulty.h"
#include "player/script/Script.h"
#include "player/script/fight/Fight.h"
#include "player/script/life/Chores.h"
#include "player/script/life/Hand.h"
#include "player/script/monkey/Soundness.h"

namespace script {

using namespace game;

namespace {

void SleepUntilMorning() {
    Obey("app blur");
    Obey("set clock " + DateTime::UtcNow().Date().AddDays(1).AddHours(9).ToText());
    Obey("app focus");
    World::Run(3);
    Hand::GoHome();
}

bool HasRunBegun() {
    return World::RunUntil([] { return static_cast<bool>(Object::FindAnywhere("PauseButton")); }, 20);
}

bool Fight() {
    constexpr double LONGEST = 1800;  // seconds
    Obey("until PauseButton 20");
    const std::string outcome = FightFor(LONGEST, /*care=*/0.4f);
    if (outcome == "playing") throw std::runtime_error("a run has no end");
    return outcome == "won";
}

class Life {
public:
    void Live(int acts) {
        Obey("press StartButton 20");
        Fight();
        Hand::GoHome();
        for (int act = 1; act <= acts; ++act) Win(act);
    }

private:
    void Win(int act) {
        constexpr int MOST_TRIES = 25, ACT_OF_THE_PURCHASE = 2;
        if (act == ACT_OF_THE_PURCHASE) Chores::BuyGems();
        for (int tries = 1; tries <= MOST_TRIES; ++tries) {
            Prepare();
            const double began = Time::real;
            Obey("press PlayButton 5");
            const bool isWon = Fight();
            const double minutes = (Time::real - began) / 60;
            Hand::GoHome();
            if (const std::string flaw = FlawOf(Save()); !flaw.empty()) throw std::runtime_error("the save is unsound: " + flaw);
            if (!isWon) continue;
            if (Save().normal_level < ActEnd(act - 1)) throw std::runtime_error("the win of act " + ToText(act) + " isn't kept");
            return Print(Format("act {0}: try {1}, {2:0.0} minutes, day {3}, hero level {4}, {5} minions, {6} items", act, tries, minutes,
                                day, Save().h_heroLevels.at(Save().h_leader) + 1, Save().p_minionLevels.size(),
                                Save().eq_equipments.size()));
        }
        throw std::runtime_error(Format("act {0} isn't won in {1} tries", act, MOST_TRIES));
    }

    void Prepare() {
        constexpr int RUNS_A_DAY = 3, STAMINA_OF_A_RUN = 5;
        if (runsToday >= RUNS_A_DAY || Save().s_stamina < STAMINA_OF_A_RUN) Sleep();
        ++runsToday;
        Chores::DoAll();
        while (Hand::Try("ActNext", 3)) {
        }
    }

    void Sleep() {
        ++day;
        runsToday = 0;
        SleepUntilMorning();
    }

    int day = 1, runsToday = 0;
};

// The same over all difficulties. Whichever next act has the weakest enemies is played.
class LongLife {
public:
    // `folder`: where the save lies with which each act is first tried; empty: nowhere.
    void Live(int days, int runsADay, std::string folder) {
        keptIn = std::move(folder);
        Obey("press StartButton 20");
        if (HasRunBegun()) Fight();  // a new player's first
        Hand::GoHome();
        for (day = 1; day <= days; ++day) {
            for (int run = 0; run < runsADay && GoOn(); ++run) {
            }
            PlayDungeon();
            Report("");
            SleepUntilMorning();
        }
    }

private:
    // False when nothing is left, or no stamina.
    bool GoOn() {
        Chores::DoAll();
        const std::optional<int> difficulty = ChooseAct();
        const int cost = MapLevelSetting::instance->levelInfos.front()->requiredStamina;
        if (!difficulty) return PlayDare();
        if (Save().s_stamina < cost * MainDifficulty::Displayed()->staminaFactor) return false;
        const int act = NextAct(*difficulty);
        const std::string name = std::string(1, "NMHW"[*difficulty]) + ToText(act + 1);
        if (++tries[name] == 1 && !keptIn.empty()) engine::Files::Write(keptIn + "/" + name + ".json", ToJson(Save()));
        Obey("press PlayButton 5");
        const bool isWon = FightOrLeave();
        if (const std::string flaw = FlawOf(Save()); !flaw.empty()) throw std::runtime_error("the save is unsound: " + flaw);
        if (isWon) Report(Format("{0} won at try {1}", name, tries[name]));
        return true;
    }

    static int Reached(int difficulty) { return MainDifficulty::Of(MAIN_MODES.at(difficulty))->Reached(); }
    static int NextAct(int difficulty) { return MapLevelSetting::instance->GetLevelFromInt(Reached(difficulty)).x; }

    static std::optional<int> ChooseAct() {
        std::vector<std::pair<int, int>> open;  // by the enemies' level
        for (int difficulty = 0; difficulty < std::ssize(MAIN_MODES); ++difficulty) {
            if (Reached(difficulty) >= MapLevelSetting::instance->gameMaxLevel) continue;
            const LevelInfoData& act = *MapLevelSetting::instance->levelInfos.at(NextAct(difficulty));
            const int extra = LevelManager::ExtraLevels(act, static_cast<ApplyLevel>(difficulty));
            open.emplace_back(act.levelBase + act.levelExtra + extra, difficulty);
        }
        std::ranges::sort(open);
        for (const auto& [level, difficulty] : open) {
            if (!Show(difficulty)) continue;  // it isn't open yet
            while (Hand::Try("ActNext", 3)) {
            }
            return difficulty;
        }
        return std::nullopt;
    }

    static bool Show(int difficulty) {
        const int& shown = MapLevelSetting::instance->displayingModeIndex;
        for (int tap = 0; tap < 4 && shown != difficulty; ++tap)
            for (const char* button : {"NormalButton", "NightmareButton", "HellButton", "WorldEndButton"})
                if (Hand::Try(button, 0)) break;
        return shown == difficulty;
    }

    // The day's, as hard as it is meant for this hero.
    static void PlayDungeon() {
        const SpecialLevelInfoData& dungeon = *MapLevelSetting::instance->dailyQuestInfos.at(DateTime::UtcNow().DayOfWeek());
        const auto isMeant = [](const auto& level) { return level->suggestedLevel <= HeroLevel(); };
        const auto row = std::ranges::count_if(dungeon.datas, isMeant);
        if (row > 0 && Enter(dungeon.LevelKey, static_cast<int>(row))) FightOrLeave();
        Hand::GoHome();
    }

    // The hardest difficulty of a dungeon that is open for a while. False when none is left to win.
    bool PlayDare() {
        constexpr int DARE = 5;
        for (const auto& [key, level] : MapLevelSetting::instance->descendedLevels) {
            const bool isWon = Save().clearedDescendedDungeons.Get(key) >> 2 * (DARE - 1) & 1;
            if (isWon || !key.starts_with("Descended_")) continue;
            const bool hasBegun = Enter(key, DARE);
            if (hasBegun && FightOrLeave()) Report("dare " + key + " won");
            Hand::GoHome();
            if (hasBegun) return true;
        }
        return false;
    }

    static bool Enter(const std::string& dungeon, int row) {
        return Hand::Try("SpecialTab") && Hand::Find(dungeon, "DungeonList") && Hand::Find("Difficulty" + ToText(row), "Rows") &&
               HasRunBegun();
    }

    // Who can't get on gives up, and has lost.
    static bool FightOrLeave() {
        bool isWon = false;
        try {
            isWon = Fight();
        } catch (const std::exception& trouble) {
            Print(trouble.what());
            for (const char* button : {"PauseButton", "HomeButton", "LeaveButton"}) Hand::Try(button);
            Obey("until TitleViewMenuManager 30");
        }
        Hand::GoHome();
        return isWon;
    }

    static int HeroLevel() { return Save().h_heroLevels.at(Save().h_leader) + 1; }

    void Report(const std::string& event) const {
        const auto brief = &PlayerSaveDataManager::LongToShortString;
        float gear = 0;
        for (int slot = 0; slot < Slots::WORN; ++slot)
            if (const auto item = Slots::ItemIn(Save().h_leader, slot)) gear += item->baseProperties.GetTypeValue(BuffType::Attack);
        Print(Format(
            "day {0}: {1}. N{2} M{3} H{4} W{5}, hero level {6}, {7} coins, {8} stones, {9} gems, stamina {10}, attack from gear {11}", day,
            event.empty() ? "over" : event, Won(0), Won(1), Won(2), Won(3), HeroLevel(), brief(Save().iap_coin), Save().eq_enhancementStone,
            Save().iap_gem, Save().s_stamina, ToText(gear, "0")));
    }

    static int Won(int difficulty) {
        const bool isOver = Reached(difficulty) >= MapLevelSetting::instance->gameMaxLevel;
        return isOver ? static_cast<int>(MapLevelSetting::instance->levelInfos.size()) : NextAct(difficulty);
    }

    int day = 1;
    std::map<std::string, int> tries;  // "M7"
    std::string keptIn;
};

void LiveLong(Words& words) {
    const int days = static_cast<int>(words.Number("the number of days")), runs = static_cast<int>(words.Number("runs a day"));
    LongLife().Live(days, runs, words.Empty() ? "" : words.Text());
}

const Command longLife("long-life", &LiveLong);
const Command follow("follow", [](Words&) { Hand::GoHome(); });
const Command life("life", [](Words& words) { Life().Live(static_cast<int>(words.Number("the number of acts"))); });
}  // namespace

}  // namespace script
