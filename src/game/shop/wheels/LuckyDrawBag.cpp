/*
 * Holds a wheel's prizes, picks one from a roll by walking through the chances, and grants it as
 * bundle content.
 */
#include "game/shop/wheels/LuckyDrawBag.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "game/data/rewards/BundleContent.h"

namespace game {

static const ContentType<LuckyDrawBag> bags("wheels");

void LuckyDrawBagContent::Grant() const {
    BundleContent(SameKind<BundleContent::ContentType>(type).value(), amount).Apply(/*displayNewLater=*/false, /*drawImmediately=*/false);
}

void LuckyDrawBagContent::Describe(Fields& f) { FIELDS(type, amount, percentage, itemImage, rareFX); }

// With chances 0.5, 0.3 and 0.2, a roll of 0.6 passes the first, leaves 0.1 and lands in segment
// 1.
std::optional<int> LuckyDrawBag::SegmentAt(float roll) const {
    constexpr float ROUNDING = 1e-5f;  // chances that make 1 may leave this much of a roll of 1
    std::optional<int> last;
    for (int i = 0; i < std::ssize(Contents); ++i) {
        const float chance = Contents.at(i).percentage;
        // Otherwise a roll of 0 would win a segment that has no chance.
        if (chance <= 0) continue;
        if (roll <= chance) return i;
        roll -= chance;
        last = i;
    }
    return roll < ROUNDING ? last : std::nullopt;
}

void LuckyDrawBag::Describe(Fields& f) { FIELDS(Contents); }

}  // namespace game
