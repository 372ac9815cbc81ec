#include "game/cloud/account/FirebaseLoginManager.h"

namespace game {

// The root of a tool's screen, with its pages if it has several.
class OperatorDesk : public Component {
public:
    std::vector<Ref<Object>> pages;

    // Cards and rankings are the game's own, and ask the save what the player has.
    void OnStart() override { FirebaseLoginManager::LoadLocalData(); }

    void ShowPage(int index) {
        for (const Ref<Object>& page : pages) page->SetActive(page == pages.at(static_cast<std::size_t>(index)));
    }

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(pages);
        CALLS(ShowPage);
    }
};
REGISTER(OperatorDesk);

}  // namespace game
