// The booth's photos: one to share, one for the player's avatar.
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/records/Files.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/profile/PlayerAvatar.h"
#include "game/title/profile/PlayerProfileIconUpdateConfirmPopUpView.h"
#include "services/Services.h"

namespace game {

// What the camera sees, without any widget: a pixel for each unit across, whatever the window. Empty where nothing can be drawn.
Pixels HeroViewController::Photograph(int height) const {
    const Ref<Camera> camera = worldCameraTrans->GetComponent<Camera>();
    const std::shared_ptr<Picture> film = camera->target = Picture::Blank(static_cast<int>(Screen::WIDTH), height);
    World::Try(object, [&] { camera->Draw(); });
    camera->target = nullptr;
    AudioManager::Play("Shutter");
    return film->Read();
}

void HeroViewController::TakePhoto() {
    constexpr int HEIGHT = 1920;  // pixels
    if (!isCamMode) return;
    Log::Info("take photo!");
    Pixels tex = Photograph(HEIGHT);
    if (tex.Empty()) return ReferenceAssets::instance->DisplayFailureMessage("Photo_Failure", /*isSuccess=*/false);
    CancelTakeIconPhoto();
    CamRenderImg->picture = Picture::From(std::move(tex));
    CamRenderBlocker->Show();
}

void HeroViewController::ClosePhoto() { CamRenderBlocker->Close(); }

static std::optional<std::string> SharePng(const std::string& png) {
    const std::string file = Files::DataFolder() + "/cache/Quillmere.png";
    try {
        Files::Write(file, png);
    } catch (const std::exception& problem) {
        Log::Error(problem.what());
        return std::nullopt;
    }
    return services::Get().sharing->Share(file);
}

void HeroViewController::SharePhoto() {
    if (!CamRenderImg->picture) return;
    const std::optional<std::string> place = SharePng(PictureFile::Png(CamRenderImg->picture->Read(), /*opaque=*/true));
    if (!place) ReferenceAssets::instance->DisplayFailureMessage("Photo_Failure", /*isSuccess=*/false);
    else ReferenceAssets::instance->DisplayFailureMessage("Photo_Kept", *place, /*isSuccess=*/true);
}

// --- The avatar ---

void HeroViewController::TakeIconPhotoButtonOnClick() {
    HideFaceSelectPanel();
    TakeIconTutorialObject->SetActive(false);
    CamBoothButtonPanel->SetActive(false);
    IconCapViewObj->Show();
}

void HeroViewController::CancelAvatarButtonOnClick() { CancelTakeIconPhoto(); }

void HeroViewController::CancelTakeIconPhoto() {
    CamBoothButtonPanel->SetActive(true);
    IconCapViewObj->Close();
}

void HeroViewController::TakeIconPhotoApply() {
    constexpr int SIDE = 256;  // pixels
    const Pixels photo = Photograph(RoundToInt(Screen::Height()));
    if (photo.Empty()) return ReferenceAssets::instance->DisplayFailureMessage("PlayerProfile_IconSetUpFailure", /*isSuccess=*/false);
    const Box square = IconCaptureTargetArea->ScreenBox();
    const int side = RoundToInt(square.Size().x);
    const std::string jpg = PictureFile::Jpeg(photo.Cut(RoundToInt(square.min.x), RoundToInt(square.min.y), side, side).Scaled(SIDE, SIDE));
    if (!Save().pl_uploadedIcon) return ConfirmUpdateAvatarHandle(jpg);
    OpenPopUp<PlayerProfileIconUpdateConfirmPopUpView>("PlayerIconUpdateConfirmPopUp", this, [jpg](auto& view) { view.Init(jpg); });
}

// The answer may come in any scene, and after a log-out.
static void AvatarUploaded(const std::string& userID, const std::string& jpg, const std::string& error) {
    if (userID != FirebaseLoginManager::userID) return;
    if (error.empty()) {
        Save().pl_iconIndex = PlayerAvatar::PHOTO_INDEX;
        Save().pl_uploadedIcon = true;
        SaveChanged(Save().pl_iconIndex, Save().pl_uploadedIcon);
        PlayerAvatar::cachedUserIcons[userID] = jpg;
        PlayerAvatar::ShowEverywhere();
    }
    if (!ReferenceAssets::instance) return;
    if (error.empty()) ReferenceAssets::instance->DisplayFailureMessage("PlayerProfile_IconSetUpSuccess", /*isSuccess=*/true);
    else ReferenceAssets::instance->DisplayFailureMessage("PlayerProfile_IconSetUpFailure", /*isSuccess=*/false);
}

void HeroViewController::ConfirmUpdateAvatarHandle(const std::string& jpg) {
    const std::string userID = FirebaseLoginManager::userID;
    FirebaseUtility::UploadImageToStorage("UserIcons/" + userID + ".jpg", jpg,
                                          [userID, jpg](const std::string& error) { AvatarUploaded(userID, jpg, error); });
    CancelTakeIconPhoto();
}

}  // namespace game
