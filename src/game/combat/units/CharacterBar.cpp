// The HP bar over a unit, and the numbers and words that hits leave there.
#include "engine/drawing/Camera.h"
#include "engine/text/Numbers.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "game/combat/displays/DamageText.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/extentions/DamageExtention.h"
#include "game/combat/units/Character.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

namespace {

constexpr glm::vec4 BLACK{0, 0, 0, 1};
constexpr float FADE_SECONDS = 0.5f;

}  // namespace

bool Character::OwnsHpBar() const { return HPBar && HPBar->IsOwnedBy(const_cast<Character*>(this)); }

void Character::InitHpBar() { InitHpBarGeneral(); }

void Character::InitHpBarGeneral() {
    if (!QuestManager::instance) return;  // only a run shows bars
    const Ref<Object> original = QuestManager::instance->HPBarPrefab;
    const Ref<Object> container = QuestManager::instance->HPViewContainer;
    Ref<Object> bar = PoolingManager::instance->GetGameObject(original, container);
    HPBar = bar->GetComponent<HpBar>();
    std::erase_if(HPBar->owners, [](const Ref<Character>& owner) { return !owner; });
    if (!HPBar->owners.empty()) {
        bar = Instantiate(original, container);
        HPBar = bar->GetComponent<HpBar>();
    }
    bar->SetActive(!HideHPBar);

    HPBarRect = bar->GetComponent<Rect>();
    HPBarBaseImage = HPBar->base;
    HPBarFill = HPBar->fill;
    HPBarShieldFill = HPBar->shield;
    for (const Ref<Image>& image : {HPBarBaseImage, HPBarFill, HPBarShieldFill}) {
        Tween::KillAll(image);
        image->rect->SetPosition({0, HPBarYOffset + 100});
    }
    HPBarBaseImage->color = BLACK;
    HPBarFill->color.a = 1;
    HPBarFill->fill = 1;
    HPBarShieldFill->fill = 0;
    HPBar->owners.push_back(this);
    hasLostHpBar = false;
}

void Character::SetHPBarPosition(bool forceSet) {
    if (!HPBarRect || (!forceSet && !HPBarRect->object->Active())) return;
    const Ref<Camera> camera = Camera::Main();
    if (!camera || !QuestManager::instance || !QuestManager::instance->mainCanvas) return;
    const glm::vec2 share = glm::vec2(camera->WorldToScreen(object->Position())) / camera->Size();
    const glm::vec2 canvas = QuestManager::instance->mainCanvas->GetComponent<Rect>()->Size();
    HPBarRect->Follow(share * canvas - canvas * 0.5f);
}

void Character::ShowHpBar() {
    if (hasLostHpBar) InitHpBar();
    if (!HPBar || !HPBarBaseImage || !HPBarFill) return;
    if (HPBar->object->ActiveSelf() && HPBarBaseImage->color.a >= 1) return;
    for (Tween& fade : hpBarFadeOutTweeners) fade.Kill();
    hpBarFadeOutTweeners.clear();
    HPBar->object->SetActive(!HideHPBar);
    SetHPBarPosition(/*forceSet=*/true);
    HPBarBaseImage->color = BLACK;
    HPBarFill->color.a = 1;
}

void Character::HPBarFadeOutTween() {
    if (!HPBarBaseImage || !HPBarFill) return;
    const Ref<Character> self = this;
    hpBarFadeOutTweeners.push_back(Tween::Fade(HPBarBaseImage, 0, FADE_SECONDS).Then([self] { self->ReleaseHpBar(); }));
    hpBarFadeOutTweeners.push_back(Tween::Fade(HPBarFill, 0, FADE_SECONDS));
}

// The bar may serve another unit at once, so this one forgets it.
void Character::ReleaseHpBar() {
    if (!OwnsHpBar()) return;
    std::erase(HPBar->owners, Ref<Character>(this));
    if (HPBar->owners.empty()) ReturnToPool(HPBar->object);
    HPBar = nullptr;
    HPBarRect = nullptr;
    HPBarBaseImage = HPBarFill = HPBarShieldFill = nullptr;
    for (Tween& fade : std::exchange(hpBarFadeOutTweeners, {})) fade.Kill();  // or its end would release the next bar
    hasLostHpBar = !isDying;
}

void Character::CalculateShieldBar() {
    if (!HPBarShieldFill) return;
    float health = 0;
    for (const Ref<DamageExtention>& extension : damageExtention)
        if (extension && extension->Enabled()) health += extension->ShieldHealth();
    HPBarShieldFill->fill = health / Final(BuffType::MaxHP);
}

// --- Numbers and words ---

void Character::DisplayDamageText(Side side, float damage, const glm::vec3& position, bool isHeal, bool isCrit, bool reduceDamage) {
    constexpr glm::vec4 HEAL_COLOUR{0, 1, 0.2f, 1};
    constexpr float MOST = 1e8f;
    if (damage > MOST || damage < 1 || (isHeal && IsEnemy())) return;
    const Ref<DamageTextManager> manager = DamageTextManager::instance;
    if (!manager || !QuestManager::instance || manager->object->ChildCount() >= DamageText::MAX_DISPLAY_COUNT) return;
    const Ref<DamageText> text = manager->Show(position);
    if (!text) return;
    const std::vector<glm::vec4>& colours = QuestManager::instance->DamageTextColors;
    const std::size_t index = static_cast<std::size_t>(std::max(side, Side::Enemy));
    const glm::vec4 colour = isHeal ? HEAL_COLOUR : index < colours.size() ? colours[index] : glm::vec4(1);
    text->Init(damage, colour, isCrit, side > Side::Enemy, reduceDamage);
}

void Character::DisplayEffectMessageText(const std::string& message) {
    if (!DamageTextManager::instance) return;
    if (const Ref<DamageText> text = DamageTextManager::instance->Show(object->Position() + glm::vec3(0, 1, 0))) text->Init(message);
}

}  // namespace game
