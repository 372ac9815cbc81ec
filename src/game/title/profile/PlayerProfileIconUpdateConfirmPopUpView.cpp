#include "game/title/profile/PlayerProfileIconUpdateConfirmPopUpView.h"

#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/events/leaderboards/LeaderboardPlayerIcon.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/title/profile/PlayerAvatar.h"

namespace game {

REGISTER(PlayerProfileIconUpdateConfirmPopUpView);

void PlayerProfileIconUpdateConfirmPopUpView::Init(const std::string& newIconBytes) {
    Init();
    cachedNewIconBytes = newIconBytes;
    PlayerAvatar::AvatarImageHandle(PlayerAvatar::PHOTO_INDEX, FirebaseLoginManager::userID, PrevIcon->IconImage,
                                    PrevIcon->IconImageRectTrans);
    NewIcon->IconImage->picture = PlayerAvatar::BytesToSprite(newIconBytes);
}

void PlayerProfileIconUpdateConfirmPopUpView::ConfirmButtonOnClick() {
    HeroViewController::instance->ConfirmUpdateAvatarHandle(cachedNewIconBytes);
    ClosePopUp();
}

void PlayerProfileIconUpdateConfirmPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(PrevIcon, NewIcon);
    CALLS(ConfirmButtonOnClick);
}

}  // namespace game
