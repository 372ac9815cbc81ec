#include "services/online/Way.h"

#include "engine/core/World.h"
#include "engine/text/SteadyClock.h"
#include "services/Device.h"
#include "services/Secrets.h"

namespace services {

using engine::Value;

namespace {
std::unique_ptr<Way> way;
std::string game = RandomText(8);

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
    if (!answer) answer = std::make_shared<std::future<Value>>(Way::Get().Ask(asker, name, arguments));
}

Value Request::operator()(bool waits) {
    waits = waits || engine::SteadyClock::IsSimulated() || engine::World::quitting;
    Ask();
    const auto isThere = [this] { return answer->wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
    for (int times = waits ? 100 : 1; times > 0 && !isThere(); --times) Way::Get().Hear(waits ? 0.1 : 0);
    if (!isThere()) throw Busy();
    return std::exchange(answer, nullptr)->get();
}

}  // namespace services
