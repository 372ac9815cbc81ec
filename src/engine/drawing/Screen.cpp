#include "engine/drawing/Screen.h"

#include "engine/Engine.h"
#include "engine/drawing/Gl.h"

namespace engine {

namespace {
std::multimap<int, std::function<void()>>& Painters() {
    static std::multimap<int, std::function<void()>> painters;
    return painters;
}
std::vector<std::function<void()>>& Listeners() {
    static std::vector<std::function<void()>> listeners;
    return listeners;
}
} // namespace

Screen::Painter::Painter(int order, std::function<void()> work) { Painters().emplace(order, std::move(work)); }

void Screen::Draw() {
    glClearColor(0.55f, 0.72f, 0.85f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const auto& [order, work] : Painters()) World::Try("painter", work);
}

Pixels Screen::Capture(int width, int height) {
    if (!gl::Context::OpenOffscreen()) return {};
    const glm::ivec2 before = pixels;
    if (width > 0 && height > 0) Resize(width, height);
    const gl::Target target(pixels.x, pixels.y);
    target.Bind();
    Draw();
    Pixels taken(pixels.x, pixels.y);
    taken.rgba = target.Read();
    Resize(before.x, before.y);
    return taken;
}

void Screen::OnResize(std::function<void()> listener) { Listeners().push_back(std::move(listener)); }

void Screen::Resize(int width, int height) {
    if (pixels == glm::ivec2(width, height)) return;
    pixels = {std::max(width, 1), std::max(height, 1)};
    for (const auto& listener : Listeners()) World::Try("resize", listener);
}

} // namespace engine
