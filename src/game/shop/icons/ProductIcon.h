#pragma once

#include <cstdint>

#include "game/Prelude.h"

namespace game {

struct BundleContent;
struct RewardLook;

// A reward as a small icon, in a border of its rarity's colour. It can be filled again with another.
class ProductIcon : public Component {
public:
    std::vector<Ref<Object>> ProductImageTrans;  // for a minion, with its face as a child; an item; anything else
    Ref<Object> RandomEquipmentBG;               // for a pool of items; may be none
    Ref<Image> BorderImage;

    // The keys of the pictures that show so many.
    static std::string GemGetKeyByValue(std::int64_t value);
    static std::string CoinGetKeyByValue(std::int64_t value);

    virtual void Init(const BundleContent& given);
    virtual void GemImageHandle(int amount);
    void CellOnClick();  // shows the card of a minion or an item

    void Describe(Fields& f) override;

protected:
    std::shared_ptr<BundleContent> reward;  // that it shows; none: nothing, or no reward

private:
    void ShowUnit(const RewardLook& look);
};

}  // namespace game
