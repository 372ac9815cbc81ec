#include "game/progression/gifts/GiftBoxViewController.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/gifts/GiftBoxItemCell.h"
#include "game/progression/gifts/GiftGrant.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(GiftBoxViewController);

static bool CanBeCleared(const Ref<GiftBoxItemCell>& cell) { return cell->data->isRedeemed && !cell->data->isLocked; }

void GiftBoxViewController::OnCreate() { instance = this; }

void GiftBoxViewController::Init() {
    PopUpViewBase::Init();
    Refresh();
}

void GiftBoxViewController::Refresh() {
    if (const auto gifts = PlayerSaveDataManager::instance->GiftDatas) {
        for (const Ref<GiftBoxItemCell>& cell : cells)
            if (!gifts->contains(cell->key)) Destroy(cell->object);
        std::erase_if(cells, [](const Ref<GiftBoxItemCell>& cell) { return !cell; });
        for (const auto& [key, gift] : *gifts) {
            const bool hasRow = std::ranges::count(cells, key, [](const Ref<GiftBoxItemCell>& cell) { return cell->key; });
            if (hasRow || gift->HasExpired()) continue;
            cells.push_back(Instantiate(cellTemplate, cellContainer));
            cells.back()->Init(key, gift);
        }
    }
    SortCell();
    ApplyFilter();
    UpdateClearAllButton();
    TitleViewMenuManager::instance->UpdateGiftCount();  // some may have expired
}

// Those that wait come first, and the newest first.
void GiftBoxViewController::SortCell() {
    std::ranges::stable_sort(cells, std::greater(),
                             [](const Ref<GiftBoxItemCell>& cell) { return std::pair(!cell->data->isRedeemed, cell->data->StartDate); });
    for (const Ref<GiftBoxItemCell>& cell : cells) cell->object->MoveToLast();
}

static void Take(const std::string& key, const RedeemCodeData& gift) {
    Save().r_redeemedCodes.push_back(key);
    Save().r_receivedGifts.push_back(key);
    SaveChanged(Save().r_redeemedCodes, Save().r_receivedGifts);
    PeriodPass::DayGiven(key);
    GiftGrant::ShowRedeemResult(gift);
}

void GiftBoxViewController::RedeemGift(GiftBoxItemCell& cell) {
    cell.data->isRedeemed = true;
    if (std::ranges::count(Save().r_receivedGifts, cell.key) > 0) return cell.ShowState();  // the reading was older than that
    // Until the box is cleared, another copy of the save finds it there, too.
    FirebaseLoginManager::instance->CatchUp([&cell] { Take(cell.key, *cell.data); });

    cell.ShowState();
    SortCell();
    UpdateClearAllButton();
    TitleViewMenuManager::instance->UpdateGiftCount();
}

// --- Clearing ---

void GiftBoxViewController::UpdateClearAllButton() { ClearRecordButton->interactable = std::ranges::any_of(cells, CanBeCleared); }

// The save forgets a gift only when the server has: until then it would be offered again.
static void DeleteOwnGifts(const std::vector<std::string>& keys) {
    FirebaseUtility::RemovePlayerRedeemCodes(keys, [keys, owner = PlayerSaveDataManager::data] {
        if (owner != PlayerSaveDataManager::data) return;
        for (const std::string& key : keys) std::erase(owner->r_receivedGifts, key);
        SaveChanged(owner->r_receivedGifts);
    });
}

void GiftBoxViewController::ClearRedeemRecord() {
    ClearQuestion->Close();
    std::vector<std::string> own;
    for (const Ref<GiftBoxItemCell>& cell : cells) {
        if (!CanBeCleared(cell)) continue;
        std::erase(Save().r_redeemedCodes, cell->key);
        if (cell->key.starts_with("Self-")) own.push_back(cell->key);
        PlayerSaveDataManager::instance->GiftDatas->erase(cell->key);
    }
    SaveChanged(Save().r_redeemedCodes);
    if (!own.empty()) DeleteOwnGifts(own);
    Refresh();
}

// --- The filter ---

void GiftBoxViewController::FilterLockedOnlyButtonOnClick() {
    isDisplayingAll = !isDisplayingAll;
    ApplyFilter();
}

void GiftBoxViewController::ApplyFilter() {
    ShowLockedButtonText->SetTerm(isDisplayingAll ? "GiftBox_FilterButton_LockedOnly" : "GiftBox_FilterButton_ShowAll");
    for (const Ref<GiftBoxItemCell>& cell : cells) cell->object->SetActive(isDisplayingAll || cell->data->isLocked);
    EmptyBoxObject->SetActive(std::ranges::none_of(cells, [](const Ref<GiftBoxItemCell>& cell) { return cell->object->ActiveSelf(); }));
    const char* none = PlayerSaveDataManager::instance->GiftDatas ? "GiftBox_Empty" : "GiftBox_Unread";
    EmptyBoxText->SetTerm(cells.empty() ? none : "GiftBox_NoneLocked");
}

void GiftBoxViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(cellTemplate, cellContainer, EmptyBoxObject, EmptyBoxText, GiftReasonImages, ClearRecordButton, ClearQuestion,
           ShowLockedButtonText);
    CALLS(ClearRedeemRecord, FilterLockedOnlyButtonOnClick);
}

}  // namespace game
