#include "game/combat/displays/DamageText.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Text.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/shell/device/SettingMenuManager.h"

namespace game {

REGISTER(DamageText);

constexpr float STEP = static_cast<float>(Time::STEP);
constexpr float SIZE_FACTOR = 1.5f;  // units for each point of the size rule

void DamageText::Init(float damage, const glm::vec4& color, bool isCrit, bool canBeOne, bool reduceDamage) {
    constexpr glm::vec4 REDUCED{0.45f, 0.6f, 1, 1};
    constexpr int MOST_GROUPS = 16;    // of enemies, for smooth texts on a weak device
    TextUI->object->SetLocalScale(1);  // the motion of a word may have left it small and faded
    if (const Ref<Group> group = TextUI->GetComponent<Group>()) group->alpha = 1;
    stepVector = {0, std::min(damage, 1000.f) * 0.0001f + 0.2f, 0};
    std::string shown = canBeOne && Approximately(damage, 1) ? "1" : ToText(RoundToInt(2 * damage));
    if (isCrit) shown += "<color=#FF0000>!</color>";
    if (reduceDamage) shown = "<sprite=equip_icon_shield> " + shown;
    TextUI->size = std::min(std::trunc(damage / 120) + 25, 45.f) * SIZE_FACTOR;
    TextUI->color = reduceDamage ? REDUCED : color;
    TextUI->text = shown;
    const bool isSmooth = SettingMenuManager::isHighQuality || EnemyGenerateManager::GroupCount() <= MOST_GROUPS;
    if (isSmooth) StartRoutine(FloatingText());
    else StartRoutine(FloatingTextSlow());
}

void DamageText::Init(const std::string& msg) {
    TextUI->size = 24 * SIZE_FACTOR;
    TextUI->text = msg;
    TextUI->color = {0.85f, 0.85f, 1, 1};
    stepVector = glm::vec3(0);
    if (anim) anim->Play();
}

void DamageText::Step(float fall) {
    place += stepVector;
    stepVector.y += fall;
}

Routine DamageText::FloatingText() {
    constexpr float FALL = -0.5f * STEP;
    stepVector.x = STEP * Random::drawing.NextReal() * 2 - STEP;
    for (int i = 0; i < 25; ++i) {
        Step(FALL);
        co_await PhysicsStep();
    }
    for (int tenths = 10; tenths > 0; --tenths) {
        TextUI->color.a = static_cast<float>(tenths) / 10;
        stepVector.y += FALL;
        place += stepVector;
        co_await PhysicsStep();
    }
    HideSelf();
}

Routine DamageText::FloatingTextSlow() {
    constexpr float FALL = -1.5f * STEP;
    constexpr double PERIOD = 0.1;  // seconds
    stepVector.x = 3 * (STEP * Random::drawing.NextReal() * 2 - STEP);
    for (int i = 0; i < 7; ++i) {
        Step(FALL);
        co_await Seconds(PERIOD);
    }
    for (int tenths = 3; tenths > 0; --tenths) {
        TextUI->color.a = static_cast<float>(tenths) / 10;
        stepVector.y += FALL;
        place += stepVector;
        co_await Seconds(PERIOD);
    }
    HideSelf();
}

void DamageText::HideSelf() {
    object->SetActive(false);
    ReturnToPool(object);
}

void DamageText::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TextUI, anim);
    CALLS(HideSelf);
}

}  // namespace game
