#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

struct BundleContent;

// A card that shows one reward. It may be given another one later.
class LootCard : public Component {
public:
    Ref<ClipPlayer> anim;  // for cards that turn over
    Ref<Text> AmountText;  // may be none
    Ref<Image> MinionImage, EquipmentImage, CurrencyImage;
    Ref<Image> CardFrameImage, CardBG;

    void Init(const BundleContent& given);
    void Init(const LootData& loot);
    void DisplayAmountText(int amount);
    static std::string AmountAsText(int amount);  // "x999", "1.2k"
    void ShowLootDetail();

    void Describe(Fields& f) override;

private:
    struct Look {
        std::shared_ptr<Picture> ground;
        glm::vec4 groundColour, frameColour;
    };

    void PlaceItem(bool isStone);

    std::shared_ptr<BundleContent> reward;
    std::optional<Look> blank;  // before the first reward
};

}  // namespace game
