#include "engine/drawing/Painter.h"

#include <chrono>
#include <cstddef>
#include <span>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Engine.h"
#include "engine/drawing/Fog.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Shaders.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/models/Shapes.h"
#include "engine/drawing/pictures/GroundPicture.h"
#include "engine/drawing/pictures/Patterns.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Renderer.h"

namespace engine {

Painter::Figures Painter::figures{};

namespace {
constexpr int SHADOW_SIZE = 2048;  // pixels
constexpr float PERSON = 1.7f;     // metres along the view; who is no larger hides nothing that must be seen
constexpr std::size_t SHAPES = DrawList::SHAPES;

std::vector<Renderer*> all;

glm::vec3 Square(const glm::vec4& colour) { return glm::vec3(colour) * glm::vec3(colour); }

// Everything that lives in the driver's memory.
struct Tools {
    gl::Program solid{"solid", shaders::SOLID_VERTEX, std::string(shaders::LIGHT) + shaders::SOLID_FRAGMENT};
    gl::Program plain{"plain", shaders::SOLID_VERTEX, std::string("#define PLAIN\n") + shaders::LIGHT + shaders::SOLID_FRAGMENT};
    gl::Program shaded{"shaded", std::string("#define SHADED\n") + shaders::LIGHT + shaders::SOLID_VERTEX, shaders::SHADED_FRAGMENT};
    gl::Program sharp{"sharp", std::string("#define SHADED\n#define SHARP\n") + shaders::LIGHT + shaders::SOLID_VERTEX,
                      shaders::SHADED_FRAGMENT};
    gl::Program bare{"bare", shaders::SOLID_VERTEX,
                     std::string("#define PLAIN\n#define BARE\n") + shaders::LIGHT + shaders::SOLID_FRAGMENT};
    gl::Program ground{"ground", shaders::SOLID_VERTEX, std::string(shaders::LIGHT) + shaders::GROUND_FRAGMENT};
    gl::Program shadow{"shadow", shaders::SOLID_VERTEX, shaders::SHADOW_FRAGMENT};
    gl::Program rim{"rim", shaders::SOLID_VERTEX, shaders::RIM_FRAGMENT};
    gl::Program veil{"veil", shaders::SOLID_VERTEX, shaders::VEIL_FRAGMENT};
    gl::Program quad{"quad", shaders::QUAD_VERTEX, shaders::QUAD_FRAGMENT};
    gl::Program ribbon{"ribbon", shaders::RIBBON_VERTEX, shaders::RIBBON_FRAGMENT};
    gl::Program sky{"sky", shaders::SCREEN_VERTEX, shaders::SKY_FRAGMENT};
    gl::Program vignette{"vignette", shaders::SCREEN_VERTEX, shaders::VIGNETTE_FRAGMENT};

    struct Mesh {
        gl::Buffer vertices, indices{GL_ELEMENT_ARRAY_BUFFER};
        gl::Layout layout;
        GLsizei count = 0, ofHull = 0;
    };
    std::array<Mesh, SHAPES> meshes, coarse, small;  // coarse ones throw the shadows, and make plain pictures
    Mesh floorDisc, smallFloorDisc;
    Patterns patterns;
    gl::Buffer solids, quadCorners, quads, ribbons;
    gl::Layout quadLayout, ribbonLayout, screenLayout;
    gl::Texture shadowMap{8, 8, gl::Texture::Format::Depth};  // it gets its size with the first shadow
    GLuint shadowFrame = 0;
    // Bound where there is no picture. Some drivers compile a shader anew for each kind of texture that happens to be there.
    gl::Texture noPicture{6, 6, gl::Texture::Format::Rgba, nullptr, {.mipmaps = true}};

