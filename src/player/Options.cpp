#include "Options.h"

#include <charconv>
#include <stdexcept>

namespace {
template <class T> T Number(const std::string& text) {
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) throw std::runtime_error("\"" + text + "\" is no number");
    return value;
}
}  // namespace

const char* Options::Help() {
    return R"(Plays the game in a window. Touch, mouse, keyboard and gamepad work.

  --script FILE      plays by the commands of a file, without a window
  --sweep FILE       repeats a playthrough, or all of a folder, with each fault that could meet it; see docs/script.md
  --sample NUMBER    tries only so many of them
  --headless         runs without a window until it ends by itself
  --data FOLDER      keeps the save there
  --server FOLDER    keeps what is online there; several games of yours on this machine may share it
  --server ADDRESS   plays with all who use that server: https://HOST:PORT/#…, as it prints when it starts
  --mail-code CODE [NEW-PASSWORD]   does what a mail in the server's outbox asks for, and ends
  --remind FOLDER    shows the reminders that are due for the save there, and ends; the desktop calls it
  --make-operator E-MAIL   gives that account on the server the operators' right, and ends
  --settings FILE    for the operators' tools; see docs/operating.md
  --content FOLDER   takes templates, tables, texts and pictures from there
  --trace            prints every line of the log, not only warnings and faults
  --seed NUMBER      makes chance repeat itself
  --clock TIME       starts the device's clock there without a window: 2025-09-10T12:00:00
  --scene NAME       starts in another scene; without --data on a save that isn't kept
  --picture FILE     takes a picture (.png or .jpg) and ends
  --after SECONDS    of play before the picture; 3 without it
  --model NAME       the picture shows a model from all sides instead
  --size 540x960     of the window, also a script's, or of the picture, in pixels
)";
}

Options Options::Read(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        const auto value = [&]() -> std::string {
            if (i + 1 >= count) throw std::runtime_error(name + " needs a value");
            return arguments[++i];
        };
        if (name == "--help" || name == "-h") options.help = true;
        else if (name == "--headless") options.headless = true;
        else if (name == "--trace") options.trace = true;
        else if (name == "--script") options.script = value();
        else if (name == "--sweep") options.sweep = value();
        else if (name == "--sample") options.sample = Number<int>(value());
        else if (name == "--data") options.data = value();
        else if (name == "--server") options.server = value();
        else if (name == "--remind") options.remind = value();
        else if (name == "--make-operator") options.newOperator = value();
        else if (name == "--settings") options.settings = value();
        else if (name == "--mail-code") {
            options.mailCode = value();
            if (i + 1 < count && !std::string(arguments[i + 1]).starts_with("--")) options.newPassword = value();
        } else if (name == "--content") options.content = value();
        else if (name == "--clock") options.clock = value();
        else if (name == "--seed") options.seed = Number<std::uint64_t>(value());
        else if (name == "--scene") {
            options.scene = value();
            options.isSceneNamed = true;
        } else if (name == "--picture") options.picture = value();
        else if (name == "--model") options.model = value();
        else if (name == "--after") options.after = Number<double>(value());
        else if (name == "--size") {
            const std::string size = value();
            const std::size_t cross = size.find('x');
            if (cross == std::string::npos) throw std::runtime_error("a size is written as 540x960");
            options.width = Number<int>(size.substr(0, cross));
            options.height = Number<int>(size.substr(cross + 1));
            options.isSizeNamed = true;
            if (options.width < 1 || options.height < 1 || options.width > 8192 || options.height > 8192)
                throw std::runtime_error("a size is 1x1 to 8192x8192");
        } else throw std::runtime_error(name + " is unknown; --help lists what there is");
    }
    return options;
}
