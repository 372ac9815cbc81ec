// Renders every clip, or those that are named, and prints what a listener would notice. docs/sounds.md tells what the
// figures should be.
//     build/release/sounds [CLIP…]
#include "SoundFigures.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"

using namespace engine;

static void Print(const std::string& key) {
    const ClipFigures clip(*AudioClip::Named(key));
    std::printf("%-24s%6.1f s  peak %5.1f  start %6.1f  end %6.1f  loop %6.1f  loud %5.1f  on a phone %5.1f, at most %5.1f\n", key.c_str(),
                clip.seconds, clip.peak, clip.start, clip.end, clip.loop, clip.loudness, clip.onPhone, clip.loudestOnPhone);
    for (const SectionFigures& section : SectionFigures::Of(key)) {
        std::printf("    %-20s%6.1f s", section.name.c_str(), section.seconds);
        if (section.hasTune) std::printf("  on a phone %5.1f, tune %4.1f over the rest", section.onPhone, section.tuneOverRest);
        std::printf("\n");
    }
}

int main(int count, char** arguments) {
    Content::allDelivered = true;
    std::vector<std::string> keys(arguments + 1, arguments + count);
    if (keys.empty()) keys = Content::Keys("sounds");
    for (const std::string& key : keys) Print(key);
}
