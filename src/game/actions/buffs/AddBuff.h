#pragma once

#include <memory>

#include "game/actions/core/CharactorAction.h"

namespace game {

class BuffScriptableObject;

// Gives a buff.
class AddBuff : public CharactorAction {
public:
    std::shared_ptr<BuffScriptableObject> buffScriptObject;
    float buffTime = 0;  // seconds; 0: until it is removed

    void Cast(const Ref<Character>& target) override;
    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
