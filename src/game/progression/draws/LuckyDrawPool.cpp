#include "game/progression/draws/LuckyDrawPool.h"

#include "engine/drawing/pictures/Picture.h"

namespace game {

const char* LuckyDrawPool::NameOf(Type type) {
    switch (type) {
        case Type::Minion: return "Minion";
        case Type::Equipment: return "Equipment";
        case Type::EquipmentSet: return "EquipmentSet";
    }
    return "";
}

void PickUpContent::Describe(Fields& f) { FIELDS(ID, percentage, rareInt); }

void LuckyDrawPool::Describe(Fields& f) { FIELDS(type, rarityProbabilities, chestModelIndex, previewImage, pickUps); }

}  // namespace game
