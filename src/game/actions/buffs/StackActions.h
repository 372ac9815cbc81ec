#pragma once

#include <memory>
#include <vector>

#include "game/actions/buffs/AddBuff.h"

namespace game {

// Adds a stack of its buff, with an effect for each count. With `MaxStackBuff` the full stack turns into that buff, once and for all.
class StackBuffWithFX : public AddBuff {
public:
    std::vector<Ref<Object>> stackFxs;  // by the count of stacks; a single one serves for all
    Ref<AudioSource> FXSound;
    bool RemoveBuffWhenFullStack = false;
    std::shared_ptr<BuffScriptableObject> MaxStackBuff;

    void fullStackAction();

    void Cast(const Ref<Character>& target) override;
    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    bool fullStacked = false;
    bool AddedMaxStackBuff = false;
};

// Counts its casts; at the full count it gives a buff, and rests for as long as that lasts.
class StackToBuff : public BuffAction {
public:
    int MaxStackCount = 0;
    std::shared_ptr<BuffScriptableObject> FullStackBuff;
    std::vector<Ref<Object>> stackFxs;  // by the count; they stay on. A single one plays at every cast
    bool RemoveFxWhenFullStack = false;

    int currentStack = 0;

    void ApplyBuff();
    void ClearCurrentFx();
    void BuffEndActions();  // counts anew

    void Cast(const Ref<Character>& target) override;
    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    std::vector<Ref<Object>> generatedFxs;  // that are on
    float stackCoolTime = 0;                // seconds of rest left
};

}  // namespace game
