#include "engine/core/Log.h"

#include <cstdio>
#include <vector>

namespace engine {

namespace {
struct Entry {
    int number;
    Log::Listener listener;
};
std::vector<Entry>& Listeners() {
    static std::vector<Entry> listeners;
    return listeners;
}
int lastListener = 0;
bool telling = false;

const char* Mark(Log::Kind kind) {
    switch (kind) {
        case Log::Kind::Error: return "error: ";
        case Log::Kind::Assert: return "assertion: ";
        case Log::Kind::Warning: return "warning: ";
        case Log::Kind::Exception: return "exception: ";
        case Log::Kind::Fault: return "fault: ";
        case Log::Kind::Info: break;
    }
    return "";
}

// From the gravest to the least.
int Weight(Log::Kind kind) {
    switch (kind) {
        case Log::Kind::Info: return 2;
        case Log::Kind::Warning: return 1;
        default: return 0;
    }
}
}  // namespace

void Log::Write(Kind kind, std::string_view message, std::string_view stack) {
    if (Weight(kind) <= Weight(quietest)) std::fprintf(stderr, "%s%.*s\n", Mark(kind), static_cast<int>(message.size()), message.data());
    if (telling) return;  // a listener that logs is not told of its own line
    telling = true;
    const std::vector<Entry> now = Listeners();
    for (const Entry& entry : now) {
        try {
            entry.listener(std::string(message), std::string(stack), kind);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "a log listener failed: %s\n", error.what());
        }
    }
    telling = false;
}

int Log::AddListener(Listener listener) {
    Listeners().push_back({++lastListener, std::move(listener)});
    return lastListener;
}

void Log::RemoveListener(int number) {
    std::erase_if(Listeners(), [number](const Entry& entry) { return entry.number == number; });
}

}  // namespace engine
