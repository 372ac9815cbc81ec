#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/records/Value.h"

// Plays the game as a finger would, by one command a line; docs/script.md lists them.
namespace script {

// The words of a line; one with blanks stands in quotes. What is missing or no number throws.
class Words {
public:
    explicit Words(std::string line);

    bool Empty() const { return rest.empty(); }
    std::string Next(const char* what);
    float Number(const char* what);
    std::string Text();  // all that is left, with its blanks

private:
    void Skip();

    std::string rest;
};

// Adds a command. It throws a std::runtime_error that says why when it can't be done.
//     static const Command key("key", [](Words& words) { Finger::Key(words.Next("the key")); });
struct Command {
    // Most commands need the game: the first of them starts it. The others may set the stage before that.
    enum class Needs { Game, Nothing };

    Command(const std::string& name, std::function<void(Words&)> obey, Needs needs = Needs::Game);
};

struct Line {
    std::string place;  // "file:number"
    std::string text;
};

// What the commands share. Only `marked` outlives a restart.
struct Session {
    std::string scene = "StartLoadingScene";  // that the game starts with
    std::string folder;                       // where a file is looked for that isn't beside the script that names it
    std::string file;                         // of the line that is being obeyed
    engine::Value marked;                     // the save as it was at `mark`
};
Session& CurrentSession();

// The lines of a file without its comments, with those of the files that it calls in their place.
std::vector<Line> Read(const std::string& file);
// The file that the line being obeyed means by a name.
std::string FileNamed(const std::string& name);
// Obeys one line, of a file or of a test. Throws a std::runtime_error that says why it can't.
void Obey(const std::string& line);
// Obeys lines up to their end or a `quit`. Throws at the first that can't be done or during which a fault is logged.
void Obey(const std::vector<Line>& lines);
bool HasStarted();  // the game
bool HasFaulted();  // a fault was logged, which ends the file after this line

// Plays a whole file, restarts included. Answers the exit code: 0, or 1 after an error that names the line.
int Play(const std::string& file);

void Print(const std::string& text);

}  // namespace script
