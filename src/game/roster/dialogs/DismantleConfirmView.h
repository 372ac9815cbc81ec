#pragma once

#include "game/roster/dialogs/ItemQuestion.h"

namespace game {

// Tells what an item gives when it is taken apart, and asks.
class DismantleConfirmView : public ItemQuestion {
public:
    Ref<Text> GainCoinText, GainStoneText, GainMPText;
    Ref<Object> RareEqWarningObj;

    using ItemQuestion::Init;
    void Init(const std::shared_ptr<Equipment>& item);

    void Describe(Fields& f) override;
};

}  // namespace game