    Tools() {
        for (std::size_t i = 0; i < SHAPES; ++i) {
            Load(meshes[i], ShapeMesh::Make(static_cast<Part::Shape>(i)));
            Load(coarse[i], ShapeMesh::Make(static_cast<Part::Shape>(i), 0.5f));
            Load(small[i], ShapeMesh::Make(static_cast<Part::Shape>(i), 0.25f));
        }
        Load(floorDisc, ShapeMesh::FloorDisc(16));
        Load(smallFloorDisc, ShapeMesh::FloorDisc(8));
        const std::vector<glm::vec2> corners{{-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
        quadCorners.Write(corners, false);
        quadLayout.Add(quadCorners, sizeof(glm::vec2), {{0, 2, 0}});
        glGenFramebuffers(1, &shadowFrame);
    }
    ~Tools() { glDeleteFramebuffers(1, &shadowFrame); }

    void BindShadowFrame() {
        glBindFramebuffer(GL_FRAMEBUFFER, shadowFrame);
        if (shadowMap.width == SHADOW_SIZE) return;
        shadowMap = gl::Texture(SHADOW_SIZE, SHADOW_SIZE, gl::Texture::Format::Depth);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowMap.Id(), 0);
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
    }

    static void Load(Mesh& mesh, const ShapeMesh& shape) {
        using Vertex = ShapeMesh::Vertex;
        mesh.layout.Bind();
        mesh.vertices.Write(shape.vertices, false);
        mesh.layout.Add(mesh.vertices, sizeof(Vertex),
                        {{0, 3, offsetof(Vertex, position)},
                         {1, 3, offsetof(Vertex, normal)},
                         {2, 3, offsetof(Vertex, corner)},
                         {3, 2, offsetof(Vertex, uv)}});
        mesh.indices.Write(shape.indices, false);
        mesh.count = static_cast<GLsizei>(shape.visible);
        mesh.ofHull = static_cast<GLsizei>(shape.indices.size());
    }
};

std::unique_ptr<Tools> tools;
const gl::OnClose forgetTools([] { tools.reset(); });

Tools& TheTools() {
    if (!tools) {
        const gl::KeepState state;
        tools = std::make_unique<Tools>();
    }
    return *tools;
}

// Floors are put together from flat shapes, and their pattern runs on from one to the next.
bool IsFloor(std::size_t shape) {
    const auto which = static_cast<Part::Shape>(shape);
    return which == Part::Shape::Plane || which == Part::Shape::Disc || which == Part::Shape::Box || which == Part::Shape::Wedge;
}

int Rounding(std::size_t shape) {
    if (shape == static_cast<std::size_t>(Part::Shape::Capsule)) return 1;
    return shape == static_cast<std::size_t>(Part::Shape::RoundBox) ? 2 : 0;
}

// What one picture needs to know besides its list.
class Sitting {
public:
    Sitting(const Painter::Sight& sight, DrawList& list) : sight(sight), list(list), tools(TheTools()) {
        const Ref<Light> light = sight.light || sight.portrait ? Ref(sight.light) : Light::Current();
        const Daylight lamp = light ? static_cast<const Daylight&>(*light) : Daylight();
        sun = light ? -light->object->Forward()
                    : glm::normalize(sight.portrait ? sight.eye.up * 0.9f - sight.eye.right * 0.7f - sight.eye.forward
                                                    : glm::vec3(-0.45f, 0.9f, -0.35f));
        sunColour = Square(lamp.colour) * lamp.strength * 1.25f;
        above = Square(lamp.above) * 0.62f;
        below = Square(lamp.below) * 0.62f;
        skyTop = glm::vec3(lamp.skyTop);
        skyBottom = glm::vec3(lamp.skyBottom);
        fog = Fog::current.enabled && !sight.portrait ? glm::vec4(glm::vec3(Fog::current.colour), Fog::current.density) : glm::vec4(0);
        view = sight.eye.projection * sight.eye.view;
        if (sight.upsideDown) view = glm::scale(glm::mat4(1), glm::vec3(1, -1, 1)) * view;
        shadow = Quality::HasShadows() && !sight.portrait ? lamp.shadow : 0;
    }

