#pragma once

namespace engine {

// Keeps a window's game at full speed: tells how many frames a picture is owed, and simplifies pictures that take too long.
class Pace {
public:
    // `seconds` of real time have gone by. What a long stall leaves beyond a quarter of a second is lost.
    void Pass(double seconds);
    bool TakeFrame(bool butLast = false);  // false: the game has caught up, or only the last frame is left
    float Share() const;                   // of the next frame that has gone by, 0 to 1
    void ForgetOwed() { owed = 0; }

    // A picture took so long, without the frames before it and the sleep after it. Sets Quality::relief.
    void Drawn(double seconds);
    bool IsSlow() const { return slowPictures > 0; }  // the last picture was

private:
    double owed = 0;                         // seconds that the game is behind
    int slowPictures = 0, fastPictures = 0;  // one after the other
    double slowSeconds = 0, leastSlow = 0;   // the sum of the slow ones, and the quickest of them
    int recoveries = 0;
    int proven = 0;  // the relief before the latest recovery, until pictures are slow again
};

}  // namespace engine
