/*
 * Answers questions about the mode, state and party of a run from the managers' instances and
 * keeps nothing itself, so each answer holds only for the moment. Party copes with a missing
 * InputController; Mode, Is and Set need their manager to exist.
 */
#include "game/run/flow/RunState.h"

#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

GameMode RunState::Mode() { return PlayerSaveDataManager::instance->currGameMode; }
bool RunState::IsTrial() { return Mode() == GameMode::TrialMode; }
bool RunState::IsRaid() { return Mode() == GameMode::RaidBoss; }
bool RunState::IsRaidOrTrial() { return IsRaid() || IsTrial(); }
bool RunState::IsFirstRun() { return Save().t_tutorialPhase == 0; }

bool RunState::Is(State state) { return GameManager::instance->currGameState == state; }
void RunState::Set(State state) { GameManager::instance->currGameState = state; }

Ref<HeroGroup> RunState::Party() { return InputController::instance ? InputController::instance->players : nullptr; }

Ref<Character> RunState::LivingLeader() {
    const Ref<HeroGroup> party = Party();
    if (!party || party->characters.empty()) return nullptr;
    const Ref<Character> first = party->characters.front();
    // Only the first member counts: if it is a minion, dying or without HP, the answer is none
    // even while others still stand.
    return first && !first->isDying && first->HP > 0 && !first.As<Minion>() ? first : nullptr;
}

}  // namespace game
