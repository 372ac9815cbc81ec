#include "game/title/settings/RatingViewController.h"

#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/settings/SettingMenuViewController.h"
#include "game/title/settings/WebAddresses.h"

namespace game {

REGISTER(RatingViewController);

void RatingViewController::Init() {
    PopUpViewBase::Init();
    isTitlePopUpEvent = true;
    FeedbackButton->SetActive(!WebAddresses::Get().supportMail.empty());
}

void RatingViewController::ShowView(bool askForRating) {
    AskForRatingView->SetActive(askForRating);
    if (askForRating) LowStarView->Close();
    else LowStarView->Show();
}

void RatingViewController::GoToRating() {
    CloseAsRated();
    WebAddresses::OpenPage(WebAddresses::Get().storePage);
}

void RatingViewController::SendFeedback() {
    CloseAsRated();
    SettingMenuViewController::EmailUSStatic();
}

void RatingViewController::CloseAsRated() {
    NewPlayerPrefs::DeleteKey("RatingWaitCount");
    Save().isUserRated = true;
    SaveChanged(Save().isUserRated);
    ClosePopUp();
}

void RatingViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(AskForRatingView, LowStarView, FeedbackButton);
    CALLS(ShowView, GoToRating, SendFeedback);
}

}  // namespace game
