// The fuse and the breakthrough, from the button to the result.
#include "engine/motion/Tween.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/dialogs/DismantleEquippingConfirmView.h"
#include "game/roster/dialogs/EquipmentBreakthroughView.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

void EquipmentViewController::Synthesis() {
    if (!CheckFuse()) return;
    std::vector<FuseWarning> warnings;
    if (fuseChoice.IsBreakthrough() && Items::Potential(*fuseChoice.main))
        warnings.push_back({fuseChoice.main, "Msg_PotentialIsReplaced", {}});
    for (const std::shared_ptr<Equipment>& material : fuseChoice.Materials()) {
        if (material->level > 0) warnings.push_back({material, "Msg_SynthesisSourceHighLevel", {}});
        if (std::vector<int> heroes = material->EquippingByAny(); !heroes.empty())
            warnings.push_back({material, "Msg_SynthesisSourceEquipping", std::move(heroes)});
    }
    AskBeforeFusing(fuseChoice, std::move(warnings));
}

// Tells the player what is in the way.
bool EquipmentViewController::CheckFuse() {
    const auto refuse = [](const char* term) {
        ReferenceAssets::instance->DisplayFailureMessage(term, /*isSuccess=*/false);
        return false;
    };
    if (isAnimating) return false;
    fuseChoice.DropWhatNoLongerFits();
    if (!fuseChoice.main) return refuse("Msg_TargetEquipmentNotExist");
    if (fuseChoice.IsBreakthrough() && !Items::HasHighestLevel(*fuseChoice.main)) return refuse("EquipmentRequireMaxLevel");
    return fuseChoice.IsComplete();
}

// One after another; a "no" ends it. The consent holds for what lay on the anvil when it was asked for.
void EquipmentViewController::AskBeforeFusing(const FuseChoice& asked, std::vector<FuseWarning> warnings) {
    if (warnings.empty()) {
        if (CheckFuse() && fuseChoice == asked) ApplySynthesis();
        return;
    }
    const FuseWarning warning = warnings.front();
    warnings.erase(warnings.begin());
    const auto confirmed = [this, asked, warnings] { AskBeforeFusing(asked, warnings); };
    const auto fill = [warning, confirmed](DismantleEquippingConfirmView& view) {
        view.Init(warning.material, warning.term, confirmed, warning.heroes);
    };
    OpenPopUp<DismantleEquippingConfirmView>("EquipmentRemoveWarningPopUp", this, fill);
}

// The save changes at once, so that a game that ends half-way has lost nothing.
void EquipmentViewController::ApplySynthesis() {
    const std::shared_ptr<Equipment> item = fuseChoice.main;
    const bool isBreakthrough = fuseChoice.IsBreakthrough();
    isAnimating = true;
    AnimateFuse().Then([this, item, isBreakthrough, hold = ReferenceAssets::instance->HoldUI(this)] {
        hold->Release();
        isAnimating = false;
        FinishSynthesis(item, isBreakthrough);
    });

    for (const std::shared_ptr<Equipment>& material : fuseChoice.Materials()) RemoveEquipment(material);
    if (isBreakthrough) item->DecoUpgrade(/*save=*/false);
    else item->rare = static_cast<Equipment::Rare>(static_cast<int>(item->rare) + 1);
    SaveEntryChanged(Save().eq_equipments, item->ID);

    fuseChoice = {};
    ShowAnvil();
    RefreshSynthesisRecord(item);
    PartyManager::instance->InitEquipmentBuff();
}

// Copies of the cells on the anvil fly together, and the result sinks into the list.
Sequence EquipmentViewController::AnimateFuse() {
    const Ref<Object> socket = SynthesisTargetContainers.front()->object->Parent();
    const auto copyOf = [&socket](const Ref<EquipmentCell>& cell) {
        const Ref<EquipmentCell> copy = Instantiate(cell, cell->object->Parent());
        copy->object->SetParent(socket);
        return copy;
    };
    Sequence fuse(this);
    fuse.Interval(0.2f);
    std::vector<Ref<EquipmentCell>> copies;
    for (int i = 1; i <= fuseChoice.Needed(); ++i) {
        copies.push_back(copyOf(SynthesisTargetContainers.at(i)));
        fuse.Insert(0.2f, Tween::Move(copies.back()->object, socket->Position(), 0.2f));
        fuse.Insert(0.2f, Tween::Fade(copies.back()->canvasGroup, 0, 0.2f));
    }
    const Ref<EquipmentCell> main = copies.emplace_back(copyOf(SynthesisTargetContainers.front()));
    main->object->AddComponent<Canvas>()->order = 20;  // above the page
    const int nextRarity = std::min(static_cast<int>(fuseChoice.main->rare) + 1, Equipment::RARE_COUNT - 1);

    fuse.Insert(0.2f, Tween::Scale(main->object, 0.8f, 0.25f));
    fuse.Call([] { AudioManager::Play("Upgrade"); });
    fuse.Append(Tween::Scale(main->object, 1.2f, 0.4f)).Join(Tween::Color(main->EquipmentRarityImage, ItemColour(nextRarity), 0.2f));
    fuse.Append(Tween::Scale(main->object, 1, 0.2f));
    fuse.Append(Tween::TurnLocal(main->object, {0, 90, 0}, 0.2f));
    fuse.Append(Tween::TurnLocal(main->object, {0, 360, 0}, 0.6f));
    fuse.Join(Tween::Fade(main->canvasGroup, 0, 0.6f)).Join(Tween::MoveAnchored(main->object, {200, -940}, 0.6f));
    fuse.Then([copies] {
        for (const Ref<EquipmentCell>& copy : copies) Destroy(copy->object);
    });
    return fuse;
}

void EquipmentViewController::FinishSynthesis(const std::shared_ptr<Equipment>& result, bool wasBreakthrough) {
    Refresh();
    if (wasBreakthrough) return CallBreakthroughPopup(result);
    if (!Save().t_haveBreakthrough && result->rare == Equipment::Rare::Mythic && result->DataTree()->breakThroughTarget > 0)
        BreakthroughTutorialHelper();
}

void EquipmentViewController::CallBreakthroughPopup(const std::shared_ptr<Equipment>& eq) {
    OpenPopUp<EquipmentBreakthroughView>("Item_Breakthrough_popup", this, [eq](EquipmentBreakthroughView& view) { view.Init(*eq); });
}

void EquipmentViewController::BreakthroughTutorialHelper() {
    FuseInfoViewPopUp->Close();
    TitleViewMenuManager::instance->StartTutorial(TitleViewMenuManager::BREAKTHROUGH, 0);
}

}  // namespace game
