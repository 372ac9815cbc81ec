#include "player/script/fight/Fight.h"

#include <stdexcept>

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "game/combat/units/Character.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/tables/Tables.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/run/choice/RadialSelectSkill.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/ending/PlayerReliveCountDownView.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/GameManager.h"
#include "player/script/Script.h"
#include "player/script/fight/Fighter.h"

namespace script {

using namespace game;

namespace {

class Fight {
public:
    // Its own chance follows from the game's, so that a seed still decides all.
    explicit Fight(float care) : chance(static_cast<std::uint64_t>(Random::Range(0, 1 << 30))), fighter(care, chance) {}

    std::string Play(double seconds, const std::string& goal) {
        constexpr double LOOK = 0.1, PATIENCE = 30;  // seconds
        for (const double end = Time::real + seconds; Time::real < end && !World::quitting; World::Run(LOOK)) {
            if (!goal.empty() && Finger::Find(goal)) break;
            if (const Ref<QuestManager> run = QuestManager::instance) {
                if (run->gameEndViewController) return run->gameEndViewController->win ? "won" : "lost";
                if (run->playerReliveView) return "lost";
                if (const auto raid = RaidBossInGameViewController::instance; raid && raid->GameEndViewObject->Active()) return "over";
                Step();
            }
            if (fighter.SecondsWithoutProgress() > PATIENCE) throw std::runtime_error("it can't get on: " + Whereabouts());
        }
        return "playing";
    }

private:
    void Step() {
        const Ref<Character> leader = InputController::Leader();
        if (GameManager::IsPlaying() && Time::scale > 0 && leader && !leader->isDying && MapManager::instance->mapData)
            return fighter.Act(*leader);
        Finger::Stick(glm::vec2(0));
        if (PressWhatAsks()) return fighter.NoteProgress();
        if (LevelManager::instance->SelectAbilityView->Active()) PickAbility();
    }

    // The prompt of the first run, the angel, who is declined, and the start of a trial.
    static bool PressWhatAsks() {
        for (const char* button : {"TutorialSkillButton", "AngelBackButton", "TrialStartButton"}) {
            if (!Finger::CanPress(button)) continue;
            Finger::Press(button);
            return !Finger::CanPress(button);
        }
        return false;
    }

    void PickAbility() {
        if (!LevelManager::instance->radialSelectSkill->cardInput->input) return;  // the cards still spin
        const glm::vec2 cards[] = {{-1, 0}, {0, 1}, {1, 0}};
        const std::size_t had = LevelManager::instance->selectedAbilities.size();
        Finger::Stick(cards[chance.NextWhole(0, 3)]);
        World::Run(0.2);
        Finger::Stick(glm::vec2(0));
        World::Run(0.04);
        if (LevelManager::instance && LevelManager::instance->selectedAbilities.size() != had) fighter.NoteProgress();
    }

    std::string Whereabouts() const {
        if (!QuestManager::instance) return "no run is being played";
        std::string told = "on " + MapManager::instance->currMapName;
        if (const Ref<Character> leader = InputController::Leader())
            told += " at " + ToText(leader->object->Position().x, "0.0") + " " + ToText(leader->object->Position().z, "0.0");
        return told + ", last " + fighter.Intent() + "; the game is in " + std::string(NameOf(GameManager::instance->currGameState)) +
               " at the time scale " + ToText(Time::scale);
    }

    Random chance;
    Fighter fighter;
};

constexpr float USUAL_CARE = 0.4f;

const Command fight("fight", [](Words& words) {
    const float seconds = words.Number("the time");
    const float care = words.Empty() ? USUAL_CARE : words.Number("the care");
    const double start = Time::real;
    const std::string outcome = FightFor(seconds, care);
    Print(outcome + " " + ToText(Time::real - start, "0"));
});

const Command fightUntil("fight-until", [](Words& words) {
    const std::string goal = words.Next("the name");
    const std::string outcome = FightFor(words.Number("the time"), USUAL_CARE, goal);
    if (!Finger::Find(goal)) throw std::runtime_error("it didn't come (" + outcome + "): " + Finger::WhyMissing(goal));
});

const Command learn("learn", [](Words& words) {
    const auto ability = Tables::Find<AbilityScriptableObject>(words.Next("the ability"));
    if (!ability) throw std::runtime_error("there is no such ability");
    if (!InputController::Leader()) throw std::runtime_error("there is no party");
    ability->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
});

const Command knockOut("knock-out", [](Words&) {
    const Ref<Character> leader = InputController::Leader();
    if (!leader) throw std::runtime_error("there is no party");
    leader->HP = 0;
    leader->Death(/*isFall=*/false);
});

}  // namespace

std::string FightFor(double seconds, float care, const std::string& goal) {
    const std::string outcome = Fight(care).Play(seconds, goal);
    Finger::Stick(glm::vec2(0));
    return outcome;
}

}  // namespace script
