#pragma once

#include <functional>
#include <string_view>

namespace engine {

// Where something outside the game can go wrong: a request, a load, a stored file. Whoever is about to do one asks here
// first. Nothing ever goes wrong by this in a player's game; the sweep of faults lets one after the other do so.
struct Trouble {
    enum class Place { Request, Load, File };
    enum class Kind {
        None,
        Failed,
        Late,
        Unanswered,  // it takes effect, and nobody hears of it
        Killed,      // a request takes effect and the game ends before the answer; all else isn't done any more
    };

    static inline std::function<Kind(Place place, std::string_view what)> decide;  // none: all goes well
    static inline std::function<void()> kill;                                      // ends the process without a word to the game

    static Kind At(Place place, std::string_view what) { return decide ? decide(place, what) : Kind::None; }
};

}  // namespace engine
