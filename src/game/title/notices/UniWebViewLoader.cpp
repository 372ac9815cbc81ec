#include "game/title/notices/UniWebViewLoader.h"

#include "engine/records/Preferences.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/notices/WebView.h"
#include "game/title/settings/WebAddresses.h"

namespace game {

REGISTER(UniWebViewLoader);
REGISTER(AnnouncementAskCookiesPopUpView);

void UniWebViewLoader::Init() {
    PopUpViewBase::Init();
    const WebAddresses& addresses = WebAddresses::Get();
    SocialButton->SetActive(WebAddresses::ForLanguage(addresses.socialPages).IsSet());
    PhotoButton->SetActive(WebAddresses::ForLanguage(addresses.photoPages).IsSet());
    ChatButton->SetActive(!addresses.chatServer.empty());
    SetUrl();
    webView->SetVisible(true);
    webView->Load(url);
}

void UniWebViewLoader::SetUrl() { url = WebAddresses::ForLanguage(WebAddresses::Get().news); }

void UniWebViewLoader::Hide() { webView->SetVisible(false); }

static void OpenSocialPage(const WebAddresses::ByLanguage<WebAddresses::SocialPage>& pages) {
    const WebAddresses::SocialPage page = WebAddresses::ForLanguage(pages);
    TitleViewMenuManager::instance->OpenPageLinkHandle(page.appLink, page.webPage);
}

void UniWebViewLoader::FacebookLink() { OpenSocialPage(WebAddresses::Get().socialPages); }

void UniWebViewLoader::InstagramLink() { OpenSocialPage(WebAddresses::Get().photoPages); }

void UniWebViewLoader::DiscordLink() { TitleViewMenuManager::instance->DiscordLink(); }

void UniWebViewLoader::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(webView, SocialButton, PhotoButton, ChatButton);
    CALLS(Hide, FacebookLink, InstagramLink, DiscordLink);
}

// --- The question ---

void AnnouncementAskCookiesPopUpView::AcceptButtonOnClick() {
    TitleViewMenuManager::instance->acceptGoogleCookies = true;
    TitleViewMenuManager::instance->ShowAnnouncementWebView(/*isAuto=*/false);
    CloseButtonOnClick();
}

void AnnouncementAskCookiesPopUpView::AlwaysAcceptButtonOnClick() {
    Preferences::SetInt("AlwaysAcceptGoogleCookies", 1);
    AcceptButtonOnClick();
}

void AnnouncementAskCookiesPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    CALLS(AcceptButtonOnClick, AlwaysAcceptButtonOnClick, CloseButtonOnClick);
}

}  // namespace game
