#include "game/combat/enemies/CharacterPart.h"

namespace game {

REGISTER(CharacterPart);

void CharacterPart::OnCreate() {
    if (!character && object->Parent()) character = object->Parent()->GetComponentInParent<Character>();
    if (!character) return;
    stateEffectControl = character->stateEffectControl;
    modelTrans = character->modelTrans;
}

float CharacterPart::ITakeDamage(int side, float damage, const glm::vec3& extForce, const glm::vec3& textPos, int damageType,
                                 float floatingRate, bool isCritical) {
    return character->ITakeDamage(side, damage * radio, extForce, textPos, damageType, floatingRate, isCritical);
}
float CharacterPart::ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, const glm::vec3& textPos,
                                 int damageType, float floatingRate, bool isCritical) {
    return character->ITakeDamage(from, damage * radio, extForce, textPos, damageType, floatingRate, isCritical);
}
float CharacterPart::ITakeDamage(int side, float damage, const glm::vec3& extForce, int damageType, float floatingRate, bool isCritical) {
    return ITakeDamage(side, damage, extForce, object->Position(), damageType, floatingRate, isCritical);
}
float CharacterPart::ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, int damageType,
                                 float floatingRate, bool isCritical) {
    return ITakeDamage(from, damage, extForce, object->Position(), damageType, floatingRate, isCritical);
}
float CharacterPart::ITakeDamage(int side, float damage, int damageType, float floatingRate, bool showText, bool ignoreImmune) {
    return character->ITakeDamage(side, damage * radio, damageType, floatingRate, showText, ignoreImmune);
}
float CharacterPart::ITakeDamage(const Ref<CharactorAction>& from, float damage, int damageType, float floatingRate, bool showText,
                                 bool ignoreImmune) {
    return character->ITakeDamage(from, damage * radio, damageType, floatingRate, showText, ignoreImmune);
}

void CharacterPart::Describe(Fields& f) {
    Character::Describe(f);
    FIELDS(radio, character);
}

}  // namespace game
