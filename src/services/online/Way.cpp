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
    Ask();
    if (waits || engine::SteadyClock::IsSimulated() || (engine::World::quitting && name != "GetFile")) {
        Way::Get().Send();
        answer->wait();
    }
    if (answer->wait_for(std::chrono::seconds(0)) == std::future_status::ready) return std::exchange(answer, nullptr)->get();
    if (engine::World::quitting) throw Refused(CANCELLED, "the game has ended");  // a film might take minutes
    throw Awaited(IsOfFile());
}

}  // namespace services
