#include "game/title/notices/WebView.h"

#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/title/notices/WebPage.h"
#include "game/title/settings/WebAddresses.h"
#include "services/Services.h"

namespace game {

REGISTER(WebView);

static constexpr std::string_view SERVER_SCHEME = "server://", FILE_SCHEME = "file://", MESSAGE_SCHEME = "game:";

static bool IsOnTheWeb(const std::string& address) { return address.starts_with("https://") || address.starts_with("http://"); }

void WebView::Load(const std::string& address) {
    constexpr int MOST_BYTES = 256 * 1024;
    const int load = ++loads;
    pageContent->DestroyChildren();
    errorNote->SetActive(false);
    loadingMark->SetActive(true);
    started.Invoke();

    const std::string plain = ReplaceAll(address, "%20", " ");
    if (plain.starts_with(SERVER_SCHEME)) {
        const auto downloaded = [this, load](const services::Answer& answer, const std::string& html) {
            if (load != loads) return;
            if (answer) Show(html);
            else Fail(answer.message);
        };
        services::Get().files->Get(plain.substr(SERVER_SCHEME.size()), MOST_BYTES, {this, downloaded});
    } else if (plain.starts_with(FILE_SCHEME) && Files::Exists(plain.substr(FILE_SCHEME.size()))) {
        Show(Files::Read(plain.substr(FILE_SCHEME.size())));
    } else if (IsOnTheWeb(address)) {
        Show(Format("<a href=\"{0}\">{1}</a>", address, Translations::Get("WebView_OpenInBrowser")));
    } else {
        Fail("there is no page " + address);
    }
}

void WebView::Show(const std::string& html) {
    loadingMark->SetActive(false);
    for (const WebPage::Block& block : WebPage::Parse(html).blocks) {
        const Ref<Object> shown = Instantiate(blockTemplates.at(static_cast<std::size_t>(block.kind)), pageContent);
        if (!block.id.empty()) shown->name = block.id;
        shown->SetActive(!hiddenElements.contains(block.id));
        if (const Ref<Text> text = shown->GetComponentInChildren<Text>()) text->text = block.text;
        if (const Ref<Button> link = shown->GetComponent<Button>()) link->click.Add(this, [this, to = block.address] { Follow(to); });
    }
    loaded.Invoke();
}

void WebView::Fail(const std::string& error) {
    loadingMark->SetActive(false);
    errorNote->SetActive(true);
    failed.Invoke(error);
}

// A page can't lead to the device's files.
void WebView::Follow(const std::string& link) {
    if (link.starts_with(MESSAGE_SCHEME)) message.Invoke(link.substr(MESSAGE_SCHEME.size()));
    else if (link.starts_with(SERVER_SCHEME)) Load(link);
    else if (IsOnTheWeb(link)) WebAddresses::OpenPage(link);
}

void WebView::SetVisible(bool visible) { object->SetActive(visible); }

void WebView::HideElement(const std::string& id) {
    hiddenElements.insert(id);
    if (const Ref<Object> shown = pageContent->Child(id)) shown->SetActive(false);
}

void WebView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(pageContent, blockTemplates, loadingMark, errorNote);
}

}  // namespace game
