#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// The engine's log. Lines go to the standard error stream and to every listener.
class Log {
public:
    enum class Kind { Error, Assert, Warning, Info, Exception, Fault };
    using Listener = std::function<void(const std::string& message, const std::string& stack, Kind kind)>;

    static void Info(std::string_view message) { Write(Kind::Info, message); }
    static void Warning(std::string_view message) { Write(Kind::Warning, message); }
    static void Error(std::string_view message) { Write(Kind::Error, message); }
    // A mistake of ours, such as a key that content lacks. The player's game goes on; a test or a script fails by it,
    // as by an exception. What may happen in normal play is an Error.
    static void Fault(std::string_view message) { Write(Kind::Fault, message); }
    static void Write(Kind kind, std::string_view message, std::string_view stack = {});

    static int AddListener(Listener listener);  // answers the number to remove it by
    static void RemoveListener(int number);

    static inline Kind quietest = Kind::Warning;  // what is still printed; listeners hear everything
};

}  // namespace engine
