#include "game/actions/extensions/ActionExtention.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(ActionExtention);
REGISTER(ActionExtention_SetStartPoint);
REGISTER(ActionMuiltChange);

void ActionExtention::OnStart() {
    Init();
    if (!charactorAction) charactorAction = GetComponent<CharactorAction>();
    hitListener = charactorAction->beforeDamagedAction.Add(this, [this](const Ref<IDamagable>& target) { beforeDamaged(target); });
    triggerListener = charactorAction->onTrigger.Add(this, [this] { OnTrigger(); });
    castListener = charactorAction->onCast.Add(this, [this] { OnCast(); });
}

void ActionExtention::OnTrigger() { Log::Info(object->name + " Is Triggering"); }
void ActionExtention::OnCast() { Log::Info(object->name + " Is Casting"); }

void ActionExtention::OnDestory() {
    if (!charactorAction) return;
    charactorAction->beforeDamagedAction.Remove(hitListener);
    charactorAction->onTrigger.Remove(triggerListener);
    charactorAction->onCast.Remove(castListener);
}

void ActionExtention::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(charactorAction);
    CALLS(OnDestory);
}

// --- Where it starts ---

void ActionExtention_SetStartPoint::OnCast() {
    ActionExtention::OnCast();
    const glm::vec3 place = StartPlace();
    object->SetPosition({place.x, object->Position().y, place.z});
}

glm::vec3 ActionExtention_SetStartPoint::StartPlace() {
    using Place = SummonSpell::SummonPosition;
    constexpr float FAR_REACHING = 10;  // metres of a leader's attack
    const Ref<Character> owner = charactorAction->character;
    const Ref<Character> leader = owner->group ? owner->actionManager->GetPlayerCharacter() : owner;
    if (startPoint == Place::DependByPlayerActionRange) {
        const ActionManager::SituationRef attack = leader->actionManager->SituationAt(0);
        startPoint = attack && attack->action->actionRange > FAR_REACHING ? Place::HeroPosition : Place::Target;
    }
    const auto around = [this](const Ref<Object>& centre) { return centre->Position() + ActionUtility::RandomInSquare(errorRadius); };
    switch (startPoint) {
        case Place::Target:
        case Place::Forward: return owner->object->Position() + owner->object->Forward() * (Random::Range(0.f, errorRadius) + 1);
        case Place::NearbySelf: return around(owner->object);
        case Place::NearbyThis: return around(object);
        case Place::HeroPosition: return around(leader->object);
        default: Log::Error("Not Impelemented you may Use Summon Spell to do that"); return glm::vec3(0);
    }
}

void ActionExtention_SetStartPoint::Describe(Fields& f) {
    ActionExtention::Describe(f);
    FIELDS(startPoint, errorRadius);
}

// --- Charges ---

void ActionMuiltChange::OnStart() { charage = MaxCharage; }

void ActionMuiltChange::Cast() {
    constexpr float BETWEEN_CHARGES = 0.1f;  // seconds
    if (!charactorAction) charactorAction = GetComponent<CharactorAction>();
    const Ref<ActionManager> manager = charactorAction && charactorAction->character ? charactorAction->character->actionManager : nullptr;
    const ActionManager::SituationRef actionSituation = manager ? manager->GetAddedSituation(charactorAction) : nullptr;
    if (!actionSituation) return;
    charage = std::max(charage - 1, 0);
    SetParticule();
    if (charage > 0) return manager->SetCoolDown(actionSituation, BETWEEN_CHARGES);
    charage = MaxCharage;
    CallLater("SetParticule", actionSituation->CDTime + BETWEEN_CHARGES);
}

void ActionMuiltChange::SetParticule() {
    for (std::size_t i = 0; i < charageParitcule.size(); ++i)
        if (charageParitcule[i]) charageParitcule[i]->SetActive(static_cast<int>(i) < charage);
}

void ActionMuiltChange::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(MaxCharage, charageParitcule, charactorAction);
    CALLS(Cast, SetParticule);
}

}  // namespace game
