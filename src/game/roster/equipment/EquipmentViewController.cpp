#include "game/roster/equipment/EquipmentViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "engine/views/input/Input.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/booth/SkinSystemConfirmBoxView.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/lists/EquipScrollViewController.h"
#include "game/roster/lists/EquipmentSelectOrderView.h"
#include "game/roster/rules/Slots.h"
#include "game/roster/skins/EquipmentSkinCell.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(EquipmentViewController);

static constexpr std::array PAGE_NAME{"Hero", "Equip", "Fuse", "Skin"};
static constexpr std::array PAGE_PLACE{0, 1, 3, 2};  // on the bar, from the left

// --- The first opening ---

void EquipmentViewController::Init(bool init) {
    if (init) {
        Items::MendSave();
        Items::ForgetLocksOfOthers();
        ReEquipAll(ShownHero(), ShownHero());
        return PartyManager::instance->InitEquipmentBuff();
    }
    if (std::exchange(isInited, true)) return;
    StoneCountText->text = "x" + PlayerSaveDataManager::LongToShortString(Save().eq_enhancementStone);
    EquipmentSelectOrderView::LoadSortOption();
    BindExpressionButtons();
    Init(/*init=*/true);
}

int EquipmentViewController::ShownHero() { return HeroViewController::instance->currID; }

// --- Pages ---

void EquipmentViewController::SwitchSubPage(int subpageIndex) {
    if (BottonAnim->IsPlaying() || subpageIndex == currPageIndex) return;
    PlayPageClips(subpageIndex);
    if (currPageIndex == FUSE_PAGE) ClearSynthesis();
    if (std::exchange(currPageIndex, subpageIndex) == SKIN_PAGE) EscapeFaceCamera();
    ChangeSizeFreeze();
    ShowPage();
    if (currPageIndex == FUSE_PAGE) SetUpSynthesisView();
    HeroViewController::instance->SetUpHeroParameter(currPageIndex, /*forceUpdate=*/currPageIndex > EQUIP_PAGE);
    Refresh();
}

void EquipmentViewController::PlayPageClips(int subpageIndex) {
    const auto [clip, isForward] = GetAnimationName(subpageIndex);
    const float speed = isForward ? 1 : -1;
    TopAnim->Play(clip, speed);
    if (std::exchange(equipmentBarExtended, false)) BottonAnim->Play(std::string("ExtendedEquipTo") + PAGE_NAME.at(subpageIndex));
    else BottonAnim->Play(clip + "Bottom", speed);
}

// A clip leads from left to right.
std::pair<std::string, bool> EquipmentViewController::GetAnimationName(int caseIndex) const {
    const std::string from = PAGE_NAME.at(currPageIndex);
    if (caseIndex < 0) return {equipmentBarExtended ? "WorldToExtendedEquip" : "WorldTo" + from, false};
    if (caseIndex == currPageIndex) return {"", false};
    const bool isForward = PAGE_PLACE.at(caseIndex) > PAGE_PLACE.at(currPageIndex);
    return {isForward ? from + "To" + PAGE_NAME.at(caseIndex) : PAGE_NAME.at(caseIndex) + ("To" + from), isForward};
}

// The page that is left stays until it has slid out (OnUpdate).
void EquipmentViewController::ShowPage() {
    pages.at(currPageIndex)->SetActive(true);
    SkinSlots->SetActive(currPageIndex == SKIN_PAGE);
    if (currPageIndex != EQUIP_PAGE && currPageIndex != SKIN_PAGE) return;
    EquipTools->SetActive(currPageIndex == EQUIP_PAGE);
    SkinTools->SetActive(currPageIndex == SKIN_PAGE);
    scrollView->ScrollToTop();
}

void EquipmentViewController::OnUpdate() {
    if (!PlayerSaveDataManager::data) return;  // opened without the start-up
    // Other screens earn and spend, too.
    const std::pair purse{Save().iap_coin, Save().eq_enhancementStone};
    if (std::exchange(seenPurse, purse) != purse) {
        for (const Ref<EquipmentCell>& cell : EquipingTrans) cell->SetIsEquiping(cell->isEquiping);
        CheckUpgradable();
    }
    if (!isInited) return;
    if (Input::PointerDown()) isMouseDownUpdatable = true;
    if (isStale) Refresh();
    if (!BottonAnim->IsPlaying()) {
        for (const Ref<Object>& page : pages) page->SetActive(page == pages.at(currPageIndex));
        FuseStage->SetActive(currPageIndex == FUSE_PAGE);
    }
    if (const Ref<Object> smithy = cachedUIWorld.GetObject())
        smithy->SetActive(FuseStage->Active() && TitleViewMenuManager::instance->HeroViewCanvas->Enabled());
}

// --- What is shown ---

void EquipmentViewController::AddNewEquipmentCell() {
    isStale = true;
    CheckUpgradable();
}

void EquipmentViewController::Refresh() {
    isStale = !isInited || isAnimating;
    if (isStale) return;
    ShowSlots();
    CheckUpgradable();
    for (const Ref<Object>& mark : FilterMarks) mark->SetActive(!EquipmentSelectOrderView::FilterPart.empty());
    EquipmentSorting();
    RefreshSynthesis();
    if (currPageIndex == SKIN_PAGE) SkinCellsInit();
    FaceCellsInit();
}

