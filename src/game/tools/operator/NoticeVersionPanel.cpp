#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/tools/operator/Form.h"
#include "services/Services.h"

namespace game {

// Shows the version of the notice page, and raises it: every player then sees the page once more.
class NoticeVersionPanel : public Component {
public:
    Ref<Text> NoticeVersionText;
    Ref<Button> NoticeVersionBtn;
    std::string prefix;
    int lowestRaised = 0;  // a version below it stays

    void Load() {
        const auto show = [this](const services::Answer& answer, const services::Snapshot& found) {
            Show(answer ? ParseInt(found.Text()) : std::nullopt);
        };
        services::Get().database->Read(PATH, {this, show});
    }

    void UpdateNoticeVersionNum() {
        const int next = *version + 1;
        Log::Info(Format("update version from {0} to {1}", *version, next));
        NoticeVersionBtn->interactable = false;
        const auto show = [this, next](const services::Answer& answer) { Show(answer ? std::optional(next) : std::nullopt); };
        services::Get().database->Write(PATH, next, {this, show});
    }

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(NoticeVersionText, NoticeVersionBtn, prefix, lowestRaised);
        CALLS(Load, UpdateNoticeVersionNum);
    }

private:
    static constexpr const char* PATH = "NoticeVersion";

    void Show(std::optional<int> known) {
        version = known;
        NoticeVersionText->text = version ? prefix + ToText(*version) : "ERROR";
        NoticeVersionBtn->interactable = version && *version >= lowestRaised;
    }

    std::optional<int> version;
};
REGISTER(NoticeVersionPanel);

}  // namespace game
