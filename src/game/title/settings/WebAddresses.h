#pragma once

#include "game/Prelude.h"

namespace game {

// Where the game's makers are found: content/tables/addresses.json. What is empty isn't offered to the player.
struct WebAddresses {
    struct Form {
        std::string address;
        std::array<std::string, 4> fields;  // names of the answers that are filled in: reference, player, version, save

        void Describe(Fields& f);
    };
    struct SocialPage {
        std::string appLink, webPage;

        bool IsSet() const { return !appLink.empty() || !webPage.empty(); }
        void Describe(Fields& f);
    };

    // By the beginning of a language's code; "" serves the other languages.
    template <class T> using ByLanguage = OrderedMap<std::string, T>;

    std::string storePage, supportMail, chatServer;
    ByLanguage<std::string> news;
    ByLanguage<Form> reportForms;
    ByLanguage<SocialPage> socialPages, photoPages;

    static WebAddresses& Get();
    static std::string LanguageCode();                 // of the language in use: "en", "zh-CN"
    static bool OpenPage(const std::string& address);  // in the system's browser; false when it is empty or nothing takes it

    template <class T> static T ForLanguage(const ByLanguage<T>& choices) {
        return choices.Get(LanguageCode().substr(0, 2), choices.Get(""));
    }

    void Describe(Fields& f);
};

}  // namespace game
