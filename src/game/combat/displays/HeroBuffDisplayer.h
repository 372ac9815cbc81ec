#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/Prelude.h"

namespace game {

class Hero;
class MageSkillDisplay;

// Shows something of a hero's buffs under its HP bar: icons that pop, a gauge that fills.
class HeroBuffDisplayer : public Component {
public:
    Ref<Object> buffDisplayer;           // template
    Ref<Object> BuffDisplayerReference;  // the one that is shown
    Ref<Image> IconEffect;
    Ref<Image> FillIconEffect;
    Ref<Image> FillCounter;        // its parent is shown and hidden with it
    float fillCounterTime = 0;     // seconds
    float fillCounterTimeMax = 0;  // of a full gauge; 0: no gauge
    int fillCounterStepCount = 0;  // 0: the gauge follows the time
    Ref<Hero> hero;

    virtual void Init();
    void UpdateFill();
    void UpdateFill(int step);
    void ResetFillCounter();
    void HideFillCounter();
    void shakeImage(const Ref<Object>& image);
    void IncreaseBuffLevelImage(const Ref<Object>& image) { shakeImage(image); }
    void IncreaseIconEffect(const std::shared_ptr<Picture>& sprite, float scale);
    void IncreaseFillIconEffect(const std::shared_ptr<Picture>& sprite, float scale);  // no sprite: the one it has

    void OnStart() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

protected:
    Ref<Image> Part(const std::string& name) const;  // of the display
    bool HasGauge() const;

private:
    std::unordered_map<Ref<Object>, glm::vec3> OPosMap;  // first scale of each image that was shaken
};

// A counter with an icon for each number of stacks.
class CounterDisplayer : public HeroBuffDisplayer {
public:
    Ref<Image> buffCounter;
    std::string buffName = "MusashiCounterBuff";
    std::string fxName = "BloodFX";  // child with the effect of a full counter
    int maxCount = 3;
    Ref<Particles> FullFX;
    std::vector<std::shared_ptr<Picture>> CounterIcons;
    int CounterCount = 0;

    virtual void UpdateCounter();
    void Describe(Fields& f) override;

protected:
    virtual int Count() const;
    void FindParts();
    std::shared_ptr<Picture> CurrentIcon() const;
};

class BuffCountDisplayer : public CounterDisplayer {
public:
    void Init() override;
    void UpdateFillCounterFX() { IncreaseFillIconEffect(nullptr, 1.4f); }
    void Describe(Fields& f) override;
};

// Turns like a dial, and twice around when it is full.
class LauraBuffDisplayer : public BuffCountDisplayer {
public:
    void Init() override;
    void UpdateCounter() override;

private:
    Routine RotateCounter(bool fullStack);
    Routine ChangeSprite();

    Routine rotation;
    float angleBetween = 0;  // degrees between two icons
    bool fullRotated = false;
};

// Has a second sign that slides up.
class MusashiBuffDisplayer : public BuffCountDisplayer {
public:
    Ref<Image> SleathCounter;
    Ref<Image> SleathCounterFX;

    void Init() override;
    void ShowSleath();
    void HideSleath();
    void SleathIconEffect(const std::shared_ptr<Picture>& sprite, float scale);
    void Describe(Fields& f) override;
};

// Counts the balls of a mage.
class ScarlettCountDisplayer : public CounterDisplayer {
public:
    Ref<MageSkillDisplay> mageSkillDisplay;

    void Init() override;
    void Describe(Fields& f) override;

protected:
    int Count() const override;
};

}  // namespace game
