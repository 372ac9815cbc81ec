#pragma once

#include <cstdint>
#include <string>

namespace services {

// What the desktop of a window's player does for the game. Some can't do all of it; the game never waits for one.
struct Desktop {
    static inline std::string program;  // the one that runs, with its path; the window's host sets it. Empty: nobody sits at a desktop

    static std::string Pictures();                                          // the folder in which the player keeps his
    static bool Open(const std::string& what);                              // an address, or a file's path
    static bool Notify(const std::string& title, const std::string& text);  // waits: not for the game itself

    // Runs `program --remind data` at that time, in seconds since 1970, or once the player has logged in after it. It takes the place of
    // what was planned before for this folder; 0 plans nothing.
    static void WakeAt(std::int64_t seconds, const std::string& data);
    static void AwaitPlan();  // a program that ends within the session's own service takes along what it hasn't finished
};

}  // namespace services
