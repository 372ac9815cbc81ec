#include "game/roster/parts/LevelUpLook.h"

#include "engine/motion/Tween.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

void LevelUpLook::ShowPrice(const Ref<Text>& text, std::int64_t coins) {
    text->text = PlayerSaveDataManager::LongToShortString(coins);
    text->color = Save().iap_coin < coins ? glm::vec4(1, 0, 0, 1) : glm::vec4(1);
}

void LevelUpLook::ShowNoPrice(const Ref<Text>& text) {
    text->text = "-";
    text->color = {0.5f, 0.5f, 0.5f, 1};
}

void LevelUpLook::Tint(const Ref<Button>& button, bool isPossible) {
    button->color = isPossible ? glm::vec4(0.4f, 0.9f, 0.4f, 1) : glm::vec4(0.2f, 0.4f, 0.2f, 1);
}

void LevelUpLook::Punch(const Ref<Text>& levelLine) {
    Tween::KillAll(levelLine->object);
    levelLine->object->SetLocalScale(1);
    Tween::PunchScale(levelLine->object, glm::vec3(0.1f), 0.2f);
}

}  // namespace game
