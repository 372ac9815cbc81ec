#pragma once

#include <string>
#include <vector>

#include "game/roster/dialogs/ItemQuestion.h"

namespace game {

class CharacterIcon;

// Warns that an item which is about to be used up is worn or has been levelled, or that a new potential replaces the old one.
class DismantleEquippingConfirmView : public ItemQuestion {
public:
    Ref<Text> WarningMsgText;
    Ref<Object> EquippingObj;  // the row of those who wear it
    Ref<Object> HeroIconContainer;
    Ref<CharacterIcon> heroIcon;  // a template

    using ItemQuestion::Init;
    void Init(const std::shared_ptr<Equipment>& item, const std::string& warningMsgKey, std::function<void()> cb,
              const std::vector<int>& heroes);

    void Describe(Fields& f) override;
};

}  // namespace game
