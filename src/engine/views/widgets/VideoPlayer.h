#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/views/widgets/Image.h"

namespace engine {

class Film;

// Shows a film again and again, without its sound. It goes on only while somebody sees it.
class VideoPlayer : public Image {
public:
    Event<bool> shown;  // true: its first picture is there; false: it can't go on, as the log says

    void Play(const std::string& path);  // a file of this device
    bool HasFilm() const { return !path.empty(); }

    void OnUpdate() override;
    void Paint(Brush& brush) override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void Advance();

    std::string path;
    std::shared_ptr<Film> film;      // none: there is none, or it can't be played
    double time = 0, paintedAt = 0;  // seconds of the film, and real time
    bool wasShown = false;
};

}  // namespace engine
