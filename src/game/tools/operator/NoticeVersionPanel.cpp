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
            if (answer) version = ParseInt(found.Text());
            Show(answer);
        };
        services::Get().database->Read(PATH, {this, show});
    }

    // The first press only says what the second one does.
    void UpdateNoticeVersionNum() {
        if (!std::exchange(isAsked, true)) {
            NoticeVersionText->text = "Show it to every player again?";
            return;
        }
        const int next = *version + 1;
        Log::Info(Format("update version from {0} to {1}", *version, next));
        NoticeVersionBtn->interactable = false;
        const auto show = [this](const services::Answer& answer, const services::Snapshot& raised) {
            if (answer) version = ParseInt(raised.Text());
            Show(answer);
        };
        // Another operator may have raised it further meanwhile.
        const auto raise = [next](const Value& stored) { return Value(std::max(next, ParseInt(stored.ToText()).value_or(0))); };
        services::Get().database->Transact(PATH, raise, {this, show});
    }

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(NoticeVersionText, NoticeVersionBtn, prefix, lowestRaised);
        CALLS(Load, UpdateNoticeVersionNum);
    }

private:
    static constexpr const char* PATH = "NoticeVersion";

    void Show(const services::Answer& answer) {
        isAsked = false;
        NoticeVersionText->text = (version ? prefix + ToText(*version) : "ERROR") + (answer ? "" : " (" + Form::Reason(answer) + ")");
        NoticeVersionBtn->interactable = version && *version >= lowestRaised;
    }

    std::optional<int> version;
    bool isAsked = false;
};
REGISTER(NoticeVersionPanel);

}  // namespace game
