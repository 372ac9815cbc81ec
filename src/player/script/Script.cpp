#include "player/script/Script.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/content/FaultWatch.h"
#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "engine/text/Texts.h"

namespace script {

using namespace engine;

// --- Words ---

Words::Words(std::string line) : rest(std::move(line)) { Skip(); }

std::string Words::Next(const char* what) {
    if (rest.empty()) throw std::runtime_error(std::string(what) + " is missing");
    const bool quoted = rest.front() == '"';
    const std::size_t end = rest.find(quoted ? '"' : ' ', quoted ? 1 : 0);
    if (quoted && end == std::string::npos) throw std::runtime_error("a quote is left open");
    const std::string word = rest.substr(quoted ? 1 : 0, end == std::string::npos ? end : end - (quoted ? 1 : 0));
    rest.erase(0, end == std::string::npos ? end : end + (quoted ? 1 : 0));
    Skip();
    return word;
}

float Words::Number(const char* what) {
    const std::string word = Next(what);
    if (const std::optional<float> number = ParseFloat(word); number && std::isfinite(*number)) return *number;
    throw std::runtime_error(std::string(what) + " is no number: " + word);
}

std::string Words::Text() {
    if (!rest.empty() && rest.front() == '"' && rest.find('"', 1) == rest.size() - 1) return Next("the text");
    return std::exchange(rest, {});
}

void Words::Skip() {
    rest.erase(0, rest.find_first_not_of(" \t"));
    rest.erase(rest.find_last_not_of(" \t\r") + 1);
}

// --- Commands ---

namespace {
constexpr int DEEPEST_CALL = 16;

struct Known {
    std::function<void(Words&)> obey;
    Command::Needs needs;
};
std::map<std::string, Known>& KnownCommands() {
    static std::map<std::string, Known> commands;  // filled before main() begins
    return commands;
}

bool started = false;
const FrameHook forgetSession(Stage::Shutdown, 0, [] {
    started = false;
    CurrentSession() = {};
});

std::optional<FaultWatch> watch;  // while a file is played; a test has its own
std::string firstFault;

bool Is(const Line& line, const char* command) { return Words(line.text).Next("the command") == command; }

void ReadInto(std::vector<Line>& lines, const std::string& file, int depth) {
    std::ifstream script(file);
    if (!script) throw std::runtime_error(file + " can't be read");
    if (depth > DEEPEST_CALL) throw std::runtime_error(file + " calls itself");
    std::string text;
    for (int number = 1; std::getline(script, text); ++number) {
        Words words(text);
        if (words.Empty() || text[text.find_first_not_of(" \t")] == '#') continue;
        CurrentSession().file = file;
        if (words.Next("the command") == "call") ReadInto(lines, FileNamed(words.Text()), depth + 1);
        else lines.push_back({file + ":" + std::to_string(number), text});
    }
    if (script.bad()) throw std::runtime_error(file + " can't be read");  // a folder
}

const Command callFile("call", [](Words& words) { Obey(Read(FileNamed(words.Text()))); }, Command::Needs::Nothing);
const Command restart(
    "restart", [](Words&) { throw std::runtime_error("a test can't end its own process: make this a playthrough"); },
    Command::Needs::Nothing);
const Command expectLog(
    "expect-log",
    [](Words& words) {
        if (!watch) throw std::runtime_error("a test says ExpectLog instead");
        watch->Expect(words.Text());
    },
    Command::Needs::Nothing);
}  // namespace

Command::Command(const std::string& name, std::function<void(Words&)> obey, Needs needs) {
    KnownCommands()[name] = {std::move(obey), needs};
}

Session& CurrentSession() {
    static Session session;
    return session;
}

bool HasStarted() { return started; }
bool HasFaulted() { return !firstFault.empty(); }

void Print(const std::string& text) {
    std::puts(text.c_str());
    std::fflush(stdout);
}

std::string FileNamed(const std::string& name) {
    const Session& session = CurrentSession();
    const std::string beside = (std::filesystem::path(session.file).parent_path() / name).string();
    return Files::Exists(beside) || session.folder.empty() ? beside : session.folder + "/" + name;
}

std::vector<Line> Read(const std::string& file) {
    std::vector<Line> lines;
    ReadInto(lines, file, 0);
    return lines;
}

void Obey(const std::string& line) {
    Words words(line);
    const std::string name = words.Next("the command");
    const auto command = KnownCommands().find(name);
    if (command == KnownCommands().end()) throw std::runtime_error("there is no such command");
    if (World::quitting && name != "quit") throw std::runtime_error("the game has ended");
    if (command->second.needs == Command::Needs::Game && !std::exchange(started, true)) Scene::Load(CurrentSession().scene);
    command->second.obey(words);
    if (!words.Empty()) throw std::runtime_error("too many words");
}

void Obey(const std::vector<Line>& lines) {
    for (const Line& line : lines) {
        CurrentSession().file = line.place.substr(0, line.place.rfind(':'));
        std::string problem;
        try {
            Obey(line.text);
        } catch (const std::exception& error) {
            problem = error.what();
        }
        if (!firstFault.empty()) problem = "a fault was logged: " + firstFault;  // the likelier cause
        if (!problem.empty()) throw std::runtime_error(line.place + ": " + line.text + ": " + problem);
        if (Is(line, "quit")) return;
    }
}

// --- Lives: from the start of the process to a `restart` or the end ---

namespace {
bool PlayLife(const std::vector<Line>& lines, bool isLast) {
    watch.emplace([](const std::string& fault) {
        if (firstFault.empty()) firstFault = fault;
    });
    try {
        Obey(lines);
        if (isLast) {
            if (!World::quitting) World::Quit();
            World::Frame();
        }
        if (!firstFault.empty()) throw std::runtime_error("a fault was logged at the end: " + firstFault);
        if (!watch->Unmet().empty()) throw std::runtime_error("expected, and not logged: " + watch->Unmet().front());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return false;
    }
    return true;
}

// Plays in a process of its own, which ends without a word to the game. The clock and the mark go on from there.
bool PlayUntilKilled(const std::vector<Line>& lines) {
    const std::string handOver = Files::DataFolder() + "/script.json";
    const pid_t child = fork();
    if (child == 0) {
        if (!PlayLife(lines, /*isLast=*/false)) _exit(1);
        Files::Write(handOver, Value(Value::Array{DateTime::UtcNow().Milliseconds(), CurrentSession().marked}).ToJson());
        _exit(0);
    }
    int status = 0;
    if (child < 0 || waitpid(child, &status, 0) != child) throw std::runtime_error("no process can be started");
    if (WIFSIGNALED(status)) throw std::runtime_error("the game crashed before " + lines.back().place);
    if (status != 0) return false;
    const Value left = Value::Parse(Files::Read(handOver));
    Files::Remove(handOver);
    DateTime::SetClock(DateTime::FromMilliseconds(left.Items()[0].Whole()));
    CurrentSession().marked = left.Items()[1];
    return true;
}
}  // namespace

int Play(const std::string& file) {
    std::vector<Line> life;
    for (const Line& line : Read(file)) {
        if (!Is(line, "restart")) life.push_back(line);
        else if (!life.empty() && !PlayUntilKilled(std::exchange(life, {}))) return 1;
        if (Is(line, "quit")) break;
    }
    const bool isGood = PlayLife(life, /*isLast=*/true);
    watch.reset();
    return isGood ? 0 : 1;
}

}  // namespace script
