#pragma once

#include "game/Prelude.h"

namespace game {

class WebView;

// A panel with a page in it, which stays loaded between two openings.
class SampleWebView : public Component {
public:
    enum class Page { Null, NoticeBoard, ModPage };

    std::string Url;                      // an address, or the name of a file in content/pages; the notice board sets its own
    Ref<WebView> webView;                 // template
    Ref<Object> noticeBoard;              // optional: hidden when the page asks for the shop
    std::vector<Ref<Object>> zhtwButton;  // shown in Chinese only
    int marginLeft = 0, marginRight = 0, marginBottom = 0;  // units from the panel's edges

    void LoadWebTest() { LoadWeb(Page::NoticeBoard); }
    void LoadWeb(Page page);
    void CloseWeb();
    void GoToShop();

    void Describe(Fields& f) override;

private:
    void MakeWebView();
    std::string CopyLocalPage() const;

    Ref<WebView> webViewObject;
    Page loadedPage = Page::Null, loadingPage = Page::Null;
    bool hide = false;  // a page that arrives stays unseen
};

}  // namespace game
