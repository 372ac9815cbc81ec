#include "player/script/sweep/Trial.h"

#include <filesystem>
#include <stdexcept>

#include <sys/wait.h>
#include <unistd.h>

#include "engine/Engine.h"
#include "engine/content/FaultWatch.h"
#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "engine/views/input/Finger.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "services/Accounts.h"
#include "services/Services.h"

namespace script {

using namespace engine;

std::string Fault::ToText() const {
    if (point < 0) return "no trouble";
    static const char* const ENDS[] = {"", "fails", "comes late", "takes effect unanswered", "is cut by a kill"};
    return "#" + std::to_string(point) + " " + what + " " + ENDS[static_cast<int>(kind)];
}

Deal Deal::From(const std::string& file) {
    Deal deal;
    deal.name = std::filesystem::path(file).stem().string();
    bool isMarked = false;
    for (const Line& line : Read(file)) {
        const std::string command = Words(line.text).Next("the command");
        if (isMarked && command == "restart") break;
        (isMarked ? deal.lines : deal.before).push_back(line);
        isMarked = isMarked || command == "mark";
        deal.hasAddress = deal.hasAddress || (!isMarked && line.text.find("emailInput") != std::string::npos);
    }
    if (!isMarked) throw std::runtime_error(file + " has no mark, after which the deal begins");
    return deal;
}

namespace {
// What a life hands over to the next one and to the trial, however it ends.
struct Report {
    std::int64_t clock = 0;
    Value points = Value::EmptyArray(), steps = Value::EmptyArray(), flaws = Value::EmptyArray();
    Value save;
    Worth beside;
    bool isPaid = false;

