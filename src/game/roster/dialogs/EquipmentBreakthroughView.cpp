#include "game/roster/dialogs/EquipmentBreakthroughView.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/rules/Items.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

REGISTER(EquipmentBreakthroughView);

static constexpr const char* BREAKTHROUGH_CLIP = "BreakThroughEffect";

static std::string WithoutTags(std::string text) {
    for (std::size_t start = text.find('<'); start != std::string::npos; start = text.find('<', start)) {
        const std::size_t end = text.find('>', start);
        if (end == std::string::npos) break;
        text.erase(start, end - start + 1);
    }
    return text;
}

void EquipmentBreakthroughView::Init(const Equipment& eq) {
    Init();
    const auto definition = eq.DataTree();
    itemCardBG->color = ItemColour(eq.rare);
    itemCardSprite->picture = definition->Icon;
    EqTitle->SetTerm("EQ_" + definition->Name);
    SkillDesc->text = WithoutTags(definition->AbilityDescription(Items::Potential(eq), eq.level, static_cast<int>(eq.rare)));
    animation->Play(BREAKTHROUGH_CLIP);
    AudioManager::Play("GetReward");
}

void EquipmentBreakthroughView::SkipAnimation() {
    if (!animation->IsPlaying()) return ClosePopUp();
    animation->Freeze(BREAKTHROUGH_CLIP, animation->Length(BREAKTHROUGH_CLIP));
}

void EquipmentBreakthroughView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(itemCardBG, itemCardSprite, EqTitle, SkillDesc, animation);
    CALLS(SkipAnimation);
}

}  // namespace game
