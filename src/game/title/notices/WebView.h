#pragma once

#include "game/Prelude.h"

namespace game {

// Shows a page in the game's own type. It reads "server://PATH" from the server's files and "file://PATH" from the device;
// a page of the web it offers to the system's browser. A link to "game:WORD" is the page's message to the game.
class WebView : public Component {
public:
    Ref<Object> pageContent;
    std::vector<Ref<Object>> blockTemplates;  // by WebPage::Kind
    Ref<Object> loadingMark;
    Ref<Object> errorNote;

    Event<> started;
    Event<> loaded;
    Event<std::string> failed;
    Event<std::string> message;

    void Load(const std::string& address);    // takes the place of what is shown or on its way
    void SetVisible(bool visible);            // hidden, it goes on loading
    void HideElement(const std::string& id);  // of this page and all later ones

    void Describe(Fields& f) override;

private:
    void Show(const std::string& html);
    void Fail(const std::string& error);
    void Follow(const std::string& link);

    std::unordered_set<std::string> hiddenElements;
    int loads = 0;  // so that the answer to an earlier one is told apart
};

}  // namespace game
