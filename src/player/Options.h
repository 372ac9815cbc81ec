#pragma once

#include <cstdint>
#include <optional>
#include <string>

// What the command line asks for.
struct Options {
    std::string scene = "StartLoadingScene";
    bool isSceneNamed = false;          // such a run leaves the player's own save alone
    std::string data;                   // folder of the save; empty: the player's own, for scripts, pictures and named scenes a passing one
    std::string server;                 // folder of what is online, or a server's address; empty: within the data folder
    std::string content;                // folder; empty: beside the program or where it was built
    std::string mailCode;               // from a mail of the embedded accounts; does what it says, and ends
    std::string newPassword;            // for it; empty: it is asked for
    std::string remind;                 // data folder whose reminders are due; shows them, and ends
    std::string newOperator;            // e-mail address; makes its account an operator, and ends
    std::string settings;               // file of the operators' tools
    std::string script;                 // file of commands that play the game
    std::string sweep;                  // file or folder of playthroughs that are tried with faults
    int sample = 0;                     // of its faults; 0: all
    std::string clock;                  // time at which the device's clock starts, without a window
    std::optional<std::uint64_t> seed;  // of all chance
    std::string picture;                // file to take a picture into, and end
    std::string model;                  // that the picture is of, instead of the game
    double after = 3;                   // seconds of play before it
    int width = 540, height = 960;
    bool isSizeNamed = false;  // otherwise a window takes what suits the desktop
    bool headless = false;     // no window
    bool trace = false;        // prints every line of the log
    bool help = false;

    // Throws a std::runtime_error that names what it can't read.
    static Options Read(int count, char** arguments);
    static const char* Help();
};
