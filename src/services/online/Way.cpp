#include "services/online/Way.h"

#include "engine/core/World.h"
#include "engine/text/SteadyClock.h"
#include "services/Answer.h"
#include "services/Device.h"
#include "services/Secrets.h"

namespace services {

using engine::Value;

namespace {
std::unique_ptr<Way> way;
std::string game = RandomText(8);

const engine::FrameHook send(engine::Stage::FrameEnd, 0, [] {
    if (way) way->Send();
});
const engine::FrameHook end(engine::Stage::Shutdown, 10, [] {
    way = nullptr;
    Session::token.clear();
    game = RandomText(8);
});
}  // namespace

Way& Way::Get() {
    if (!way) way = address.empty() ? ToOwnServer() : ToFarServer(address);
    return *way;
}

Request::Request(std::string name, Value arguments)
    : asker{Session::token, Device::Id(), game}, name(std::move(name)), arguments(std::move(arguments)) {
    // Far away, it needn't wait until those before it are answered.
    if (!Way::address.empty() && !engine::SteadyClock::IsSimulated()) Ask();
}

void Request::Ask() {
    if (!answer) answer = std::make_shared<std::future<Value>>(Way::Get().Ask(*this));
}

Value Request::operator()(bool waits) {
    waits = waits || engine::SteadyClock::IsSimulated();
    Ask();
    if (waits || engine::World::quitting) Way::Get().Send();
    if (waits) answer->wait();
    if (engine::World::quitting) {
        static const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);  // of all: the next start waits for it
        if (answer->wait_until(end) != std::future_status::ready) throw Refused(CANCELLED, "the game has ended");
    }
    if (answer->wait_for(std::chrono::seconds(0)) != std::future_status::ready) throw Awaited(IsOfFile());
    return std::exchange(answer, nullptr)->get();
}

}  // namespace services
