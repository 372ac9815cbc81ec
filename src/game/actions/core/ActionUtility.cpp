#include "game/actions/core/ActionUtility.h"

#include "engine/motion/Animator.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

glm::vec3 ActionUtility::GetVector3FromDirection(Direction dir) {
    switch (dir) {
        case Direction::Forward: return {0, 0, 1};
        case Direction::Backward: return {0, 0, -1};
        case Direction::Left: return {-1, 0, 0};
        case Direction::Right: return {1, 0, 0};
        default: return {0, 0, 0};
    }
}

glm::vec3 ActionUtility::RandomPlaceInDirection(const Ref<Object>& startTrans, Direction dir, float scope, float clamp) {
    const glm::vec3 direction = Yaw(Random::Range(-scope / 2, scope / 2)) * startTrans->TransformDirection(GetVector3FromDirection(dir));
    const float length = glm::length(direction);
    return length > clamp ? direction * (clamp / length) : direction;
}

glm::vec3 ActionUtility::RandomInSquare(float reach) { return {Random::Range(-reach, reach), 0, Random::Range(-reach, reach)}; }

glm::vec3 ActionUtility::Normalized(const glm::vec3& vector) {
    const float length = glm::length(vector);
    return length > 1e-5f ? vector / length : glm::vec3(0);
}

float ActionUtility::DegreesBetween(const glm::vec3& a, const glm::vec3& b) {
    const float lengths = glm::length(a) * glm::length(b);
    return lengths < 1e-15f ? 0 : glm::degrees(std::acos(glm::clamp(glm::dot(a, b) / lengths, -1.f, 1.f)));
}

glm::quat ActionUtility::Yaw(float degrees) { return glm::angleAxis(glm::radians(degrees), glm::vec3(0, 1, 0)); }

void ActionUtility::TurnTowards(const Ref<Object>& turned, const glm::vec3& direction, float degrees) {
    if (Normalized({direction.x, 0, direction.z}) == glm::vec3(0)) return;
    const auto heading = [](const glm::vec3& way) { return glm::degrees(std::atan2(way.x, way.z)); };
    const float now = heading(turned->Forward());
    const float missing = std::remainder(heading(direction) - now, 360.f);
    turned->SetRotation(Yaw(now + std::max(-degrees, std::min(missing, degrees))));
}

std::vector<Ref<Character>> ActionUtility::GroupMembers(const Ref<Character>& unit) {
    std::vector<Ref<Character>> members = unit->group ? unit->group->characters : std::vector{unit};
    std::erase(members, nullptr);
    return members;
}

std::vector<Ref<Character>> ActionUtility::ReceiversOf(const BuffScriptableObject& buff, const Ref<Character>& giver) {
    std::vector<Ref<Character>> receivers = GroupMembers(giver);
    if (buff.isTeamBuff) return receivers;
    if (buff.isTeamBuffExcludeSelf) std::erase(receivers, giver);
    else if (buff.toHeroBuff) receivers = {InputController::Leader()};
    else if (buff.toMinionBuff) std::erase_if(receivers, [](const Ref<Character>& member) { return !member.As<Minion>(); });
    else receivers = {giver};
    std::erase(receivers, nullptr);
    return receivers;
}

void ActionUtility::TakeOn(const Ref<Character>& unit, ActionSituation situation) {
    const Ref<CharactorAction> action = situation.action;
    action->character = unit;
    action->SetActionBelongs();
    unit->actionManager->AdditionalAddActionSituations(std::make_shared<ActionSituation>(std::move(situation)), /*isInit=*/false);
    action->UpdateActionValue(/*needSP=*/true);
}

bool AnimatorHelper::ContainsParam(const Ref<Animator>& animator, std::string_view name) { return animator->Has(name); }

}  // namespace game
