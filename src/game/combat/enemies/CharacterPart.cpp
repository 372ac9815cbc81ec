#include "game/combat/enemies/CharacterPart.h"

#include "engine/physics/Collider.h"

namespace game {

REGISTER(CharacterPart);

void CharacterPart::OnCreate() {
    if (!character && object->Parent()) character = object->Parent()->GetComponentInParent<Character>();
    if (!character) return;
    stateEffectControl = character->stateEffectControl;
    modelTrans = character->modelTrans;
}

float CharacterPart::TakeHit(const Hit& hit) {
    Hit passedOn = hit;
    passedOn.damage *= radio;
    return character->TakeHit(passedOn);
}

void CharacterPart::Describe(Fields& f) {
    Character::Describe(f);
    FIELDS(radio, character);
}

std::vector<Ref<Collider>> PartsFirst(std::vector<Ref<Collider>> colliders) {
    std::ranges::stable_partition(colliders, [](const Ref<Collider>& each) { return each && each->GetComponent<CharacterPart>(); });
    return colliders;
}

}  // namespace game