    void Draw();

private:
    void DrawShadows();
    gl::Program& Lit() {  // for most solids
        if (sight.bare) return tools.bare;
        return isPlain ? tools.plain : tools.solid;
    }
    void PrepareLit(gl::Program& program);
    void DrawSolids();
    void DrawSolids(std::size_t shape);
    void DrawGround(const GroundPicture& painted);
    void DrawRims();
    void DrawVeiled();
    void DrawCoveredWarnings();
    void DrawSky();
    void DrawSpecial();
    void DrawQuads(const std::vector<DrawList::Quad>& quads, Picture* picture, float nearer = 0);
    void DrawPictures(bool inFront);
    void DrawRibbons(const DrawList::RibbonVertex* first, std::size_t count, Picture* picture);
    void DrawVignette();

    void BindPicture(Picture* picture) { (picture ? picture->Texture() : tools.noPicture).Bind(0); }
    void PrepareSolid(gl::Program& program, const glm::mat4& to);
    void DrawBySize(gl::Program& program, std::size_t shape, std::span<const DrawList::Solid> solids, Tools::Mesh& large,
                    Tools::Mesh& small);
    void DrawShape(gl::Program& program, std::size_t shape, Tools::Mesh& mesh, std::span<const DrawList::Solid> solids);

    const Painter::Sight& sight;
    DrawList& list;
    Tools& tools;
    glm::mat4 view, shadowView{1};
    glm::vec3 sun, sunColour, above, below, skyTop, skyBottom;
    glm::vec4 fog;
    float shadow;
    const bool isPlain = Quality::IsPlain() && !sight.portrait;
};

void Sitting::PrepareSolid(gl::Program& program, const glm::mat4& to) {
    program.Use();
    program.Set("view", to);
    program.Set("eye", sight.eye.position);
    program.Set("rimWidth", glm::vec2(0));
    program.Set("pictureScale", glm::vec4(1));
    program.Set("fog", fog);
}

void Sitting::DrawShape(gl::Program& program, std::size_t shape, Tools::Mesh& mesh, std::span<const DrawList::Solid> solids) {
    using Solid = DrawList::Solid;
    if (solids.empty()) return;
    tools.solids.Write(solids.data(), solids.size_bytes());
    program.Set("rounding", Rounding(shape));
    program.Set("ownPattern", IsFloor(shape) ? 0 : 1);
    mesh.layout.Add(tools.solids, sizeof(Solid),
                    {{4, 4, offsetof(Solid, x)},
                     {5, 4, offsetof(Solid, y)},
                     {6, 4, offsetof(Solid, z)},
                     {7, 4, offsetof(Solid, colour)},
                     {8, 4, offsetof(Solid, second)},
                     {9, 4, offsetof(Solid, surface)},
                     {10, 2, offsetof(Solid, offset)}},
                    true);
    const GLsizei count = &program == &tools.rim ? mesh.ofHull : mesh.count;
    glDrawElementsInstanced(GL_TRIANGLES, count, GL_UNSIGNED_SHORT, nullptr, static_cast<GLsizei>(solids.size()));
    ++Painter::figures.calls;
}

void Sitting::DrawShadows() {
    if (shadow <= 0) return;
    const glm::vec3 centre(list.shadowed);
    const float radius = list.shadowed.w;
    const glm::vec3 side = glm::normalize(glm::cross(std::abs(sun.y) > 0.99f ? glm::vec3(0, 0, 1) : glm::vec3(0, 1, 0), sun));
    const glm::vec3 up = glm::cross(sun, side);
    // Whole pixels of the map, so that edges stand still while the eye moves.
    const float pixel = 2 * radius / SHADOW_SIZE;
    const float x = std::round(glm::dot(centre, side) / pixel) * pixel, y = std::round(glm::dot(centre, up) / pixel) * pixel;
    constexpr float BEHIND = 20;  // metres towards the sun from where things still throw a shadow
    const float depth = 2 * radius + BEHIND, z = glm::dot(centre, sun) + radius + BEHIND;
    shadowView = glm::mat4(side.x / radius, up.x / radius, -2 * sun.x / depth, 0, side.y / radius, up.y / radius, -2 * sun.y / depth, 0,
                           side.z / radius, up.z / radius, -2 * sun.z / depth, 0, -x / radius, -y / radius, 2 * z / depth - 1, 1);

    GLint frame = 0;
    std::array<GLint, 4> port{};
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &frame);
    glGetIntegerv(GL_VIEWPORT, port.data());
    tools.BindShadowFrame();
    glViewport(0, 0, SHADOW_SIZE, SHADOW_SIZE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glDisable(GL_CULL_FACE);
    PrepareSolid(tools.shadow, shadowView);
    for (std::size_t shape = 0; shape < SHAPES; ++shape) DrawShape(tools.shadow, shape, tools.coarse[shape], list.casters[shape]);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(frame));
    glViewport(port[0], port[1], port[2], port[3]);
}

void Sitting::PrepareLit(gl::Program& program) {
    PrepareSolid(program, view);
    program.Set("sun", sun);
    program.Set("sunColour", sunColour);
    program.Set("above", above);
    program.Set("below", below);
    program.Set("time", static_cast<float>(std::fmod(list.time, 1000)));
    program.Set("shadow", shadow);
    program.Set("shadowView", shadowView);
    program.Set("shadowTexel", 1.f / SHADOW_SIZE);
    program.Set("shadowMap", 1);
    program.Set("picture", 0);
    program.Set("patterns", 2);
    program.Set("layers", tools.patterns.layers);
    program.Set("pictured", 0);
    program.Set("lit", 1);
    tools.patterns.Bind(2, isPlain);
    tools.shadowMap.Bind(1);
    BindPicture(nullptr);
}

void Sitting::DrawSolids() {
    for (std::size_t i = 1; i < list.patterns.size(); ++i)
        if (list.patterns[i]) tools.patterns.Need(static_cast<Material::Pattern>(i));
    if (isPlain) {
        PrepareLit(tools.shaded);
        PrepareLit(tools.sharp);
    }
    PrepareLit(Lit());
    for (std::size_t shape = 0; shape < SHAPES; ++shape) {
        if (DrawList::IsGround(shape)) continue;
        DrawSolids(shape);
        if (isPlain && shape % 4 == 3) glFlush();  // a processor that draws has threads for it, which begin by this
    }
    for (const auto& painted : list.paintedGrounds) DrawGround(*painted);
    for (const Part::Shape shape : {Part::Shape::Disc, Part::Shape::Plane}) DrawSolids(static_cast<std::size_t>(shape));
}

void Sitting::DrawSolids(std::size_t shape) {
    const bool isDisc = shape == static_cast<std::size_t>(Part::Shape::Disc);
    Tools::Mesh& large = !isPlain ? tools.meshes[shape] : isDisc ? tools.floorDisc : tools.coarse[shape];
    Tools::Mesh& small = isPlain && isDisc ? tools.smallFloorDisc : tools.small[shape];
    const std::span<const DrawList::Solid> solids = list.solids[shape];
    const auto patterned = std::ranges::find_if(solids, &DrawList::Solid::IsPatterned);
    gl::Program* unpatterned = &Lit();
    if (isPlain && !sight.bare) unpatterned = Rounding(shape) ? &tools.shaded : &tools.sharp;
    DrawBySize(*unpatterned, shape, {solids.begin(), patterned}, large, small);
    DrawBySize(Lit(), shape, {patterned, solids.end()}, large, small);
}

void Sitting::DrawBySize(gl::Program& program, std::size_t shape, std::span<const DrawList::Solid> solids, Tools::Mesh& large,
                         Tools::Mesh& small) {
    program.Use();
    const auto firstSmall = std::ranges::find_if(solids, [&](const DrawList::Solid& solid) { return DrawList::IsSmall(solid, shape); });
    DrawShape(program, shape, large, {solids.begin(), firstSmall});
    DrawShape(program, shape, small, {firstSmall, solids.end()});
}

void Sitting::DrawGround(const GroundPicture& painted) {
    constexpr auto PLANE = static_cast<std::size_t>(Part::Shape::Plane);
    const glm::vec2 size = painted.size, middle = painted.corner + size / 2.f;
    const DrawList::Solid plane{{size.x, 0, 0, middle.x}, {0, 1, 0, 0}, {0, 0, size.y, middle.y}, {}, {}, {0, 0, 0, 1}, {}, 0};
    PrepareLit(tools.ground);
    painted.texture.Bind(0);
    DrawShape(tools.ground, PLANE, tools.meshes[PLANE], {&plane, 1});
    BindPicture(nullptr);
}

// A dark hull, of which only the far side shows.
void Sitting::DrawRims() {
    const float pixels = sight.portrait ? 8 : 1.5f;  // on a screen of 960
    const float width = pixels / 960 * 2 / std::abs(sight.eye.projection[1][1]);
    PrepareSolid(tools.rim, view);
    tools.rim.Set("rimWidth", sight.eye.perspective ? glm::vec2(0, width) : glm::vec2(width, 0));
    glCullFace(GL_FRONT);
    for (std::size_t shape = 0; shape < SHAPES; ++shape)
        DrawBySize(tools.rim, shape, list.rims[shape], (isPlain ? tools.coarse : tools.meshes)[shape], tools.small[shape]);
    glCullFace(GL_BACK);
}

// Where something stands before it, but for what is as near as its own head is to its feet.
void Sitting::DrawVeiled() {
    if (std::ranges::all_of(list.veiled, &std::vector<DrawList::Solid>::empty)) return;
    PrepareSolid(tools.veil, glm::translate(view, sight.eye.forward * -PERSON));
    glDepthFunc(GL_GREATER);
    for (std::size_t shape = 0; shape < SHAPES; ++shape) DrawShape(tools.veil, shape, tools.coarse[shape], list.veiled[shape]);
    glDepthFunc(GL_LEQUAL);
}

// The warning of an attack shows through a large body, too.
void Sitting::DrawCoveredWarnings() {
    constexpr float SHARE = 0.5f;
    std::vector<DrawList::Quad> warnings;
    for (const DrawList::Quad& quad : list.ground)
        if (quad.figure.x >= static_cast<float>(DrawList::Figure::Circle)) warnings.push_back(quad);
    for (DrawList::Quad& quad : warnings) quad.colour.a *= SHARE;
    glDepthFunc(GL_GREATER);
    DrawQuads(warnings, nullptr, PERSON);
    glDepthFunc(GL_LEQUAL);
}

void Sitting::DrawSky() {
    gl::Program& program = tools.sky;
    program.Use();
    program.Set("forward", sight.eye.forward);
    program.Set("right", sight.eye.right / sight.eye.projection[0][0]);
    program.Set("up", sight.eye.up / sight.eye.projection[1][1] * (sight.upsideDown ? -1.f : 1.f));
    program.Set("top", skyTop);
    program.Set("bottom", skyBottom);
    program.Set("fog", fog);
    program.Set("sun", sun);
    tools.screenLayout.Bind();
    glDepthFunc(GL_LEQUAL);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++Painter::figures.calls;
}

void Sitting::DrawSpecial() {
    const std::vector<DrawList::PicturedPart>& parts = list.special;
    gl::Program& program = tools.solid;
    PrepareLit(program);
    std::vector<DrawList::Solid> together;
    for (std::size_t i = 0; i < parts.size();) {
        const DrawList::PicturedPart& first = parts[i];
        together.clear();
        for (; i < parts.size() && parts[i].shape == first.shape && parts[i].picture == first.picture && parts[i].look == first.look &&
               parts[i].scale == first.scale;
             ++i)
            together.push_back(parts[i].solid);
        const auto look = static_cast<Material::Look>(first.look);
        program.Set("pictured", first.picture ? 1 : 0);
        program.Set("pictureScale", glm::vec4(first.scale, 0, 0));
        program.Set("lit", look == Material::Look::Solid || look == Material::Look::Clear ? 1 : 0);
        BindPicture(first.picture.get());
        glDepthMask(look == Material::Look::Solid || look == Material::Look::Flat);
        if (look == Material::Look::Glow) glBlendFunc(GL_ONE, GL_ONE);
        const auto shape = static_cast<std::size_t>(first.shape);
        DrawShape(program, shape, (isPlain ? tools.coarse : tools.meshes)[shape], together);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    glDepthMask(GL_FALSE);
}

void Sitting::DrawQuads(const std::vector<DrawList::Quad>& quads, Picture* picture, float nearer) {
    using Quad = DrawList::Quad;
    if (quads.empty()) return;
    gl::Program& program = tools.quad;
    program.Use();
    program.Set("view", view);
    program.Set("nearer", sight.eye.forward * -nearer);
    program.Set("time", static_cast<float>(std::fmod(list.time, 1000)));
    program.Set("picture", 0);
    BindPicture(picture);
    tools.quads.Write(quads);
    tools.quadLayout.Add(tools.quads, sizeof(Quad),
                         {{1, 3, offsetof(Quad, centre)},
                          {2, 3, offsetof(Quad, right)},
                          {3, 3, offsetof(Quad, up)},
                          {4, 4, offsetof(Quad, data)},
                          {5, 4, offsetof(Quad, colour)},
                          {6, 2, offsetof(Quad, figure)}},
                         true);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(quads.size()));
    ++Painter::figures.calls;
}

void Sitting::DrawPictures(bool inFront) {
    const std::vector<DrawList::PicturedQuad>& pictures = list.pictures;
    if (inFront) glDisable(GL_DEPTH_TEST);
    std::vector<DrawList::Quad> together;
    for (std::size_t i = 0; i < pictures.size();) {
        const std::size_t first = i;
        together.clear();
        for (; i < pictures.size() && pictures[i].picture == pictures[first].picture; ++i)
            if (pictures[i].inFront == inFront) together.push_back(pictures[i].quad);
        DrawQuads(together, pictures[first].picture.get());
    }
    glEnable(GL_DEPTH_TEST);
}

void Sitting::DrawRibbons(const DrawList::RibbonVertex* first, std::size_t count, Picture* picture) {
    using Vertex = DrawList::RibbonVertex;
    if (!count) return;
    gl::Program& program = tools.ribbon;
    program.Use();
    program.Set("view", view);
    program.Set("picture", 0);
    program.Set("pictured", picture ? 1 : 0);
    BindPicture(picture);
    tools.ribbons.Write(first, count * sizeof(Vertex));
    tools.ribbonLayout.Add(tools.ribbons, sizeof(Vertex),
                           {{0, 3, offsetof(Vertex, position)}, {1, 4, offsetof(Vertex, colour)}, {2, 3, offsetof(Vertex, along)}});
    glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(count));
    ++Painter::figures.calls;
}

void Sitting::DrawVignette() {
    tools.vignette.Use();
    tools.screenLayout.Bind();
    glDisable(GL_DEPTH_TEST);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++Painter::figures.calls;
}

void Sitting::Draw() {
    glDepthMask(GL_TRUE);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_BLEND);
    DrawShadows();
    glEnable(GL_CULL_FACE);
    glFrontFace(sight.upsideDown ? GL_CW : GL_CCW);
    DrawSolids();
    DrawRims();
    glDisable(GL_CULL_FACE);
    if (sight.sky) DrawSky();

    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    DrawQuads(list.ground, nullptr);
    DrawCoveredWarnings();
    DrawVeiled();
    DrawSpecial();  // a tree that fades shows all behind it as it is
    DrawPictures(false);
    DrawRibbons(list.ribbons.data(), list.ribbons.size(), nullptr);
    for (const auto& ribbon : list.picturedRibbons) DrawRibbons(&list.picturedPoints[ribbon.first], ribbon.count, ribbon.picture.get());
    DrawQuads(list.effects, nullptr, 0.9f);
    DrawPictures(true);
    if (sight.vignette) DrawVignette();
    glDepthMask(GL_TRUE);
    glDisable(GL_DEPTH_TEST);
    glBindVertexArray(0);
}
}  // namespace