    void Describe(Fields& f) { FIELDS(clock, points, steps, flaws, save, beside, isPaid); }
};
Report report;
std::string reportFile;

[[noreturn]] void EndLife() {
    Trouble::decide = nullptr;
    report.clock = DateTime::UtcNow().Milliseconds();
    Files::Write(reportFile, ToJson(report));
    _exit(0);
}

Value LiveSave() { return game::PlayerSaveDataManager::data ? ToValue(game::Save()) : Value(); }

// Plays in a process of its own, which ends without a word to the game.
Report Live(const std::function<void()>& play) {
    constexpr unsigned LONGEST = 600;  // seconds of real time
    Files::Remove(reportFile);
    const pid_t child = fork();
    if (child < 0) throw std::runtime_error("no process can be started");
    if (child == 0) {
        alarm(LONGEST);
        Log::quietest = Log::Kind::Fault;  // requests that fail are what this is about
        std::optional<FaultWatch> watch([](const std::string& fault) { report.flaws.Items().push_back("logged: " + fault); });
        try {
            play();
        } catch (const std::exception& error) {
            report.flaws.Items().push_back(error.what());
        }
        report.save = LiveSave();
        if (const auto account = services::Get().accounts->Current()) report.beside = WorthBeside(account->id);
        EndLife();
    }
    int status = 0;
    waitpid(child, &status, 0);
    Report ended;
    if (Files::Exists(reportFile)) FromJson(Files::Read(reportFile), ended);
    if (WIFSIGNALED(status)) ended.flaws.Items().push_back("the game crashed with signal " + std::to_string(WTERMSIG(status)));
    if (ended.clock != 0) DateTime::SetClock(DateTime::FromMilliseconds(ended.clock + 1000));
    return ended;
}

void WatchForTrouble(const Fault& fault) {
    Trouble::kill = &EndLife;
    Trouble::decide = [fault](Trouble::Place place, std::string_view what) {
        const int point = static_cast<int>(report.points.Size());
        report.points.Items().push_back(
            Value::Array{static_cast<int>(place),
                         place == Trouble::Place::File ? "file " + std::filesystem::path(what).filename().string() : std::string(what)});
        const Trouble::Kind kind = point == fault.point ? fault.kind : Trouble::Kind::None;
        const bool isStored = kind != Trouble::Kind::Failed && kind != Trouble::Kind::Killed;
        if (isStored && what.ends_with("purchases.json")) report.isPaid = true;  // the store's own book
        return kind;
    };
}

void PlayDeal(const Deal& deal, const Fault& fault, bool playsDeal) {
    Obey(deal.before);
    WatchForTrouble(fault);
    if (!playsDeal) return;
    Worth before = WorthOf(LiveSave());
    for (const Line& line : deal.lines) {
        try {
            Obey(std::vector{line});
        } catch (const std::exception& error) {
            if (fault.point < 0) throw;
            break;  // the fault makes this step impossible
        }
        if (!services::Get().accounts->Current()) continue;  // after a log-out the game holds nobody's save
        const Worth now = WorthOf(LiveSave());
        if (const Worth change = Difference(now, before); !change.empty()) {
            Value step = Value::EmptyObject();
            for (const auto& [field, amount] : change) step.Set(field, amount);
            report.steps.Items().push_back(step);
        }
        before = now;
    }
    World::Run(fault.point < 0 ? 1 : 5);
}

void LogIn(const std::string& button) {
    Obey("press " + button + " 20");
    Obey(Read(FileNamed("parts/SendAddress.txt")));
}

// Starts the game, closes what comes, and waits for what is made up.
void StartCalmly(const Deal& deal, bool isNewDevice) {
    constexpr double PATIENCE = 60, MAKING_UP = 40;  // seconds
    CurrentSession().file.clear();
    Obey("run 1");
    if (isNewDevice) LogIn("LogInButton");
    for (const double end = Time::real + PATIENCE; !Object::FindAnywhere("TitleViewMenuManager") && Time::real < end; World::Run(1)) {
        if (deal.hasAddress && Finger::CanPress("LogInButton")) LogIn("LogInButton");
        else if (deal.hasAddress && Finger::CanPress("LogInAgainButton")) LogIn("LogInAgainButton");
        else
            for (const char* wayOn : {"OnlineButton", "StartButton", "CloseCardButton", "BackToTitleButtonObj", "continueButtonGO"})
                if (Finger::CanPress(wayOn)) Finger::Press(wayOn);
    }
    Obey("until TitleViewMenuManager 1");
    Obey("run 3");
    if (Finger::CanPress("SkipButton")) Finger::Press("SkipButton");  // a lesson
    Obey("home");
    World::Run(MAKING_UP);
    Obey("home");
}

void AddFlaws(Outcome& outcome, const Report& life, const std::string& when) {
    for (const Value& flaw : life.flaws.Items()) outcome.flaws.push_back(when + ": " + flaw.Text());
}
}  // namespace

Outcome Try(const Deal& deal, const Fault& fault, bool playsDeal, bool usesOtherDevice) {
    static const DateTime began = DateTime::UtcNow();
    DateTime::SetClock(began);  // the trials before may have slept, and a long sweep goes on after midnight
    std::string folder = (std::filesystem::temp_directory_path() / "sweep-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw std::runtime_error("no folder can be made");
    reportFile = folder + "/report.json";
    Files::SetDataFolder(folder + "/phone");
    services::SetServerFolder(folder + "/server");

    Outcome outcome;
    const Report first = Live([&] { PlayDeal(deal, fault, playsDeal); });
    AddFlaws(outcome, first, "during the deal");
    outcome.isPaid = first.isPaid;
    for (std::size_t i = 0; i < first.points.Size(); ++i) {
        const Value& point = first.points[i];
        outcome.points.push_back(
            {static_cast<int>(i), static_cast<Trouble::Place>(point[0].Whole()), Trouble::Kind::None, point[1].Text()});
    }
    for (const Value& step : first.steps.Items()) {
        Worth change;
        for (const auto& [field, amount] : step.Fields()) change[field] = amount.Whole();
        outcome.steps.push_back(change);
    }
    if (usesOtherDevice) {
        Files::SetDataFolder(folder + "/tablet");
        const Report tablet = Live([&] { StartCalmly(deal, /*isNewDevice=*/true); });
        AddFlaws(outcome, tablet, "on the other device");
        outcome.onOtherDevice = WorthOf(tablet.save);
        Files::SetDataFolder(folder + "/phone");
    }
    const Report last = Live([&] { StartCalmly(deal, /*isNewDevice=*/false); });
    AddFlaws(outcome, last, "at the calm start");
    outcome.left = WorthOf(last.save);
    outcome.beside = last.beside;
    Files::Remove(folder);
    return outcome;
}

}  // namespace script
