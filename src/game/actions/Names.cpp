#include "game/actions/ActionSituation.h"
#include "game/actions/ActionUtility.h"
#include "game/actions/CharactorAction.h"
#include "game/combat/EnumNames.h"

namespace game {

bool EnumFromText(std::string_view text, ActionSituation::Condition& value) {
    constexpr std::array<std::string_view, 22> NAMES = {
        "None", "OpponentInRange", "AllianceHPFall", "OpponentInGroupRange", "FollowPlayerSkill", "Start", "OnClick", "OnAttack",
        "OnCD", "OnAttackPassive", "OnDead", "OnHold", "OnMinionDead", "OnClickOrHoldRelease", "OnHoldRelease", "SelfStatus",
        "LeaderStatus", "SelfStatusAlways", "LeaderStatusAlways", "OnHeal", "BossOnHPBarBreak", "OnAttackReal"};
    return FindName(NAMES, text, value);
}
bool EnumFromText(std::string_view text, ActionSituation::ConditionStatusTarget& value) {
    return FindName(std::array<std::string_view, 3>{"HP", "SP", "BuffPercentage"}, text, value);
}
bool EnumFromText(std::string_view text, ActionSituation::Operator& value) {
    return FindName(std::array<std::string_view, 3>{"Larger", "Smaller", "Equal"}, text, value);
}
bool EnumFromText(std::string_view text, ActionSituation::ActionTarget& value) {
    return FindName(std::array<std::string_view, 3>{"Self", "Leader", "Enemy"}, text, value);
}
bool EnumFromText(std::string_view text, CharactorAction::IsAttack& value) {
    return FindName(std::array<std::string_view, 3>{"Default", "Attack", "NonAttack"}, text, value);
}
bool EnumFromText(std::string_view text, CharactorAction::OnHitParticleEffect& value) {
    return FindName(std::array<std::string_view, 3>{"None", "Slash", "Custom"}, text, value);
}
bool EnumFromText(std::string_view text, Direction& value) {
    return FindName(std::array<std::string_view, 5>{"None", "Forward", "Backward", "Left", "Right"}, text, value);
}

} // namespace game
