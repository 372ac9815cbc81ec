#include "game/run/hud/ConditionalTrigger.h"

#include "engine/physics/Collider.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"

namespace game {

REGISTER(ConditionalTrigger);

bool ConditionalAction::IsConditionNecessary() const {
    const PlayerSaveData& save = Save();
    switch (condition) {
        case Condition::MinionExist: return std::ranges::count(save.p_usingMinion, conditionTargetID) > 0;
        case Condition::HeroExist: return save.h_leader == conditionTargetID;
        case Condition::HeroNotEqual: return save.h_leader != conditionTargetID;
        default: return true;
    }
}

Ref<Character> ConditionalAction::Match(const Ref<Character>& entering) const {
    if (!entering) return nullptr;
    switch (condition) {
        case Condition::MinionExist: return entering.As<Minion>() && entering->ID == conditionTargetID ? entering : nullptr;
        case Condition::EnemyExist: return entering.As<Enemy>() && entering->ID == conditionTargetID ? entering : nullptr;
        default: return PartyManager::instance->SpawnedHero;  // who leads was tested when the map was made
    }
}

void ConditionalAction::Describe(Fields& f) {
    FIELDS(condition, conditionTargetID, action, showLocation, MessageOnTriggerTarget, MessageKey);
}

void ConditionalTrigger::OnCreate() {
    if (!PlayerSaveDataManager::data) return;  // a map that is only looked at
    if (onlyInActs && !LevelManager::DifficultyTier()) actions.clear();
    std::erase_if(actions, [](const ConditionalAction& entry) { return !entry.IsConditionNecessary(); });
    if (actions.empty()) Destroy(object);
}

void ConditionalTrigger::OnTriggerEnter(Collider& other) { TriggerMessageDisplay(other.GetComponent<Character>()); }

void ConditionalTrigger::TriggerMessageDisplay(const Ref<Character>& triggerCharacter) {
    if (!object) return;  // two came in the same step
    for (const ConditionalAction& entry : actions) {
        const Ref<Character> subject = entry.Match(triggerCharacter);
        if (!subject) continue;
        QuestManager::instance->ShowInGameMessage(entry.MessageKey, glm::vec3(0), {0, popUpYOffset, 0}, entry.showLocation,
                                                  entry.MessageOnTriggerTarget ? subject : ActionCharacter, displayTime);
        return Destroy(object);
    }
}

void ConditionalTrigger::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(actions, ActionCharacter, displayTime, popUpYOffset, onlyInActs);
}

}  // namespace game
