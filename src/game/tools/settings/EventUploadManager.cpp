/*
 * Takes a key and two dates from the screen and writes them to the database as one event. Upload
 * has Read build the whole event inside MistakeOf, and sends the request only if no mistake came
 * back. The status text shows first the mistake, if there is one, and later the server's answer.
 */
#include "engine/views/Views.h"
#include "game/events/records/LimitEvent.h"
#include "game/tools/events/EventForms.h"
#include "game/tools/operator/Form.h"
#include "services/Services.h"

namespace game {

// Writes a bare event below "Event/", outside the seasons. The game doesn't read it there.
class EventUploadManager : public Component {
public:
    Ref<TextField> EventKey, StartDate, EndDate;
    Ref<Text> StatusText;

    void Upload() {
        LimitEvent event;
        // The status doubles as the flag: empty means that Read finished. After a mistake `event`
        // still has its defaults, and the return below keeps it from being written.
        StatusText->text = Form::MistakeOf([&] { event = Read(); });
        if (!StatusText->text.empty()) return;
        const auto tell = [this](const services::Answer& answer) { StatusText->text = answer ? "Uploaded" : Form::Reason(answer); };
        services::Get().database->Write("Event/" + event.EventKey, ToValue(event), {this, tell});
    }

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(EventKey, StartDate, EndDate, StatusText);
        CALLS(Upload);
    }

private:
    LimitEvent Read() const {
        LimitEvent event;
        // The key becomes the last part of the path in Upload, so it must not hold a slash that
        // would lead to a deeper node.
        event.EventKey = Form::Key(EventKey->text, "The key");
        if (event.EventKey == "ClearedDescendedDungeonsOnce") throw Form::Mistake("Players keep their own records under that key");
        event.StartDate = Form::Date(StartDate->text, "The start");
        event.EndDate = Form::Date(EndDate->text, "The end");
        // Not typed by the operator: the time to redeem runs on from the end date by a fixed
        // number of days.
        event.RedeemEndDate = event.EndDate.AddDays(EventForm::REDEEM_DAYS);
        return event;
    }
};
REGISTER(EventUploadManager);

}  // namespace game
