#include "services/embedded/desktop/EmbeddedNotifications.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/records/Files.h"
#include "services/embedded/desktop/Desktop.h"

namespace services {

using engine::DateTime;
using engine::Files;
using engine::Log;
using engine::Value;

namespace {
std::string NotificationFile() { return Files::DataFolder() + "/notifications.json"; }
std::string ShownFile() { return Files::DataFolder() + "/notified"; }  // the time until which all have been shown

Value Written(const Notifications::Message& message, const std::string& channel) {
    return Value::Members{{"title", message.title}, {"text", message.text},           {"when", message.when.Milliseconds()},
                          {"channel", channel},     {"smallIcon", message.smallIcon}, {"largeIcon", message.largeIcon}};
}

EmbeddedNotifications* changed = nullptr;
const engine::FrameHook save(engine::Stage::FrameEnd, 0, [] {
    if (changed) changed->Save();
});
}  // namespace

EmbeddedNotifications::EmbeddedNotifications() {
    if (!Files::Exists(NotificationFile())) return;
    try {
        const Value stored = Value::Parse(Files::Read(NotificationFile()));
        last = static_cast<int>(stored["last"].Whole());
        if (stored["channels"].IsObject()) channels = stored["channels"];
        if (stored["messages"].IsObject())
            for (const auto& [id, message] : stored["messages"].Fields())
                if (message["when"].IsWhole()) messages.Set(id, message);
    } catch (const std::exception& error) {  // the game schedules them anew
        Log::Error(NotificationFile() + ": " + error.what());
    }
}

EmbeddedNotifications::~EmbeddedNotifications() {
    if (changed == this) Save();
}

void EmbeddedNotifications::RegisterChannel(const Channel& channel) {
    channels.Set(channel.id, Value::Members{{"name", channel.name}, {"description", channel.description}});
    changed = this;
}

int EmbeddedNotifications::Schedule(const Message& message, const std::string& channel) {
    Update(++last, message, channel);
    return last;
}

void EmbeddedNotifications::Update(int id, const Message& message, const std::string& channel) {
    if (!channels.Find(channel)) Log::Warning("notification: there is no channel " + channel);
    messages.Set(std::to_string(id), Written(message, channel));
    changed = this;
}

Notifications::Status EmbeddedNotifications::StatusOf(int id) {
    const Value* message = messages.Find(std::to_string(id));
    if (!message) return Status::Unknown;
    return DateTime::UtcNow().Milliseconds() < (*message)["when"].Whole() ? Status::Scheduled : Status::Delivered;
}

void EmbeddedNotifications::Cancel(int id) {
    if (messages.Remove(std::to_string(id))) changed = this;
}

void EmbeddedNotifications::CancelAll() {
    messages = Value::EmptyObject();
    changed = this;
}

void EmbeddedNotifications::Save() {
    changed = nullptr;
    try {
        Files::Write(NotificationFile(), Value(Value::Members{{"last", last}, {"channels", channels}, {"messages", messages}}).ToJson());
    } catch (const std::exception& error) {  // a full disk; the next change writes all of them
        Log::Error(std::string("notifications: ") + error.what());
    }
    PlanNext();
}

void EmbeddedNotifications::PlanNext() const {
    std::int64_t next = 0;
    for (const auto& [id, message] : messages.Fields()) {
        const std::int64_t when = message["when"].Whole();
        if (when > DateTime::UtcNow().Milliseconds() && (next == 0 || when < next)) next = when;
    }
    Desktop::WakeAt(next == 0 ? 0 : next / 1000 + 1, Files::DataFolder());
}

void EmbeddedNotifications::ShowDue() const {
    const std::int64_t now = DateTime::UtcNow().Milliseconds();
    std::int64_t shown = Files::Exists(ShownFile()) ? std::atoll(Files::Read(ShownFile()).c_str()) : 0;
    if (shown > now) shown = 0;  // the clock was wrong
    bool isNew = false;
    for (const auto& [id, message] : messages.Fields()) {
        const std::int64_t when = message["when"].Whole();
        if (shown < when && when <= now) isNew = Desktop::Notify(message["title"].Text(), message["text"].Text()) || isNew;
    }
    if (isNew) Files::Write(ShownFile(), std::to_string(now));
}

void ShowDueNotifications(const std::string& dataFolder) {
    if (!Files::Exists(dataFolder)) return Desktop::WakeAt(0, dataFolder);  // the player has removed it
    Files::SetDataFolder(dataFolder);
    EmbeddedNotifications().ShowDue();
    EmbeddedNotifications().PlanNext();  // the game may have changed them meanwhile
    Desktop::AwaitPlan();
}

}  // namespace services
