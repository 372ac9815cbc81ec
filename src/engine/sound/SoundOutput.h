#pragma once

#include <cstdint>
#include <vector>

namespace engine {

class AudioSource;

// The device that makes sources heard. Only the host of a window opens it; one that is unplugged is looked for again.
class SoundOutput {
public:
    static bool Open();  // false without a device; all goes on unheard
    static void Close();
    static bool IsOpen();
    static void Pause(bool paused);  // the application's

    static void Enter(AudioSource& source);
    static void Leave(AudioSource& source);
    static void Silence(AudioSource& source);

    // Once a frame: what plays, how loud, and whether the device is still there.
    static void Update();

    // --- For tests: opened so, it needs no device and is heard only here, in the test's own time ---
    static bool OpenUnheard();
    static std::vector<std::int16_t> Hear(double seconds);  // the next ones; left and right in turn, 32000 a second

private:
    static void Follow(AudioSource& source);

    static inline bool wanted = false;
};

}  // namespace engine
