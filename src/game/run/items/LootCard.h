#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

class HeroScriptData;

// A card that shows one reward. It may be given another one later.
class LootCard : public Component {
public:
    Ref<ClipPlayer> anim;  // for cards that turn over
    Ref<Text> AmountText;  // may be none
    Ref<Image> MinionImage;
    Ref<Image> EquipmentImage;  // fills its parent; shows enhancement stones unless it is given an item
    Ref<Image> CardFrameImage, CardBG;
    std::shared_ptr<Picture> DefaultEquipmentBG;
    Ref<Object> CoinImageObj, GemImageObj, RubyImageObj, AmethystImageObj, EmeraldImageObj;

    LootData lootData;

    void Init(const LootData& data);
    void DisplayAmountText(int amount);
    static std::string AmountAsText(int amount);  // "x999", "1.2k"
    void ShowLootDetail();

    void Describe(Fields& f) override;

private:
    struct Look {
        std::shared_ptr<Picture> stones, ground;
        glm::vec4 groundColour, frameColour;
    };

    void Clear();
    void ShowUnit(const HeroScriptData& row, int frameColour);
    void ShowEquipment();
    void ShowStones();
    void ShowCurrency(const Ref<Object>& image);

    std::optional<Look> blank;  // before the first reward
    int shownCount = 0;         // of units; a portrait that comes late is dropped
};

}  // namespace game
