#include "services/online/OnlineDatabase.h"

#include "engine/core/World.h"
#include "engine/text/SteadyClock.h"
#include "services/Device.h"
#include "services/Secrets.h"
#include "services/online/Line.h"
#include "services/online/Way.h"

namespace services {

using engine::Value;

namespace {
Snapshot Found(const std::string& path, Value value) { return {path.substr(path.rfind('/') + 1), std::move(value)}; }

// `value` may be a whole save, which a list in braces would copy.
Request ToStore(const char* name, const std::string& path, const char* member, Value value) {
    Value arguments = Value::Members{{"path", path}};
    arguments.Set(member, std::move(value));
    return Request(name, std::move(arguments));
}
}  // namespace

void OnlineDatabase::Read(std::string path, Reply<Snapshot> reply) {
    Line::Ask<Snapshot>("Read " + path, std::move(reply),
                        [path, read = Request("Read", Value::Members{{"path", path}})]() mutable { return Found(path, read()); });
}

void OnlineDatabase::Write(std::string path, Value value, Reply<> reply) {
    Line::Ask("Write " + path, std::move(reply), ToStore("Write", path, "value", std::move(value)));
}

void OnlineDatabase::Update(std::string path, Value::Members values, Reply<> reply) {
    Line::Ask("Update " + path, std::move(reply), ToStore("Update", path, "values", std::move(values)));
}

// Where somebody else's change has come between, the server answers that, and it begins anew.
void OnlineDatabase::Transact(std::string path, Change change, Reply<Snapshot> reply) {
    const auto work = [path, change = std::move(change), request = Request("Transact", Value::Members{{"path", path}})]() mutable {
        for (;;) {
            const Value answer = request();
            if (const Value* stored = answer.Find("stored")) return Found(path, *stored);
            const std::optional<Value> next = change(answer["now"]);
            if (!next) throw Refused(CANCELLED, "given up");
            request.arguments = Value::Members{{"path", path}, {"before", answer["now"]}, {"value", *next}};
        }
    };
    Line::Ask<Snapshot>("Transact " + path, std::move(reply), work);
}

int OnlineDatabase::Listen(std::string path, Reply<Snapshot> listener) {
    listeners.push_back({++lastNumber, std::move(path), std::move(listener)});
    return lastNumber;
}

void OnlineDatabase::StopListening(int number) {
    for (Listener& listener : listeners)
        if (listener.number == number) listener.stopped = true;
}

void OnlineDatabase::TellListeners() {
    std::erase_if(listeners, [](const Listener& listener) { return listener.stopped || !listener.reply.IsAwaited(); });
    if (listeners.empty() || !Device::hasNetwork) return;
    const int newest = lastNumber;  // listeners may add others
    for (Listener& listener : listeners)
        if (listener.number <= newest && !listener.stopped) Tell(listener);
}

void OnlineDatabase::Tell(Listener& listener) {
    try {
        if (!listener.read) {
            const std::int64_t state = Way::Get().State();
            if (std::exchange(listener.state, state) == state) return;
            listener.read = Request("Read", Value::Members{{"path", listener.path}});
        }
        Value value = (*listener.read)();
        listener.read.reset();
        std::string json = value.ToJson();
        if (json == listener.value) return;
        listener.value = std::move(json);
        engine::World::Try("Listen " + listener.path, [&] { listener.reply({}, Found(listener.path, std::move(value))); });
    } catch (const Refused& refused) {
        listener.stopped = true;  // told once more, then never again
        engine::World::Try("Listen " + listener.path, [&] { listener.reply(Answer::Failed(refused.code, refused.what()), {}); });
    } catch (const Busy&) {           // it goes on in the next frame
    } catch (const Way::NoAnswer&) {  // and here once the server is heard of again
        listener.read.reset();
    } catch (...) {  // and here with the next change
        listener.read.reset();
        throw;
    }
}

// The time in front, so that they sort; the rest makes them unique.
std::string OnlineDatabase::NewKey() {
    static constexpr char LETTERS[] =
        "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";  // 64, in the order of their bytes
    static std::int64_t last = 0;
    last = std::max(last + 1, engine::SteadyClock::Now().Milliseconds() * 64);  // up to 64 keys a millisecond stay true to the clock
    std::string key(9, ' ');
    std::int64_t rest = last;
    for (int i = 8; i >= 0; --i, rest /= 64) key[static_cast<std::size_t>(i)] = LETTERS[rest % 64];
    return key + RandomText(11);
}

}  // namespace services
