#include <cstdio>
#include <stdexcept>

#include <SDL2/SDL.h>

#include "engine/Engine.h"
#include "engine/drawing/PictureFile.h"
#include "engine/drawing/Screen.h"
#include "engine/records/Files.h"
#include "Options.h"
#include "Window.h"

using namespace engine;

namespace {
std::string DataFolder(const Options& options) {
    if (!options.data.empty()) return options.data;
    char* own = SDL_GetPrefPath(nullptr, "quillmere");
    const std::string folder = own ? own : "save";
    SDL_free(own);
    return folder;
}

void TakePicture(const Options& options) {
    Screen::Resize(options.width, options.height);
    World::Run(options.after);
    PictureFile::Save(Screen::Capture(), options.picture);
}

void Play(const Options& options) {
    if (options.headless) {
        while (!World::quitting) World::Frame();
        return;
    }
    try {
        Window::Run(options);
    } catch (const Window::NoDisplay& problem) {
        throw std::runtime_error("There is no display to show the game on (" + std::string(problem.what()) +
                                 "). ./play --script FILE plays it without one.");
    }
}
} // namespace

int main(int count, char** arguments) {
    int result = 0;
    try {
        const Options options = Options::Read(count, arguments);
        if (options.help) {
            std::fputs(Options::Help(), stdout);
            return 0;
        }
        const bool keepsSave = options.script.empty() && options.picture.empty();
        if (keepsSave || !options.data.empty()) Files::SetDataFolder(DataFolder(options));
        if (!options.script.empty()) throw std::runtime_error("Scripts can't be played yet.");
        Scene::Load(options.scene);
        if (options.picture.empty()) Play(options);
        else TakePicture(options);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        result = 1;
    }
    World::Shutdown();
    return result;
}
