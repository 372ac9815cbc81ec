// How long the game takes to begin, and a frame of its title scene: with a full save, and without drawing.
#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <filesystem>

#include "FullSave.h"
#include "engine/Engine.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"

using namespace game;

// Plays in a process of its own, as a player's start does: nothing is loaded or prepared yet.
static bool PlayInNewProcess(const std::string& lines) {
    const std::filesystem::path player = std::filesystem::read_symlink("/proc/self/exe").replace_filename("player");
    const std::string folder = Files::DataFolder();
    Files::Write(folder + "/start.txt", lines);
    return std::system(Format("'{0}' --data '{1}/start' --script '{1}/start.txt' > /dev/null 2>&1", player.string(), folder).c_str()) == 0;
}

static double ProcessorMillisecondsOfChildren() {
    rusage used{};
    getrusage(RUSAGE_CHILDREN, &used);
    const auto milliseconds = [](timeval time) { return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_usec) / 1e3; };
    return milliseconds(used.ru_utime) + milliseconds(used.ru_stime);
}

// Until the menu has taken a tap and the process has ended. Budgets: 1 s, and 300 ms of the processor.
static void StartToTitle(benchmark::State& state) {
    ToTitleWithEverything();
    const std::string save = ToJson(Save());
    World::Shutdown();
    const std::string file = Files::DataFolder() + "/FullSave.json";
    Files::Write(file, save);
    bool isShown = PlayInNewProcess("prepare " + file + "\ncall parts/ToTitle.txt\nhome\n");
    const double before = ProcessorMillisecondsOfChildren();
    for (auto _ : state) isShown = isShown && PlayInNewProcess("press WorldTab 60\n");
    state.counters["processorMs"] = {ProcessorMillisecondsOfChildren() - before, benchmark::Counter::kAvgIterations};
    if (!isShown) state.SkipWithError("the title didn't come");
}
BENCHMARK(StartToTitle)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// Budget: 0.3 ms.
static void TitleFrame(benchmark::State& state) {
    ToTitleWithEverything();
    for (auto _ : state) World::Frame();
    World::Shutdown();
}
BENCHMARK(TitleFrame)->Unit(benchmark::kMicrosecond)->Iterations(5000);