void Painter::Enter(Renderer& renderer) {
    if (renderer.place >= 0) return;
    renderer.place = static_cast<int>(all.size());
    all.push_back(&renderer);
}

void Painter::Leave(Renderer& renderer) {
    if (renderer.place < 0) return;
    all[static_cast<std::size_t>(renderer.place)] = all.back();
    all.back()->place = renderer.place;
    all.pop_back();
    renderer.place = -1;
}

const std::vector<Renderer*>& Painter::Renderers() { return all; }

namespace {
DrawList& Gather(const Painter::Sight& sight, const std::vector<Renderer*>& renderers, float height) {
    static DrawList list;
    const double between = Smoothing::on ? (Smoothing::share - 1) * Time::delta : 0;
    list.Begin(sight.eye, Time::now + between, height);
    for (Renderer* renderer : renderers)
        if (sight.layers & 1 << renderer->object->layer) World::Try(renderer->object, [&] { renderer->Collect(list); });
    return list;
}
}  // namespace

bool Painter::SeesNothing(const Sight& sight) { return Gather(sight, all, 0).IsEmpty(); }

void Painter::Draw(const Sight& sight, const std::vector<Renderer*>& renderers) {
    const auto began = std::chrono::steady_clock::now();
    std::array<GLint, 4> port{};
    glGetIntegerv(GL_VIEWPORT, port.data());
    constexpr float LARGE = 1e6f;  // a portrait is looked at closely
    DrawList& list = Gather(sight, renderers, sight.portrait ? LARGE : static_cast<float>(port[3]));
    figures.seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    Draw(sight, list);
}

