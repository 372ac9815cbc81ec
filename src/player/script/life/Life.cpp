// `life ACTS`: a new player plays by finger alone until so many acts are won, and decides as it goes.
#include <stdexcept>

#include "engine/text/Texts.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/title/map/MainDifficulty.h"
#include "player/script/Script.h"
#include "player/script/fight/Fight.h"
#include "player/script/life/Chores.h"
#include "player/script/life/Hand.h"
#include "player/script/monkey/Soundness.h"

namespace script {

using namespace game;

namespace {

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
        using namespace Chores;
        for (const auto chore :
             {&TakeGifts, &TakeMissions, &OpenChests, &ChooseParty, &FuseItems, &WearTheBest, &SpendCoins, &SendExpeditions})
            chore();
        Hand::Try("NightmareButton", 0);  // which its lesson has chosen: back to Normal
        while (Hand::Try("ActNext", 3)) {
        }
    }

    void Sleep() {
        ++day;
        runsToday = 0;
        Obey("app blur");
        Obey("set clock " + DateTime::UtcNow().Date().AddDays(1).AddHours(9).ToText());
        Obey("app focus");
        World::Run(3);
        Hand::GoHome();
    }

    static bool Fight() {
        constexpr double LONGEST = 1800;  // seconds
        Obey("until PauseButton 20");
        const std::string outcome = FightFor(LONGEST, /*care=*/0.4f);
        if (outcome == "playing") throw std::runtime_error("a run has no end");
        return outcome == "won";
    }

    int day = 1, runsToday = 0;
};

const Command follow("follow", [](Words&) { Hand::GoHome(); });
const Command life("life", [](Words& words) { Life().Live(static_cast<int>(words.Number("the number of acts"))); });
}  // namespace

}  // namespace script
