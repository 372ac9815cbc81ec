/*
 * Shows one ability as locked or open for the hero on show. Init() sets the icon up without
 * motion, by freezing the unlock clip at its start or end, while Refresh() plays the clip when a
 * level-up has just reached the ability. Both ask the save for the hero's level.
 */
#include "game/roster/heroes/HeroViewAbilityIcon.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/heroes/HeroViewController.h"

namespace game {

REGISTER(HeroViewAbilityIcon);

static constexpr const char* UNLOCK_CLIP = "UnlockAbility";

bool HeroViewAbilityIcon::IsReached() const {
    // Levels count from 0, so a hero who isn't owned gets -1 and misses even a required level of
    // 0.
    return Save().h_heroLevels.Get(HeroViewController::instance->currID, -1) >= data->requiredHeroLevel;
}

bool HeroViewAbilityIcon::Init(const std::shared_ptr<AbilityScriptableObject>& ability) {
    // Stores the new ability and compares the old one with it in one go. A clip that still runs
    // for another ability doesn't count.
    const bool isOpening = std::exchange(data, ability) == ability && unlockAnim->IsPlaying();
    isLocked = !IsReached();
    // Going on would freeze the clip at its end and cut the unlocking short.
    if (isOpening && !isLocked) return true;  // the bar is set up anew right after every level-up
    abilityImage->picture = ability->icon;
    // Shown from 1: a required level of 4 reads 5.
    abilityUnlockLevel->text = ToText(ability->requiredHeroLevel + 1);
    unlockAnim->Freeze(UNLOCK_CLIP, isLocked ? 0 : unlockAnim->Length(UNLOCK_CLIP));
    lockGameObject->SetActive(isLocked);
    return !isLocked;
}

void HeroViewAbilityIcon::Refresh() {
    // Acts only on the step from locked to open, so calling it again doesn't replay the clip.
    if (!isLocked || !IsReached()) return;
    isLocked = false;
    unlockAnim->Play(UNLOCK_CLIP);
}

void HeroViewAbilityIcon::OnClickHandle() { HeroViewController::instance->DisplayAbilityPopUp(data); }

void HeroViewAbilityIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(abilityImage, lockGameObject, abilityUnlockLevel, unlockAnim);
    CALLS(OnClickHandle);
}

}  // namespace game
