#include "game/title/settings/WebAddresses.h"

#include "engine/content/Content.h"
#include "engine/text/Translations.h"
#include "services/Services.h"
#include "services/WebPages.h"

namespace game {

WebAddresses& WebAddresses::Get() {
    static WebAddresses addresses = [] {
        WebAddresses read;
        Content::ReadTable("addresses", read);
        return read;
    }();
    return addresses;
}

std::string WebAddresses::LanguageCode() { return Translations::Get("Language_Code"); }

bool WebAddresses::OpenPage(const std::string& address) { return !address.empty() && services::Get().web->Open(address); }

void WebAddresses::Form::Describe(Fields& f) { FIELDS(address, fields); }

void WebAddresses::SocialPage::Describe(Fields& f) { FIELDS(appLink, webPage); }

void WebAddresses::Describe(Fields& f) { FIELDS(storePage, supportMail, chatServer, news, reportForms, socialPages, photoPages); }

}  // namespace game
