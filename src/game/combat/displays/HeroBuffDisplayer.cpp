#include "game/combat/displays/HeroBuffDisplayer.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/Tween.h"
#include "engine/text/Numbers.h"
#include "engine/views/widgets/Image.h"
#include "game/actions/displays/MageSkillDisplay.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/displays/IconPop.h"
#include "game/combat/units/Hero.h"

namespace game {

REGISTER(BuffCountDisplayer);
REGISTER(LauraBuffDisplayer);
REGISTER(MusashiBuffDisplayer);
REGISTER(ScarlettCountDisplayer);
REGISTER(HeroBuffDisplayer);

constexpr float POP = 1.4f;

void PopIcon(const Ref<Image>& icon, const std::shared_ptr<Picture>& sprite, float scale) {
    constexpr float SECONDS = 0.3f;
    icon->color = glm::vec4(1);
    icon->picture = sprite;
    const Ref<Object> frame = icon->object->Parent();
    Tween::KillAll(frame);
    Tween::KillAll(icon);
    frame->SetLocalScale(scale);
    Tween::Scale(frame, 1, SECONDS);
    Tween::Fade(icon, 0, SECONDS);
}

// --- What all have ---

void HeroBuffDisplayer::OnStart() {
    if (!hero) hero = GetComponentInParent<Hero>();
    Init();
}

void HeroBuffDisplayer::Init() {
    if (BuffDisplayerReference || !hero || !hero->HPBar || !buffDisplayer) return;
    BuffDisplayerReference = Instantiate(buffDisplayer, hero->HPBar->object, Attach::Zero);
    BuffDisplayerReference->SetActive(true);
}

Ref<Image> HeroBuffDisplayer::Part(const std::string& name) const {
    const Ref<Object> part = BuffDisplayerReference ? BuffDisplayerReference->FindDeep(name) : nullptr;
    return part ? part->GetComponent<Image>() : nullptr;
}

bool HeroBuffDisplayer::HasGauge() const { return fillCounterTimeMax > 0 && FillCounter; }

void HeroBuffDisplayer::OnUpdate() {
    if (fillCounterStepCount == 0) UpdateFill();
}

void HeroBuffDisplayer::UpdateFill() {
    if (!HasGauge() || fillCounterTime >= fillCounterTimeMax) return;
    fillCounterTime += Time::delta;
    FillCounter->fill = fillCounterTime / fillCounterTimeMax;
}

void HeroBuffDisplayer::UpdateFill(int step) {
    if (!HasGauge() || fillCounterTime >= fillCounterTimeMax || fillCounterStepCount == 0) return;
    FillCounter->fill = static_cast<float>(step) / static_cast<float>(fillCounterStepCount);
    Log::Error(ToText(FillCounter->fill));
}

void HeroBuffDisplayer::ResetFillCounter() {
    if (!HasGauge()) return;
    FillCounter->object->Parent()->SetActive(true);
    fillCounterTime = 0;
}

void HeroBuffDisplayer::HideFillCounter() {
    if (FillCounter) FillCounter->object->Parent()->SetActive(false);
}

void HeroBuffDisplayer::shakeImage(const Ref<Object>& image) {
    const glm::vec3 scale = OPosMap.try_emplace(image, image->LocalScale()).first->second;
    Tween::KillAll(image);
    image->SetLocalScale(scale);
    Tween::ShakeScale(image, 0.05f, 1, 10, 90, /*fades=*/true);
}

void HeroBuffDisplayer::IncreaseIconEffect(const std::shared_ptr<Picture>& sprite, float scale) {
    if (IconEffect) PopIcon(IconEffect, sprite, scale);
}

void HeroBuffDisplayer::IncreaseFillIconEffect(const std::shared_ptr<Picture>& sprite, float scale) {
    if (FillIconEffect) PopIcon(FillIconEffect, sprite ? sprite : FillIconEffect->picture, scale);
}

void HeroBuffDisplayer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(buffDisplayer, fillCounterTimeMax, fillCounterStepCount, hero);
    CALLS(Init);  // for a bar that comes after the start: Character::onInitHPBar
    f.Call("UpdateFill", static_cast<void (HeroBuffDisplayer::*)(int)>(&HeroBuffDisplayer::UpdateFill));
    CALLS(ResetFillCounter, HideFillCounter, shakeImage, IncreaseBuffLevelImage);
}

// --- Counters ---

int CounterDisplayer::Count() const { return hero ? hero->GetBuffStackCountByBuffName(buffName) : 0; }

void CounterDisplayer::FindParts() {
    buffCounter = Part("Counter");
    IconEffect = Part("IconFX");
    const Ref<Object> effect = BuffDisplayerReference ? BuffDisplayerReference->FindDeep(fxName) : nullptr;
    if (effect) FullFX = effect->GetComponent<Particles>();
}

std::shared_ptr<Picture> CounterDisplayer::CurrentIcon() const {
    const int last = static_cast<int>(CounterIcons.size()) - 1;
    return last < 0 ? nullptr : CounterIcons[static_cast<std::size_t>(std::clamp(CounterCount - 1, 0, last))];
}

