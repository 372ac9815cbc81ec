#include "game/combat/enemies/CharacterPart.h"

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

}  // namespace game
