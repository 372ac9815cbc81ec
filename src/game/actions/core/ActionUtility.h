#pragma once

#include <string_view>
#include <vector>

#include "game/Prelude.h"

namespace game {

class ActionSituation;
class BuffScriptableObject;
class Character;

enum class Direction { None, Forward, Backward, Left, Right };

struct ActionUtility {
    // Lifts a ray between feet: along the floor it would graze the foot of a wall instead of hitting it.
    static constexpr glm::vec3 ABOVE_FLOOR{0, 0.1f, 0};
    static constexpr float TURN_AT_ONCE = 999;  // as degrees a call

    static glm::vec3 GetVector3FromDirection(Direction dir);
    // The direction as the object faces, turned by up to half of `scope` degrees, and no longer than `clamp`.
    static glm::vec3 RandomPlaceInDirection(const Ref<Object>& startTrans, Direction dir, float scope, float clamp);
    static glm::vec3 RandomInSquare(float reach);                         // level, up to so many metres to each side of the origin
    static glm::vec3 Normalized(const glm::vec3& vector);                 // zero when it is too short to have a direction
    static float DegreesBetween(const glm::vec3& a, const glm::vec3& b);  // 0 when one has no direction
    static glm::quat Yaw(float degrees);
    // Turns an object by at most so many degrees towards the level part of a direction.
    static void TurnTowards(const Ref<Object>& turned, const glm::vec3& direction, float degrees);

    // Is this game time still to come? As with waits, the last millisecond doesn't count.
    static bool IsAhead(double moment) { return moment - Time::now >= 0.001; }

    static std::vector<Ref<Character>> GroupMembers(const Ref<Character>& unit);  // as of now; without a group the unit alone
    static std::vector<Ref<Character>> ReceiversOf(const BuffScriptableObject& buff, const Ref<Character>& giver);
    static void TakeOn(const Ref<Character>& unit, ActionSituation situation);  // its action comes from elsewhere, and is the unit's now
};

struct AnimatorHelper {
    static bool ContainsParam(const Ref<Animator>& animator, std::string_view name);
};

}  // namespace game
