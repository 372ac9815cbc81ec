// The Fuse page: choosing a main item and its materials.
#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/lists/EquipScrollViewController.h"
#include "game/roster/lists/EquipmentSelectOrderView.h"
#include "game/roster/parts/WorldStage.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"

namespace game {

enum FusePanel { ALL_CANDIDATES, CANDIDATES_OF_RECORD, CANDIDATES_OF_MAIN };

static constexpr const char* RECORD_KEY = "SynthesisRecord";

// --- Coming and going ---

void EquipmentViewController::SetUpSynthesisView() {
    fusePageBack.Push(this, [this] { SwitchSubPage(EQUIP_PAGE); });
    FuseStage->SetActive(true);
    ShowSmithy();
    RefreshSynthesisRecord(Save().eq_equipments.Get(NewPlayerPrefs::GetInt(RECORD_KEY)));
}

// The page works without it.
void EquipmentViewController::ShowSmithy() {
    if (cachedUIWorld.IsValid() && !cachedUIWorld.Failed()) return;
    cachedUIWorld = Content::Instantiate("UIWorld_Blacksmith", nullptr, this, [this](const ContentHandle& made) {
        if (!made.Failed()) made.GetObject()->GetComponent<WorldStage>()->ShowIn(FuseRawImageContainer);
    });
}

// The anvil keeps its look while the page slides out.
void EquipmentViewController::ClearSynthesis() {
    fusePageBack.Pop();
    fuseChoice = {};
    isRecordFiltering = false;
    CallLater(0.4f, [this] {
        if (currPageIndex != FUSE_PAGE) std::exchange(cachedUIWorld, {}).Release();
    });
}

// --- Taps ---

void EquipmentViewController::SynthesisSelectHandle(const std::shared_ptr<Equipment>& item) {
    fuseChoice.Toggle(item);
    RefreshSynthesis();
}

// It stays on while an item of the record's kind lies on the anvil.
void EquipmentViewController::ToggleSynthesisRecordFilter() {
    isRecordFiltering = !isRecordFiltering || fuseChoice.main;
    RefreshSynthesis();
}

void EquipmentViewController::ShowFuseInfoPopUp() { FuseInfoViewPopUp->Show(); }

void EquipmentViewController::UnSelectFuseSourceMsg() {
    ReferenceAssets::instance->DisplayFailureMessage("Msg_UnSelectFuseSource", /*isSuccess=*/false);
}

// --- What is shown ---

void EquipmentViewController::RefreshSynthesis() {
    typeWeaponCount = Items::CountCopies();
    SetNotiIcon(std::ranges::any_of(typeWeaponCount, [](const auto& count) { return count.second >= Items::COPIES_TO_FUSE; }), FUSE_PAGE);
    if (currPageIndex != FUSE_PAGE) return;
    fuseChoice.DropWhatNoLongerFits();
    RefreshSynthesisRecord(SynthesisRecordContainer->equipment);
    ShowAnvil();
    SetSynthesis();
}

void EquipmentViewController::ShowAnvil() {
    const OrderedMap<int, std::shared_ptr<Equipment>>& owned = Save().eq_equipments;
    const std::array items{fuseChoice.main, owned.Get(fuseChoice.synthesisSource[0]), owned.Get(fuseChoice.synthesisSource[1])};
    for (std::size_t i = 0; i < items.size(); ++i)
        SynthesisTargetContainers.at(i)->Init(items[i], /*equiping=*/false, /*isFusing=*/false, /*applyEffect=*/false);

    SynthesisButton->interactable = fuseChoice.IsComplete();
    SynthesisButtonLock->SetActive(!fuseChoice.IsComplete());
    if (isAnimating) return;  // a breakthrough looks like one to its end

    const bool isBreakthrough = fuseChoice.IsBreakthrough();
    SynthesisTargetContainers.back()->object->Parent()->SetActive(!isBreakthrough);
    SynthesisButton->object->Child("fuse")->SetActive(!isBreakthrough);
    SynthesisButton->object->Child("breakthrough")->SetActive(isBreakthrough);
}

// Worn items are candidates, too.
void EquipmentViewController::SetSynthesis() {
    const std::shared_ptr<Equipment> filter = fuseChoice.main     ? fuseChoice.main
                                              : isRecordFiltering ? SynthesisRecordContainer->equipment
                                                                  : nullptr;
    ItemList synthCellList = Items::Listed();
    std::erase_if(synthCellList, [&filter](const auto& item) {
        return item->DataTree()->SkinOnly || !(filter ? FuseChoice::IsCandidate(*item, *filter) : EquipmentSelectOrderView::Passes(*item));
    });
    ItemOrder::SortCandidates(synthCellList, fuseChoice, typeWeaponCount);

    SynthesisFilterLock->SetActive(filter != nullptr);
    NoFuseEquipTextObject->SetActive(synthCellList.empty());
    ChangeFuseItemPanel(fuseChoice.main ? CANDIDATES_OF_MAIN : filter ? CANDIDATES_OF_RECORD : ALL_CANDIDATES);
    fuseScrollView.at(currentFusePanelIndex)->SetData(std::move(synthCellList), EquipItemView::Mode::Fuse);
}

// The list of all candidates keeps its place for when the player comes back to it.
void EquipmentViewController::ChangeFuseItemPanel(int index) {
    if (index == currentFusePanelIndex) return;
    fuseScrollView.at(currentFusePanelIndex)->object->SetActive(false);
    const Ref<EquipScrollViewController> panel = fuseScrollView.at(currentFusePanelIndex = index);
    panel->object->SetActive(true);
    if (index == ALL_CANDIDATES) return void(panel->GetComponent<ClipPlayer>()->PlayBackwards("CanvasGroupFadeOut"));
    panel->ScrollToTop();
    panel->GetComponent<ClipPlayer>()->Play("FusePanelMoveIn");
}

// What can't be fused again is not kept.
void EquipmentViewController::RefreshSynthesisRecord(const std::shared_ptr<Equipment>& item) {
    const bool isKept = Items::IsOwned(item) && (item->rare != Equipment::Rare::Mythic || Items::CanBreakThrough(*item));
    const int id = isKept ? item->ID : -1;
    if (NewPlayerPrefs::GetInt(RECORD_KEY) != id) NewPlayerPrefs::SetInt(RECORD_KEY, id);
    isRecordFiltering = isRecordFiltering && isKept;

    const bool isOfOtherKind = isKept && fuseChoice.main && fuseChoice.main->dataTreeID != item->dataTreeID;
    SynthesisRecordContainer->Init(isKept ? item : nullptr, /*equiping=*/false, /*isFusing=*/false, /*applyEffect=*/false);
    SynthesisRecordContainer->SetFuseMarks(/*isVeiled=*/isOfOtherKind, /*isTicked=*/isRecordFiltering, /*isHinted=*/false);
    SynthesisRecordContainer->object->Parent()->SetActive(isKept);
}

}  // namespace game
