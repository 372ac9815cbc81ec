#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/data/rewards/RewardKinds.h"

namespace game {

class CharacterIcon;
class EquipmentIcon;
struct BundleContent;
struct RewardLook;

// One reward in a list: an icon and an amount.
class RedeemItemCell : public Component {
public:
    using Type = RedeemKind;

    void Init(Type type, int amount, int id, int rareInt, bool isTimeLimit);
    void Init(const BundleContent& content);

    Ref<Text> AmountText;
    std::vector<Ref<Object>> RewardObjects;  // a picture, and the two icons: one is shown
    Ref<CharacterIcon> CardIcon;
    Ref<EquipmentIcon> EquipIcon;

    void Describe(Fields& f) override;

private:
    void Show(const RewardLook& look);
    void ShowMinion(int id, bool isTimeLimit);
    void ShowEquipment(int id, int rareInt, int amount);
    void ShowAmount(const std::string& amount, const glm::vec4& colour);
};

}  // namespace game
