#include "game/title/notices/SampleWebView.h"

#include <filesystem>

#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/title/notices/WebView.h"
#include "game/title/settings/WebAddresses.h"

namespace game {

REGISTER(SampleWebView);

void SampleWebView::LoadWeb(Page page) {
    hide = false;
    const std::string language = WebAddresses::LanguageCode();
    Log::Info(language);
    for (const Ref<Object>& button : zhtwButton) button->SetActive(language.starts_with("zh"));
    if (page == loadedPage && webViewObject) return webViewObject->SetVisible(true);

    if (webViewObject) Destroy(webViewObject->object);
    loadedPage = Page::Null;
    loadingPage = page;
    if (page == Page::NoticeBoard) {
        Url = WebAddresses::ForLanguage(WebAddresses::Get().news);
        Log::Info(Url);
    }
    MakeWebView();
    const bool isAddress = Url.find("://") != std::string::npos;
    webViewObject->Load(ReplaceAll(isAddress ? Url : CopyLocalPage(), " ", "%20"));
}

void SampleWebView::MakeWebView() {
    webViewObject = Instantiate(webView, object);
    webViewObject->GetComponent<Rect>()->SetMargin({marginLeft, 0, marginRight, marginBottom});
    webViewObject->HideElement("gt-nvframe");  // a translating service's own bar
    webViewObject->message.Add(this, [this](const std::string& text) {
        Log::Info(Format("CallFromJS[{0}]", text));
        if (text == "shop") GoToShop();
    });
    webViewObject->failed.Add(this, [](const std::string& error) { Log::Info(Format("CallOnError[{0}]", error)); });
    webViewObject->loaded.Add(this, [this] {
        webViewObject->SetVisible(!hide);
        loadedPage = loadingPage;
    });
}

// Into the data folder, with its picture and script where it has them. Answers the copy's address.
std::string SampleWebView::CopyLocalPage() const {
    namespace fs = std::filesystem;
    fs::path name = fs::path(Url).filename();
    for (const char* ending : {".jpg", ".js", ".html"}) {
        name.replace_extension(ending);
        std::error_code missing;
        fs::copy_file(fs::path(Content::Folder()) / "pages" / name, Files::DataFolder() / name, fs::copy_options::overwrite_existing,
                      missing);
    }
    return "file://" + (Files::DataFolder() / name).string();
}

void SampleWebView::CloseWeb() {
    hide = true;
    if (webViewObject) webViewObject->SetVisible(false);
}

void SampleWebView::GoToShop() {
    CloseWeb();
    if (noticeBoard) noticeBoard->SetActive(false);
}

void SampleWebView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Url, webView, noticeBoard, zhtwButton, marginLeft, marginRight, marginBottom);
    CALLS(LoadWebTest, LoadWeb, CloseWeb, GoToShop);
}

}  // namespace game
