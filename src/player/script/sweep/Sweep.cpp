#include "player/script/sweep/Sweep.h"

#include <filesystem>
#include <map>
#include <set>

#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Random.h"
#include "player/script/sweep/Trial.h"

namespace script {

using engine::Random;
using engine::Trouble;

namespace {
using Kind = Trouble::Kind;
using Place = Trouble::Place;

struct Measured {
    Deal deal;
    Worth untouched;  // after a calm start without the deal
    Worth done;       // after one with it
    Worth besideUntouched, besideDone;
    std::set<Worth> allowed;  // every way in which each step is done or not
    std::vector<Fault> faults;
};

std::set<Worth> EveryOutcome(const Worth& untouched, const std::vector<Worth>& steps) {
    constexpr std::size_t MOST_STEPS = 10;
    if (steps.size() > MOST_STEPS) throw std::runtime_error("a deal has " + std::to_string(MOST_STEPS) + " steps at most");
    std::set<Worth> outcomes{untouched};
    for (const Worth& step : steps)
        for (const Worth& outcome : std::set<Worth>(outcomes)) outcomes.insert(Sum(outcome, step));
    return outcomes;
}

Measured Measure(const std::string& file) {
    Measured measured{Deal::From(file)};
    const Outcome without = Try(measured.deal, {}, /*playsDeal=*/false, /*usesOtherDevice=*/false);
    const Outcome with = Try(measured.deal, {}, /*playsDeal=*/true, /*usesOtherDevice=*/false);
    for (const Outcome* outcome : {&without, &with})
        if (!outcome->flaws.empty()) throw std::runtime_error(file + " fails without trouble: " + outcome->flaws.front());
    measured.untouched = without.left;
    measured.done = with.left;
    measured.besideUntouched = without.beside;
    measured.besideDone = with.beside;
    measured.allowed = EveryOutcome(without.left, with.steps);
    measured.allowed.insert(with.left);
    for (Fault fault : with.points)
        for (const Kind kind : {Kind::Failed, Kind::Late, Kind::Unanswered, Kind::Killed}) {
            if (fault.place == Place::Load && kind == Kind::Unanswered) continue;
            if (fault.place == Place::File && kind == Kind::Late) continue;
            fault.kind = kind;
            measured.faults.push_back(fault);
        }
    return measured;
}

// What is wrong with an outcome; empty: nothing.
std::vector<std::string> Findings(const Measured& measured, const Outcome& outcome) {
    std::vector<std::string> findings = outcome.flaws;
    const auto compare = [&](const Worth& left, const std::string& where) {
        if (outcome.isPaid ? left != measured.done : !measured.allowed.contains(left))
            findings.push_back(where + " the player has " + ToText(Difference(left, measured.untouched)) + "; whole is " +
                               ToText(Difference(measured.done, measured.untouched)) +
                               (outcome.isPaid ? ", which is paid" : " or nothing"));
    };
    if (!outcome.onOtherDevice.empty() && !measured.allowed.contains(outcome.onOtherDevice))
        findings.push_back("on the other device the player has " + ToText(Difference(outcome.onOtherDevice, measured.untouched)));
    compare(outcome.left, "in the end");

    // What lies beside the save came with it, or neither did.
    const bool isDone = outcome.left == measured.done, isUntouched = outcome.left == measured.untouched;
    const bool mayBeDone = isDone || !isUntouched, mayBeUntouched = !outcome.isPaid && (isUntouched || !isDone);
    if (!(mayBeDone && outcome.beside == measured.besideDone) && !(mayBeUntouched && outcome.beside == measured.besideUntouched))
        findings.push_back("beside the save the player has " + ToText(Difference(outcome.beside, measured.besideUntouched)) + " of " +
                           ToText(Difference(measured.besideDone, measured.besideUntouched)) + ", and in it " +
                           ToText(Difference(outcome.left, measured.untouched)));
    return findings;
}

// The processors that this process may use: `taskset` leaves it some of them.
std::size_t Processors() {
    cpu_set_t usable;
    CPU_ZERO(&usable);
    return sched_getaffinity(0, sizeof usable, &usable) == 0 ? static_cast<std::size_t>(CPU_COUNT(&usable)) : 1;
}

// Runs the jobs in as many processes as there are processors. Answers how many ended with an error.
int InParallel(const std::vector<std::function<bool()>>& jobs) {
    const std::size_t most = Processors();
    std::size_t running = 0;
    int bad = 0;
    const auto await = [&] {
        int status = 0;
        wait(&status);
        --running;
        bad += status != 0;
    };
    for (const auto& job : jobs) {
        if (running == most) await();
        const pid_t child = fork();
        if (child < 0) throw std::runtime_error("no process can be started");
        if (child == 0) _exit(job() ? 0 : 1);
        ++running;
    }
    while (running > 0) await();
    return bad;
}

std::vector<std::string> FilesAt(const std::string& where) {
    if (!std::filesystem::is_directory(where)) return {where};
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(where))
        if (entry.path().extension() == ".txt") files.push_back(entry.path().string());
    std::sort(files.begin(), files.end());
    return files;
}

template <class T> void KeepSome(std::vector<T>& of, std::size_t count, Random& chance) {
    while (of.size() > count) of.erase(of.begin() + chance.NextWhole(0, static_cast<int>(of.size())));
}
}  // namespace

int Sweep(const std::string& where, int sample, std::uint64_t seed) {
    constexpr std::size_t SAMPLED_FILES = 3;
    Random chance(seed);
    std::vector<std::string> files = FilesAt(where);
    if (sample > 0) KeepSome(files, SAMPLED_FILES, chance);
    std::vector<std::function<bool()>> jobs;
    for (const std::string& file : files) {
        auto measured = std::make_shared<Measured>(Measure(file));
        Print(measured->deal.name + ": " + std::to_string(measured->faults.size()) + " faults; the deal is " +
              ToText(Difference(measured->done, measured->untouched)) + "; beside the save " +
              ToText(Difference(measured->besideDone, measured->besideUntouched)));
        for (const Fault& fault : measured->faults)
            for (const bool usesOtherDevice : {false, true}) {
                if (usesOtherDevice && !measured->deal.hasAddress) continue;
                jobs.push_back([measured, fault, usesOtherDevice] {
                    const std::vector<std::string> findings = Findings(*measured, Try(measured->deal, fault, true, usesOtherDevice));
                    for (const std::string& finding : findings) Print(measured->deal.name + ": " + fault.ToText() + ": " + finding);
                    return findings.empty();
                });
            }
    }
    if (sample > 0) KeepSome(jobs, static_cast<std::size_t>(sample), chance);
    const int bad = InParallel(jobs);
    Print(std::to_string(jobs.size()) + " faults tried, " + std::to_string(bad) + " with findings");
    return bad == 0 ? 0 : 1;
}

}  // namespace script