void EquipmentViewController::EquipmentSorting() {
    if (currPageIndex != EQUIP_PAGE && currPageIndex != SKIN_PAGE) return;
    ItemList cellList = Items::Listed();
    std::erase_if(cellList, [](const auto& item) { return !EquipmentSelectOrderView::Passes(*item); });
    ItemOrder::SortOwned(cellList, EquipmentSelectOrderView::EquipmentSortOption,
                         /*groupsByPart=*/EquipmentSelectOrderView::FilterPart.size() > 1);

    const bool isDisplayingSkin = currPageIndex == SKIN_PAGE;
    if (isDisplayingSkin) cellList = ListedSkins(std::move(cellList));
    else std::erase_if(cellList, [](const auto& item) { return item->DataTree()->SkinOnly || Items::IsWornBy(*item, ShownHero()); });

    const bool isFiltered = !EquipmentSelectOrderView::FilterPart.empty();
    NoEquipTextInEquipAndSkinText->SetTerm(isFiltered         ? "Msg_NothingOfThisSort"
                                           : isDisplayingSkin ? "Msg_EmptySkin"
                                                              : "Msg_EmptyEquipment");
    NoEquipTextInEquipAndSkinText->object->SetActive(cellList.empty());
    scrollView->SetData(std::move(cellList), isDisplayingSkin ? EquipItemView::Mode::Skin : EquipItemView::Mode::Equip);
}

// --- The bar: scrolling the Equip page pulls it up, and pulling the list down lets it sink ---

void EquipmentViewController::UpdateScrollSize() {
    constexpr int FEWEST_ITEMS = 11;
    constexpr float EXTEND_BELOW = 0.9f;  // of the way from the list's end to its top
    constexpr float COLLAPSE_PULL = 100;  // units
    if (!isMouseDownUpdatable || Time::now < sizeFrozenUntil || currPageIndex != EQUIP_PAGE) return;
    if (!TitleViewMenuManager::instance->HeroViewCanvas->Enabled()) return;
    const Ref<List> list = scrollView->list;
    if (!equipmentBarExtended && list->NormalizedPosition().y < EXTEND_BELOW && list->Count() >= FEWEST_ITEMS) MoveEquipmentBar(true);
    else if (equipmentBarExtended && list->content->Position().y < -COLLAPSE_PULL) MoveEquipmentBar(false);
}

void EquipmentViewController::MoveEquipmentBar(bool extend) {
    equipmentBarExtended = extend;
    BottonAnim->Play("BottomEquipExtend", extend ? 1 : -1);
    ChangeSizeFreeze();
}

void EquipmentViewController::ChangeSizeFreeze() {
    sizeFrozenUntil = Time::now + 0.8;
    isMouseDownUpdatable = false;
}

void EquipmentViewController::HeroViewMoveOut() {
    if (currPageIndex != EQUIP_PAGE) return;
    if (equipmentBarExtended) MoveEquipmentBar(false);
    scrollView->ScrollToTop();
}

// --- Badges ---

void EquipmentViewController::SetNotiIcon(bool enable, int index) {
    subPageNotiIconBools.at(index) = enable;
    SubNotiIcons.at(index)->SetActive(enable);
    if (NotiIcon) NotiIcon->SetActive(std::ranges::any_of(subPageNotiIconBools, std::identity()));
}

void EquipmentViewController::CheckUpgradable() {
    bool isDue = false;
    for (int slot = 0; slot < Slots::WORN; ++slot) {
        const std::shared_ptr<Equipment> worn = Slots::ItemIn(Save().h_leader, slot);
        isDue |= worn ? Items::CanUpgrade(*worn) : Items::OwnsSpareFor(slot);
    }
    SetNotiIcon(isDue, EQUIP_PAGE);
}

// The lesson points at the first weapon.
void EquipmentViewController::NewPlayerTutorialHelper() {
    EquipmentSelectOrderView::FilterPart.clear();
    Refresh();
    TitleViewMenuManager::instance->StartTutorial(TitleViewMenuManager::ADD_MINION, 0);
}

void EquipmentViewController::OnCreate() { instance = this; }

void EquipmentViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TopAnim, BottonAnim, pages, SubNotiIcons, NotiIcon, scrollView, EquipTools, SkinTools, FilterMarks, StoneCountText,
           NoEquipTextInEquipAndSkinText, EquipingTrans, UnequipTargetPosition);
    FIELDS(SynthesisTargetContainers, SynthesisButton, SynthesisButtonLock, fuseScrollView, SynthesisRecordContainer, SynthesisFilterLock,
           NoFuseEquipTextObject, FuseStage, FuseRawImageContainer, FuseInfoViewPopUp);
    FIELDS(equipmentSkinCells, SkinSlots, CamButton, skinCellColor, faceSkinBtns, faceBoothBtns, poseBoothBtns, specialPoseBoothBtns,
           skinConfirmBox);
    FIELDS(SetEffectPanel, SetEffectText, NoSetText, heroStat_hitPoints, heroStat_dmg, heroStat_def, heroStat_critRate, heroStat_critDam,
           heroStat_moveSpd, heroStat_manaRestore, heroStat_skillDmg, heroStat_actionSpd);
    CALLS(SwitchSubPage, UpdateScrollSize, NewPlayerTutorialHelper, Synthesis, UnSelectFuseSourceMsg, ShowFuseInfoPopUp,
          BreakthroughTutorialHelper, SetEffectButtonOnClick);
}

}  // namespace game