void Painter::Draw(const Sight& sight, DrawList& list) {
    const auto began = std::chrono::steady_clock::now();
    list.Sort();
    figures.seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    for (const auto& solids : list.solids) figures.solids += static_cast<int>(solids.size());
    figures.quads += static_cast<int>(list.ground.size() + list.effects.size() + list.pictures.size());
    Sitting(sight, list).Draw();
}

void Painter::Rehearse() {
    const gl::KeepState state;
    DrawList list;
    list.Begin({}, 0, 0);
    const auto drawInto = [&list](int samples, const Sight& sight) {
        const gl::Target frame(8, 8, samples);
        frame.Bind();
        Sitting(sight, list).Draw();
    };
    const auto addSpecial = [&list](Material::Look look) { list.special.push_back({{}, {}, nullptr, static_cast<int>(look), {}, 0}); };
    list.solids[0] = list.rims[0] = list.veiled[0] = {DrawList::Solid{}};
    addSpecial(Material::Look::Solid);
    drawInto(Quality::SAMPLES, {.portrait = true});

    addSpecial(Material::Look::Clear);
    addSpecial(Material::Look::Glow);
    list.AddGround({.figure = {static_cast<float>(DrawList::Figure::Circle), 0}});  // a warning is also drawn where it is covered
    list.AddPicture({}, nullptr, 0, /*inFront=*/true);
    list.ribbons.resize(3);
    if (Quality::IsPlain())
        list.AddPaintedGround(std::make_shared<GroundPicture>(glm::vec2(0), glm::vec2(1), glm::vec2(0),
                                                              [](DrawList& ground) { ground.solids[0] = {DrawList::Solid{}}; }));
    drawInto(Quality::Samples(), {});
}

}  // namespace engine
