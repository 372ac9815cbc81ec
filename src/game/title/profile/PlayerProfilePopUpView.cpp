#include "game/title/profile/PlayerProfilePopUpView.h"

#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/events/leaderboards/LeaderboardPlayerIcon.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/profile/PlayerAvatar.h"
#include "game/title/profile/PlayerEditNamePopUpView.h"

namespace game {

REGISTER(PlayerProfilePopUpView);
REGISTER(PlayerAvatarCell);

static void ShowOwnAvatar(int index, const Ref<Image>& image) {
    PlayerAvatar::AvatarImageHandle(index, FirebaseLoginManager::userID, image, image->rect);
}

void PlayerProfilePopUpView::Init() {
    instance = this;
    cachedPlayerAvatar = Save().pl_iconIndex;
    SetUpIcon(cachedPlayerAvatar);
    PlayerEditNamePopUpView::Init();
}

void PlayerProfilePopUpView::ClosePopUp() {
    Save().pl_iconIndex = cachedPlayerAvatar;
    PlayerEditNamePopUpView::ClosePopUp();
}

void PlayerProfilePopUpView::ConfirmButtonOnClick() {
    if (const std::string name = TypedName(); !name.empty() && IsNameChanged()) {
        if (IsIllegal(name)) return ReferenceAssets::instance->DisplayFailureMessage("PlayerProfile_IllegalName", /*isSuccess=*/false);
        if (!CheckNameLength(name))
            return ReferenceAssets::instance->DisplayFailureMessage("PlayerProfile_NameTooLong", /*isSuccess=*/false);
        SaveName();
    }
    if (Save().pl_iconIndex != cachedPlayerAvatar) SaveAvatar();
    ClosePopUp();
}

void PlayerProfilePopUpView::SaveAvatar() {
    cachedPlayerAvatar = Save().pl_iconIndex;
    SaveChanged(Save().pl_iconIndex);
    for (const Ref<LeaderboardCell>& cell : OwnLeaderboardCells()) cell->Icon->IconRefresh();
    PlayerAvatar::ShowEverywhere();
}

// --- Choosing an avatar ---

void PlayerProfilePopUpView::OpenSelectAvatarPopUp() {
    SelectAvatarPopUp->Show();
    if (!avatarCells.empty()) return;
    if (Save().pl_uploadedIcon) AddAvatarCell(PlayerAvatar::PHOTO_INDEX);
    for (const int index : PlayerAvatar::AVATAR_INDEXES) AddAvatarCell(index);
    TakePhotoButtonTrans->MoveToLast();
}

void PlayerProfilePopUpView::AddAvatarCell(int index) { (avatarCells[index] = Instantiate(avatarCell, AvatarCellContainer))->Init(index); }

void PlayerProfilePopUpView::CloseSelectAvatarPopUp() { SelectAvatarPopUp->Close(); }

void PlayerProfilePopUpView::SetUpIcon(int index) {
    ShowOwnAvatar(index, IconImage);
    for (const auto& [avatar, cell] : avatarCells) cell->SetSelectedBorder(avatar == index);
}

void PlayerProfilePopUpView::TakePhotoButtonOnClick() {
    if (!TitleViewMenuManager::instance)
        return ReferenceAssets::instance->DisplayFailureMessage("PlayerProfile_CurrPageCannotCapture", /*isSuccess=*/false);
    if (IsNameChanged() && !LeaveWarningPopUp->IsShown()) return LeaveWarningPopUp->Show();
    CloseLeavingWarningPopUp();
    CloseSelectAvatarPopUp();
    CancelButtonOnClick();
    SceneController::instance->ClearAllPopUpByBackAction();
    HeroViewController::instance->ReadyCamModeFromPopUp();
}

void PlayerProfilePopUpView::CloseLeavingWarningPopUp() { LeaveWarningPopUp->Close(); }

void PlayerProfilePopUpView::Describe(Fields& f) {
    PlayerEditNamePopUpView::Describe(f);
    FIELDS(IconImage, SelectAvatarPopUp, AvatarCellContainer, avatarCell, TakePhotoButtonTrans, LeaveWarningPopUp);
    CALLS(CancelButtonOnClick, OpenSelectAvatarPopUp, CloseSelectAvatarPopUp, TakePhotoButtonOnClick, CloseLeavingWarningPopUp);
}

// --- A cell ---

static bool IsAvatarOwned(int index) {
    const PlayerAvatar::AvatarType type = PlayerAvatar::GetAvatarTypeByIndex(index);
    if (type == PlayerAvatar::AvatarType::Hero) return Save().h_heroLevels.contains(index);
    return type == PlayerAvatar::AvatarType::Custom || std::ranges::count(Save().pl_ownedIcons, index) > 0;
}

void PlayerAvatarCell::Init(int index) {
    cachedIndex = index;
    object->name = "Avatar" + ToText(index);
    SetSelectedBorder(index == Save().pl_iconIndex);
    LockedObject->SetActive(!IsAvatarOwned(index));
    ShowOwnAvatar(index, AvatarImage);
}

void PlayerAvatarCell::SetSelectedBorder(bool isSelected) {
    BorderImage->color = isSelected ? glm::vec4(1, 0.635f, 0, 1) : glm::vec4(0.27f, 0.83f, 0.83f, 1);
}

void PlayerAvatarCell::CellOnClick() {
    Save().pl_iconIndex = cachedIndex;
    PlayerProfilePopUpView::instance->SetUpIcon(cachedIndex);
    PlayerProfilePopUpView::instance->CloseSelectAvatarPopUp();
}

void PlayerAvatarCell::LockObjectOnClick() {
    const auto& heroes = PartyManager::instance->heroDatabase->datas;
    if (!heroes.Has(cachedIndex)) return ReferenceAssets::instance->DisplayFailureMessage("PlayerAvatar_LockByEvent", /*isSuccess=*/false);
    const std::string hero = Translations::Get("C_" + heroes[cachedIndex]->Name);
    ReferenceAssets::instance->DisplayFailureMessage("PlayerAvatar_LockByHero", hero, /*isSuccess=*/false);
}

void PlayerAvatarCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BorderImage, AvatarImage, LockedObject);
    CALLS(CellOnClick, LockObjectOnClick);
}

}  // namespace game
