#include "engine/drawing/Screen.h"

#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Quality.h"

namespace engine {

namespace {
struct Coat {
    std::function<void()> paint;
    std::function<bool()> gather, covers;
};
std::multimap<int, Coat>& Coats() {
    static std::multimap<int, Coat> coats;
    return coats;
}
bool isGathered = false;  // for the next picture
bool isCovered = false;   // nothing of what the cameras see will show in it
std::vector<std::function<void()>>& Listeners() {
    static std::vector<std::function<void()>> listeners;
    return listeners;
}
}  // namespace

Screen::Painter::Painter(int order, std::function<void()> paint, std::function<bool()> gather, std::function<bool()> covers) {
    Coats().emplace(order, Coat{std::move(paint), std::move(gather), std::move(covers)});
}

namespace {
engine::Painter::Sight SightOf(Camera& camera) {
    const bool sky = camera.clear == Camera::Clear::Sky;
    return {.eye = camera.From(), .layers = camera.cullingMask, .sky = sky, .vignette = sky && !Quality::IsPlain()};
}

// What the cameras show, that is. Only an empty sky stands still. Behind a menu it often is all that the cameras see.
bool HaveCamerasChanged() {
    const std::vector<Ref<Camera>> cameras = Camera::InOrder();
    if (std::ranges::any_of(cameras, [](const Ref<Camera>& camera) { return camera->target != nullptr; })) return true;
    if (isCovered) return false;
    if (engine::Painter::figures.solids + engine::Painter::figures.quads > 0) return true;  // in the last picture
    static std::vector<glm::mat4> last;
    std::vector<glm::mat4> eyes;
    for (const Ref<Camera>& camera : cameras) {
        const engine::Painter::Sight sight = SightOf(*camera);
        if (!engine::Painter::SeesNothing(sight)) return true;
        eyes.push_back(sight.eye.projection * sight.eye.view);
    }
    return std::exchange(last, eyes) != eyes;
}

// All cameras that show on the screen, one over the other, with smooth edges.
void DrawCameras(GLuint output) {
    std::vector<Ref<Camera>> cameras;
    for (const Ref<Camera>& camera : Camera::InOrder())
        if (camera->target) World::Try(camera->object, [&] { camera->Draw(); });
        else cameras.push_back(camera);
    if (cameras.empty() || isCovered) {
        glClearColor(0.09f, 0.08f, 0.13f, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        return;
    }
    static gl::Target frame, smooth;  // edges are smoothed on the way from one to the other
    static const gl::OnClose forget([] {
        frame = gl::Target();
        smooth = gl::Target();
    });
    const glm::ivec2 size = glm::max(glm::ivec2(glm::vec2(Screen::pixels) * Quality::Sharpness()), glm::ivec2(1));
    if (!frame || glm::ivec2(frame.width, frame.height) != size || frame.samples != Quality::Samples()) {
        frame = gl::Target(size.x, size.y, Quality::Samples());
        smooth = gl::Target(size.x, size.y);
    }
    frame.Bind();
    for (const Ref<Camera>& camera : cameras) {
        const bool first = camera == cameras.front();
        const glm::vec4& colour = camera->background;
        glDepthMask(GL_TRUE);
        glClearColor(colour.r, colour.g, colour.b, 1);
        if (first || camera->clear == Camera::Clear::Colour || camera->clear == Camera::Clear::Sky)
            glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        else if (camera->clear == Camera::Clear::Depth) glClear(GL_DEPTH_BUFFER_BIT);
        World::Try(camera->object, [&] { Painter::Draw(SightOf(*camera), Painter::Renderers()); });
    }
    if (frame.samples == 1) return frame.CopyTo(output, Screen::pixels.x, Screen::pixels.y);
    frame.CopyTo(smooth.Frame(), size.x, size.y);
    smooth.CopyTo(output, Screen::pixels.x, Screen::pixels.y);
}
}  // namespace

bool Screen::HasChanged() {
    bool changed = isCovered = false;
    for (const auto& [order, coat] : Coats()) {
        if (!coat.gather || !World::Try("painter", [&] { changed |= coat.gather(); })) changed = true;
        isCovered |= coat.covers && coat.covers();
    }
    isGathered = true;
    return HaveCamerasChanged() || changed;
}

void Screen::Draw() {
    if (!isGathered) HasChanged();
    isGathered = false;
    GLint output = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &output);
    glViewport(0, 0, pixels.x, pixels.y);
    engine::Painter::figures = {};
    DrawCameras(static_cast<GLuint>(output));
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(output));
    glViewport(0, 0, pixels.x, pixels.y);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const auto& [order, coat] : Coats()) World::Try("painter", coat.paint);
}

Pixels Screen::Capture(int width, int height) {
    if (!gl::Context::OpenOffscreen()) return {};
    const gl::KeepState state;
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
    isGathered = false;
    for (const auto& listener : Listeners()) World::Try("resize", listener);
}

void Screen::FitWindow(int width, int height) {
    window = {std::max(width, 1), std::max(height, 1)};
    const auto across = static_cast<float>(window.x), up = static_cast<float>(window.y);
    glm::vec2 part(across, up);
    if (up / across * WIDTH > MOST_HEIGHT) part.y = across * MOST_HEIGHT / WIDTH;
    if (up / across * WIDTH < LEAST_HEIGHT) part.x = up * WIDTH / LEAST_HEIGHT;
    Resize(static_cast<int>(std::lround(part.x)), static_cast<int>(std::lround(part.y)));
    corner = (window - pixels) / 2;
}

glm::vec2 Screen::FromWindow(const glm::vec2& pixel) {
    return glm::vec2(pixel.x - static_cast<float>(corner.x), static_cast<float>(window.y - corner.y) - pixel.y) / PixelsPerUnit();
}

}  // namespace engine
