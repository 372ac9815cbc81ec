#include "services/embedded/desktop/Desktop.h"

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <vector>

#include <SDL2/SDL.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/records/Files.h"

namespace services {

namespace fs = std::filesystem;
using engine::Files;

namespace {
// Called with a name for the folder, the time, the program and the folder. Closing the game's terminal doesn't end it.
constexpr const char* PLAN_TIMER = R"(
    trap '' HUP
    exec >/dev/null 2>&1
    systemctl --user stop "$0-*.timer"
    [ "$1" = 0 ] || systemd-run --user --collect --unit="$0-$$" --on-calendar="@$1" -- "$2" --remind "$3")";

pid_t planning = 0;

pid_t Start(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process = 0;
    return posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0 ? process : 0;
}

bool Await(pid_t process) {
    int result = 1;
    return process && waitpid(process, &result, 0) == process && result == 0;
}

// Each of these characters is written as what `escapes` has in its place.
std::string Escaped(const std::string& text, std::initializer_list<std::pair<char, const char*>> escapes) {
    std::string escaped;
    for (const char each : text) {
        const auto found = std::find_if(escapes.begin(), escapes.end(), [&](const auto& escape) { return escape.first == each; });
        found == escapes.end() ? escaped += each : escaped += found->second;
    }
    return escaped;
}

// In a desktop entry: a text, and in its command, which is read twice, a word.
std::string Line(const std::string& text) { return Escaped(text, {{'\\', R"(\\)"}, {'\n', R"(\n)"}, {'\r', R"(\r)"}, {'\t', R"(\t)"}}); }
std::string Word(const std::string& text) {
    return '"' + Line(Escaped(text, {{'\\', R"(\\)"}, {'"', R"(\")"}, {'`', R"(\`)"}, {'$', R"(\$)"}, {'%', "%%"}})) + '"';
}

std::string Home() {
    const char* home = std::getenv("HOME");
    return home && *home ? home : Files::DataFolder();
}

// The folder in which the player's programs keep their settings.
std::string Settings() {
    const char* named = std::getenv("XDG_CONFIG_HOME");
    return named && *named ? named : Home() + "/.config";
}

// Has the player switched it off in the desktop's settings?
bool IsOff(const std::string& entry) {
    return entry.find("\nHidden=true") != entry.npos || entry.find("\nX-GNOME-Autostart-enabled=false") != entry.npos;
}
}  // namespace

// Named in the player's language: XDG_PICTURES_DIR="$HOME/Bilder". One that lies at home itself means that there is none.
std::string Desktop::Pictures() {
    constexpr std::string_view NAME = "XDG_PICTURES_DIR=\"";
    if (const char* named = std::getenv("XDG_PICTURES_DIR"); named && *named) return named;
    std::ifstream file(Settings() + "/user-dirs.dirs");
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(NAME)) continue;
        std::string folder = line.substr(NAME.size(), line.rfind('"') - NAME.size());
        if (folder.starts_with("$HOME/")) folder.replace(0, 5, Home());
        if (std::error_code ignored; folder != Home() + "/" && fs::is_directory(folder, ignored)) return folder;
    }
    return Home() + "/Pictures";
}

bool Desktop::Open(const std::string& what) { return SDL_OpenURL(what.c_str()) == 0; }

bool Desktop::Notify(const std::string& title, const std::string& text) {
    return Await(Start({"busctl", "--user", "--quiet", "--", "call", "org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                        "org.freedesktop.Notifications", "Notify", "susssasa{sv}i", "A World Full of Trouble", "0",
                        engine::Content::Folder() + "/pictures/Icon.png", title, text, "0", "0", "-1"}));
}

void Desktop::WakeAt(std::int64_t seconds, const std::string& data) {
    if (program.empty()) return;
    const std::string folder = fs::weakly_canonical(data).string();
    const std::string name = "quillmere-" + std::to_string(std::hash<std::string>()(folder));
    const std::string entry = Settings() + "/autostart/" + name + ".desktop";  // desktops run what lies there after each log-in
    const std::string text = "[Desktop Entry]\nType=Application\nName=A World Full of Trouble\nExec=" + Word(program) + " --remind " +
                             Word(folder) + "\nTryExec=" + Line(program) + "\n";
    try {
        const std::string stored = Files::Exists(entry) ? Files::Read(entry) : "";
        if (!IsOff(stored) && seconds == 0) Files::Remove(entry);
        else if (!IsOff(stored) && stored != text) Files::Write(entry, text);
    } catch (const std::exception& problem) {  // then reminders end with the session
        engine::Log::Error(problem.what());
    }
    if (planning) kill(planning, SIGTERM);  // the newer one holds
    Await(planning);
    planning = Start({"sh", "-c", PLAN_TIMER, name, std::to_string(seconds), program, Escaped(folder, {{'$', "$$"}})});
}

void Desktop::AwaitPlan() { Await(std::exchange(planning, 0)); }

}  // namespace services
