#pragma once

#include <string>

// What the command line asks for.
struct Options {
    std::string scene = "StartLoadingScene";
    std::string data;           // folder of the save; empty: the player's own
    std::string script;         // file of commands that play the game
    std::string picture;        // file to take a picture into, and end
    std::string model;          // that the picture is of, instead of the game
    double after = 3;           // seconds of play before it
    int width = 540, height = 960;
    bool headless = false;      // no window
    bool help = false;

    // Throws a std::runtime_error that names what it can't read.
    static Options Read(int count, char** arguments);
    static const char* Help();
};
