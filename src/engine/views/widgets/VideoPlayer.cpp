#include "engine/views/widgets/VideoPlayer.h"

#include "engine/Engine.h"
#include "engine/drawing/pictures/Film.h"

namespace engine {

REGISTER(VideoPlayer);

void VideoPlayer::Play(const std::string& file) {
    path = file;
    film = std::make_shared<Film>(path);
    time = 0;
}

void VideoPlayer::Paint(Brush& brush) {
    if (film) Advance();
    if (wasShown) Image::Paint(brush);
}

void VideoPlayer::Advance() {
    constexpr double LONGEST = 0.25;  // seconds; after a longer pause it goes on where it was
    const double passed = Time::real - std::exchange(paintedAt, Time::real);
    if (picture) time += std::min(passed, LONGEST);
    try {
        if (std::shared_ptr<Picture> next = film->At(time)) picture = std::move(next);
    } catch (const std::exception& error) {
        Log::Warning("The film " + path + " can't be played: " + error.what());
        film = nullptr;
        picture = nullptr;
    }
}

// Not while it is painted: others switch on or off by it, and what stood there goes with the same picture.
void VideoPlayer::OnUpdate() {
    const bool isShown = picture != nullptr;
    if (std::exchange(wasShown, isShown) != isShown) shown.Invoke(isShown);
}

void VideoPlayer::OnDestroy() {
    film = nullptr;
    Image::OnDestroy();
}

void VideoPlayer::Describe(Fields& f) {
    Image::Describe(f);
    FIELDS(shown);
}

}  // namespace engine
