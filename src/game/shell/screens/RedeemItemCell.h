#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class CharacterIcon;
class EquipmentIcon;
struct BundleContent;

// One reward in a list: an icon and an amount.
class RedeemItemCell : public Component {
public:
    enum class Type {
        Coin,
        Gem,
        Exp,
        Minion,
        Equipment,
        Stamina,
        Ruby,
        Amethyst,
        EnhancementStone,
        MinionUpgradeItem,
        EpicMinionUpgradeItem,
        Emerald,
    };

    void Init(Type type, int amount, int id, int rareInt, bool isTimeLimit);
    void Init(const BundleContent& content);

    Ref<Text> AmountText;
    std::vector<Ref<Object>> RewardObjects;  // coin, gem, experience, and one whose picture is set here
    Ref<CharacterIcon> CardIcon;
    Ref<EquipmentIcon> EquipIcon;

    void Describe(Fields& f) override;

private:
    void ShowMinion(int id, bool isTimeLimit);
    void ShowEquipment(int id, int rareInt, int amount);
    void ShowAmount(const std::string& amount, const glm::vec4& colour);
    void ShowPicture(const std::vector<std::shared_ptr<Picture>>& sprites, std::size_t index);
    void ShowIcon(std::size_t index);
};

}  // namespace game
