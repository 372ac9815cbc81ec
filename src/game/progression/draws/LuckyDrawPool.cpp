#include "game/progression/draws/LuckyDrawPool.h"

#include "engine/drawing/pictures/Picture.h"

namespace game {

void PickUpContent::Describe(Fields& f) { FIELDS(ID, percentage, rareInt); }

void LuckyDrawPool::Describe(Fields& f) { FIELDS(type, rarityProbabilities, chestModelIndex, previewImage, pickUps); }

}  // namespace game
