#include "game/roster/cards/EquipmentBriefView.h"

#include "engine/content/Content.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentAbilityDatabase.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/cards/CardSequence.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/rules/Items.h"

namespace game {

REGISTER(EquipmentBriefView);

// What a breakthrough material serves: one kind of item, or all of a part.
static std::string ServedByMaterial(const EquipmentDataTree& material) {
    if (material.breakThroughTarget > 0) {
        const auto& target = PartyManager::instance->equipmentDatabase->data[material.breakThroughTarget];
        return target ? Translations::Get("EQ_" + target->Name) : "";
    }
    const auto part = static_cast<Equipment::Part>(material.ID - EquipmentAbilityDatabase::BREAK_THROUGHT_ID_OFFSET);
    return Translations::Get("EQ_Part" + std::string(NameOf(part)));
}

void EquipmentBriefView::Init(const std::shared_ptr<Equipment>& eq, bool, const Ref<EquipmentCell>& _selectedCell, bool) {
    equipment = eq;
    selectedCell = _selectedCell;
    Init(eq->dataTreeID, static_cast<int>(eq->rare));
}

void EquipmentBriefView::Init(int dataTreeID, int rareInt) {
    back.Push(this, [this] { CloseView(); });
    dataTree = rareInt >= 0 && rareInt < Equipment::RARE_COUNT ? PartyManager::instance->equipmentDatabase->data[dataTreeID] : nullptr;
    if (!dataTree) return;
    ShowLock();
    ShowKind(rareInt);

    const bool hasSet = dataTree->EquipmentSetID > 0;
    SetViewButtonObj->SetActive(hasSet);
    SetViewObj->Parent()->SetActive(hasSet);
    ShowSetPanel(false);
    if (hasSet) SetUpSetEffectText();

    const bool isMaterial = dataTree->Part == Equipment::Part::Breakthrough;
    BreakthroughAbiListObj->SetActive(isMaterial);
    if (isMaterial) BreakthroughAbiListText->text = dataTree->GetBreakthroughAbilityList();

    if (equipment) Refresh();
    else RefreshCore(rareInt, 0);
    EquipmentStatViewObj->Parent()->SetActive(!AbilityStatementText->text.empty());
}

void EquipmentBriefView::ShowKind(int rareInt) {
    NameText->SetTerm("EQ_" + dataTree->Name);
    DescriptionText->text = Translations::Get("EQ_" + dataTree->Name + "_DES");
    if (dataTree->EquipOneOnly) DescriptionText->text += " (<color=#FF5200>" + Translations::Get("EquipOnlyOne") + "</color>)";

    CellIconImage->picture = dataTree->Icon;
    CellTypeIconImage->picture = EntryOr(ReferenceAssets::instance->EquipmentTypeSprites, dataTree->Part);
    CellTypeBGImage->color = EntryOr(ReferenceAssets::instance->EquipmentTypeColors, dataTree->Part);

    if (dataTree->Part == Equipment::Part::Breakthrough) RarityText->SetTerm("EQ_CompatibleEquipment", {ServedByMaterial(*dataTree)});
    else RarityText->SetTerm("Rarity_" + std::string(NameOf(static_cast<Equipment::Rare>(rareInt))));
    RarityText->color = ItemColour(rareInt);
    for (const Ref<Image>& ground : CellBGImage) ground->color = ItemColour(rareInt);
}

void EquipmentBriefView::Refresh() {
    if (dataTree) RefreshCore(static_cast<int>(equipment->rare), equipment->level);
}

void EquipmentBriefView::RefreshCore(int rareInt, int level) {
    const int bound = Equipment::LEVEL_BOUND.at(static_cast<std::size_t>(rareInt));
    level = std::clamp(level, 0, bound);
    LevelText->object->Parent()->SetActive(equipment && dataTree->Part != Equipment::Part::Breakthrough);
    LevelText->SetTerm("EquipmentLevel", {ToText(level + 1), ToText(bound + 1)});
    AbilityStatementText->text = dataTree->GetAbilityDescriptions(level, rareInt);
}

// --- Its set ---

void EquipmentBriefView::SetUpSetEffectText() {
    if (const auto& set = PartyManager::instance->equipmentSetDatabase->data[dataTree->EquipmentSetID])
        SetEffectText->text = set->GetDescription(/*isDetailView=*/false);
}

void EquipmentBriefView::SetEffectButtonOnClick() { ShowSetPanel(!SetViewObj->ActiveSelf()); }

void EquipmentBriefView::ShowSetPanel(bool isShown) {
    SetViewObj->SetActive(isShown);
    EquipmentStatViewObj->SetActive(!isShown);
    SetViewButtonText->SetTerm(isShown ? "Stats" : "EQ_SetEffect_Title");
}

// --- The lock ---

void EquipmentBriefView::LockItem() {
    if (!equipment) return;
    Items::SetLocked(*equipment, !Items::IsLocked(*equipment));
    ShowLock();
    if (selectedCell) selectedCell->Refresh(/*synthesisRefresh=*/false);
}

void EquipmentBriefView::ShowLock() {
    const bool isLocked = equipment && Items::IsLocked(*equipment);
    if (UnlockBtn) UnlockBtn->SetActive(isLocked);
    if (dismantleBtn) dismantleBtn->interactable = !isLocked;
}

// --- Closing ---

void EquipmentBriefView::CloseView() {
    if (!CardSequence::TryGoOn()) return;
    if (NewLabelObject) ReferenceAssets::instance->CloseNewPopUpView();
    back.Pop();
    if (!Content::ReleaseInstance(object)) Destroy(object);
    CardSequence::CardClosed();
}

void EquipmentBriefView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(NameText, RarityText, DescriptionText, LevelText, CellBGImage, CellIconImage, CellTypeBGImage, CellTypeIconImage, NewLabelObject,
           EquipmentStatViewObj, SetViewObj, AbilityStatementText, SetEffectText, SetViewButtonObj, SetViewButtonText, SetLockView,
           BreakthroughAbiListObj, BreakthroughAbiListText, UnlockBtn, dismantleBtn);
    CALLS(LockItem, SetEffectButtonOnClick, CloseView);
}

}  // namespace game
