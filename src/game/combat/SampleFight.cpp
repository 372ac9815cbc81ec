/*
 * Sets up a small fight from two lists of template keys and keeps it going. At the start it places
 * the party first and then the enemies, giving each unit its stats, group and starting values. On
 * each update a living unit turns to its closest living opponent and walks until it is in reach,
 * while the late update keeps the camera at a fixed offset from the leader. Both updates work on
 * the one list of placed units, whose first entry must be the leader, so the order of placing
 * matters.
 */
#include "game/combat/SampleFight.h"

#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(SampleFight);

void SampleFight::OnStart() {
    PlayerSaveDataManager::instance->ReInit();
    GameManager::instance->currGameState = GameManager::GameState::Playing;
    // The party goes before the enemies so that its first member becomes units.front(), which the
    // camera follows.
    for (std::size_t i = 0; i < party.size(); ++i) Place(party[i], static_cast<int>(i), false);
    for (std::size_t i = 0; i < enemies.size(); ++i) Place(enemies[i], static_cast<int>(i), true);
}

// isEnemy names the side to search, not the side of the given unit. Empty and dying units are
// passed over, a tie keeps the unit placed earlier, and the result is empty when nobody is left.
Ref<Character> SampleFight::Nearest(const Character& to, bool isEnemy) const {
    Ref<Character> best;
    const auto distance = [&](const Ref<Character>& unit) { return glm::distance(unit->object->Position(), to.object->Position()); };
    for (const Ref<Character>& unit : units)
        if (unit && !unit->isDying && bool(unit.As<Enemy>()) == isEnemy && (!best || distance(unit) < distance(best))) best = unit;
    return best;
}

// The leader stays where the screen has its bar.
void SampleFight::OnLateUpdate() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || units.empty() || !units.front()) return;
    const glm::vec3 leader = units.front()->object->Position();
    // The offset is taken once, from where the scene put the camera. Taking it again each frame
    // would cancel the follow, since the camera would be set back to where it already stands.
    if (!hasView) view = camera->object->Position() - leader;
    hasView = true;
    camera->object->SetPosition(leader + view);
}

// Everybody walks to the nearest opponent until an attack reaches it, and looks at it.
void SampleFight::OnUpdate() {
    for (const Ref<Character>& unit : units) {
        if (!unit || unit->isDying || unit->actionManager->actions.empty()) continue;
        // A party member is no Enemy, so the flag is true and it looks among the enemies; for an
        // enemy it is the other way round.
        const Ref<Character> opponent = Nearest(*unit, !unit.As<Enemy>());
        if (!opponent) continue;
        const glm::vec3 place = opponent->object->Position();
        const bool isNear =
            glm::distance(place, unit->object->Position()) < unit->actionManager->actions.front()->action->actionRange * 0.9f;
        // The qualified name calls the Character version itself and skips an override in a derived
        // class.
        unit->Character::FaceTarget(place);
        if (!unit->agent || !unit->agent->IsActive()) continue;
        // A unit in the middle of an action stands still even when its opponent has moved out of
        // reach.
        if (isNear || unit->actionManager->isTakingAction) unit->agent->Stop();
        else unit->agent->SetDestination(place);
    }
}

void SampleFight::Place(const std::string& key, int index, bool isEnemy) {
    constexpr float GAP = 1.6f;  // metres between two of a side
    const Ref<Object> original = Content::GetTemplate(key);
    if (!original) throw std::runtime_error("there is no unit " + key);
    // The whole-number division spreads a side outwards from the centre: indexes 0, 1, 2, 3 and 4
    // give 0, -1.6, 1.6, -3.2 and 3.2.
    const float side = static_cast<float>((index + 1) / 2) * (index % 2 ? -GAP : GAP);  // the first in the middle
    // The sides stand half the distance from the origin each, so the default 3 gives z = -1.5 for
    // the party and 1.5 for the enemies, who are turned by half a circle.
    const Ref<Object> made = Instantiate(original, {side, 0, isEnemy ? distance / 2 : -distance / 2},
                                         glm::angleAxis(isEnemy ? glm::pi<float>() : 0, glm::vec3(0, 1, 0)));
    const Ref<Character> unit = made->GetComponent<Character>();
    units.push_back(unit);
    unit->isSummoned = true;  // nobody waits for its return
    unit->Init();
    // The stats are set after Init, and HP after them, so the unit starts at the same number as
    // its MaxHP.
    for (const auto& [stat, value] : {std::pair(BuffType::MaxHP, HP),
                                      {BuffType::Attack, attack},
                                      {BuffType::Repel, 1.f},
                                      {BuffType::RepelResist, 0.1f},
                                      {BuffType::Crit, 0.2f},
                                      {BuffType::CritDamage, 1.75f},
                                      {BuffType::MeleeAttackReceiveRate, 1.f},
                                      {BuffType::RangeAttackReceiveRate, 1.f}})
        unit->InitProperty(stat, value);
    unit->HP = HP;
    if (isEnemy) {
        unit.As<Enemy>()->willDropItemWhenDeath = false;
        // Each enemy gets a group of its own rather than one for the side.
        const Ref<EnemyGroup> group = Object::Create("EnemyGroup")->AddComponent<EnemyGroup>();
        group->AddNewMember(unit);
        if (EnemyGenerateManager::instance) EnemyGenerateManager::instance->enemyGroups.push_back(group);
    } else if (InputController::instance && InputController::instance->players) {
        InputController::instance->players->AddNewMember(unit);
        unit->InitHpBar();
    }
    unit->actionManager->RssetRepelValue();
    unit->actionManager->ResetAttackValue();
    unit->actionManager->InitActionSituations();
}

void SampleFight::Describe(Fields& f) {
    Component::Describe(f);
    // Just the settings are described. The placed units and the camera offset are worked out anew
    // when the scene runs.
    FIELDS(party, enemies, distance, HP, attack);
}

}  // namespace game
