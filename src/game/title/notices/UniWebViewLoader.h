#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class WebView;

// The notice board: the news in the player's language, and the ways to the game's social pages.
class UniWebViewLoader : public PopUpViewBase {
public:
    Ref<WebView> webView;
    Ref<Object> SocialButton;  // this and the next two are hidden without their address
    Ref<Object> PhotoButton;
    Ref<Object> ChatButton;
    std::string url;

    void Init() override;
    void SetUrl();
    void Hide();
    void FacebookLink();
    void InstagramLink();
    void DiscordLink();

    void Describe(Fields& f) override;
};

// Asks before the notice board is shown to a player who allows no tracking.
class AnnouncementAskCookiesPopUpView : public PopUpViewBase {
public:
    void AcceptButtonOnClick();        // for this visit of the title
    void AlwaysAcceptButtonOnClick();  // for good
    void CloseButtonOnClick() { ClosePopUp(); }

    void Describe(Fields& f) override;
};

}  // namespace game