void CounterDisplayer::UpdateCounter() {
    CounterCount = Count();
    if (!buffCounter) return;
    buffCounter->object->SetActive(CounterCount >= 1);
    if (CounterCount >= 1) {
        buffCounter->picture = CurrentIcon();
        IncreaseIconEffect(CurrentIcon(), POP);
    }
    if (!FullFX) return;
    if (CounterCount >= maxCount) FullFX->Play();
    else FullFX->Stop();
}

void CounterDisplayer::Describe(Fields& f) {
    HeroBuffDisplayer::Describe(f);
    FIELDS(buffName, fxName, maxCount, CounterIcons);
    CALLS(UpdateCounter);
}

void BuffCountDisplayer::Init() {
    HeroBuffDisplayer::Init();
    FindParts();
    FillCounter = Part("FillUI");
    FillIconEffect = Part("FillIconFX");
    if (BuffDisplayerReference) BuffDisplayerReference->SetSiblingIndex(0);
    UpdateCounter();
    HideFillCounter();
}

void BuffCountDisplayer::Describe(Fields& f) {
    CounterDisplayer::Describe(f);
    CALLS(UpdateFillCounterFX);
}

// --- The dial ---

void LauraBuffDisplayer::Init() {
    const int icons = static_cast<int>(CounterIcons.size());
    angleBetween = icons > 0 ? static_cast<float>(360 / icons) : 0;
    BuffCountDisplayer::Init();
}

void LauraBuffDisplayer::UpdateCounter() {
    CounterCount = Count();
    if (!buffCounter) return;
    const bool isFull = CounterCount >= maxCount;
    buffCounter->object->SetActive(CounterCount > 0);
    if (FullFX && isFull) FullFX->Play();
    else if (FullFX) FullFX->Stop();
    if (CounterCount <= 0) {
        StopAllRoutines();
        buffCounter->object->SetLocalEulerAngles(glm::vec3(0));
        fullRotated = false;
        return;
    }
    if (CounterCount == 1) buffCounter->picture = CurrentIcon();
    IncreaseIconEffect(CurrentIcon(), POP);
    const bool turns = isFull ? !fullRotated : CounterCount > 1;
    fullRotated = isFull;
    if (!turns) return;
    StopRoutine(rotation);
    rotation = StartRoutine(RotateCounter(isFull));
    StartRoutine(ChangeSprite());
}

Routine LauraBuffDisplayer::RotateCounter(bool fullStack) {
    float angle = buffCounter->object->LocalEulerAngles().z;
    float target = angle + (fullStack ? 720 : angleBetween);
    if (angleBetween > 0) target = std::ceil(target / angleBetween - 0.01f) * angleBetween;  // onto an icon; angles are read back inexactly
    while (target - angle > 5) {
        angle += (target - angle) * 0.3f;
        buffCounter->object->SetLocalEulerAngles({0, 0, angle});
        co_await PhysicsStep();
    }
    buffCounter->object->SetLocalEulerAngles({0, 0, target});
}

Routine LauraBuffDisplayer::ChangeSprite() {
    co_await Seconds(0.15);
    buffCounter->picture = CurrentIcon();
}

// --- The second sign ---

void MusashiBuffDisplayer::Init() {
    BuffCountDisplayer::Init();
    SleathCounter = Part("SleathCounter");
    SleathCounterFX = Part("SleathCounterFX");
    HideSleath();
    Log::Info("InitMusashiBuffDisplayer");
}

void MusashiBuffDisplayer::HideSleath() {
    if (!SleathCounter) return;
    SleathCounter->object->SetActive(false);
    Tween::MoveLocal(SleathCounter->object, {SleathCounter->object->LocalPosition().x, 50, 0}, 0.01f);
}

void MusashiBuffDisplayer::ShowSleath() {
    if (!SleathCounter || !SleathCounterFX) return;
    SleathCounter->object->SetActive(true);
    SleathIconEffect(SleathCounterFX->picture, POP);
}

void MusashiBuffDisplayer::SleathIconEffect(const std::shared_ptr<Picture>& sprite, float scale) {
    const Ref<Image> icon = SleathCounterFX;
    Tween::MoveLocal(SleathCounter->object, {SleathCounter->object->LocalPosition().x, 250, 0}, 0.2f)
        .Ease(Ease::InCubic)
        .Then([icon, sprite, scale] { PopIcon(icon, sprite, scale); });
}

void MusashiBuffDisplayer::Describe(Fields& f) {
    BuffCountDisplayer::Describe(f);
    CALLS(ShowSleath, HideSleath);
}

// --- The mage's balls ---

void ScarlettCountDisplayer::Init() {
    HeroBuffDisplayer::Init();
    FindParts();
}

int ScarlettCountDisplayer::Count() const { return mageSkillDisplay ? mageSkillDisplay->ball : 0; }

void ScarlettCountDisplayer::Describe(Fields& f) {
    CounterDisplayer::Describe(f);
    FIELDS(mageSkillDisplay);
}

}  // namespace game
