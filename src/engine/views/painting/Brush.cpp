#include "engine/views/painting/Brush.h"

#include <cstring>

#include <glm/matrix.hpp>

#include "engine/Engine.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/letters/Glyphs.h"
#include "engine/views/letters/TextLayout.h"
#include "engine/views/painting/Theme.h"

namespace engine {

namespace {
constexpr int PICTURES = 7;  // in one call, beside the glyphs
// What a vertex shows: a colour that hides what is below it, one without an edge near, one with edges, a glyph, a picture or the next.
constexpr float OPAQUE = -2, FILLED = -1, EDGED = 0, GLYPH = 1, PICTURE = 2;

const char* const VERTEX = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 local;
layout(location = 2) in vec2 halfSize;
layout(location = 3) in vec4 shape;
layout(location = 4) in vec2 uv;
layout(location = 5) in float grey;
layout(location = 6) in vec4 color;
uniform vec2 screen;
out vec2 vPlace, vLocal, vUv;
flat out vec2 vHalf;
flat out vec4 vShape;
flat out float vGrey;
out vec4 vColor;
void main() {
    vPlace = position;
    vLocal = local;
    vUv = uv;
    vHalf = halfSize;
    vShape = shape;
    vGrey = grey;
    vColor = color;
    gl_Position = vec4(position / screen * 2.0 - 1.0, 0.0, 1.0);
})";

// Distances are in units; `pixel` is the size of one there.
const char* const FRAGMENT = R"(
in vec2 vPlace, vLocal, vUv;
flat in vec2 vHalf;
flat in vec4 vShape;
flat in float vGrey;
in vec4 vColor;
uniform sampler2D glyphs, picture0, picture1, picture2, picture3, picture4, picture5, picture6;
uniform vec4 clip;
uniform float clipRadius, unit;
out vec4 result;

float BoxDistance(vec2 at, vec2 halfSize, float radius) {
    vec2 q = abs(at) - halfSize + radius;
    return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - radius;
}

vec4 Picture(int index, vec2 uv, vec2 dx, vec2 dy) {
    switch (index) {
        case 0: return textureGrad(picture0, uv, dx, dy);
        case 1: return textureGrad(picture1, uv, dx, dy);
        case 2: return textureGrad(picture2, uv, dx, dy);
        case 3: return textureGrad(picture3, uv, dx, dy);
        case 4: return textureGrad(picture4, uv, dx, dy);
        case 5: return textureGrad(picture5, uv, dx, dy);
        default: return textureGrad(picture6, uv, dx, dy);
    }
}

void main() {
    vec2 dx = dFdx(vUv), dy = dFdy(vUv);
    float pixel = max(length(vec2(dFdx(vLocal.x), dFdy(vLocal.x))), 1e-4);
    vec4 color = vec4(vColor.rgb * vColor.a, vColor.a);
#ifdef KIND
    const int kind = KIND;
#else
    int kind = int(vShape.w + 0.5);
#endif
    if (kind == 1) {
        color *= texture(glyphs, vUv).r;
    } else {
        float d = BoxDistance(vLocal, vHalf, vShape.x);
        float cover = vShape.z > 0.0 ? 1.0 - smoothstep(-vShape.z, vShape.z, d) : clamp(0.5 - d / pixel, 0.0, 1.0);
        if (vShape.y > 0.0) cover *= clamp(0.5 + (d + vShape.y) / pixel, 0.0, 1.0);
        color *= cover;
        if (kind > 1) color *= Picture(kind - 2, vUv, dx, dy);
    }
    vec2 middle = (clip.xy + clip.zw) * 0.5;
    color *= clamp(0.5 - BoxDistance(vPlace - middle, (clip.zw - clip.xy) * 0.5, clipRadius) / unit, 0.0, 1.0);
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.35, 0.5, 0.15))), vGrey);
    result = color;
})";

// The middle of a box, where no edge is near.
const char* const FILL_FRAGMENT = R"(
flat in float vGrey;
in vec4 vColor;
out vec4 result;
void main() {
    vec3 color = vColor.rgb * vColor.a;
    result = vec4(mix(color, vec3(dot(color, vec3(0.35, 0.5, 0.15))), vGrey), vColor.a);
})";

struct Kit {
    // One that paints everything in few calls. A processor that draws takes all its branches for every pixel, seven pictures among
    // them: there it is one each for the middle of boxes, shapes, glyphs and a picture.
    std::vector<gl::Program> programs;
    gl::Buffer vertices, indices{GL_ELEMENT_ARRAY_BUFFER};
    gl::Layout layout;

    Kit() {
        if (!gl::Context::IsSoftware()) {
            programs.emplace_back("views", VERTEX, FRAGMENT);
            return;
        }
        programs.emplace_back("fill", VERTEX, FILL_FRAGMENT);
        for (const char* kind : {"0", "1", "2"}) programs.emplace_back("views", VERTEX, std::string("#define KIND ") + kind + FRAGMENT);
    }
};
std::unique_ptr<Kit> kit;
const gl::OnClose forgetKit([] { kit.reset(); });

Kit& OpenKit() {
    if (!kit) kit = std::make_unique<Kit>();
    return *kit;
}
}  // namespace

std::vector<glm::vec2> PartOf(FillMode mode, float fill) {
    fill = std::clamp(fill, 0.f, 1.f);
    if (mode == FillMode::Whole || fill >= 1) return {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    if (mode == FillMode::Horizontal) return {{0, 0}, {fill, 0}, {fill, 1}, {0, 1}};
    if (mode == FillMode::Vertical) return {{0, 0}, {1, 0}, {1, fill}, {0, fill}};
    // Clockwise from the top: the corners that the hand has passed, then where it points.
    std::vector<glm::vec2> part{{0.5f, 0.5f}, {0.5f, 1}};
    const std::pair<float, glm::vec2> corners[] = {{0.125f, {1, 1}}, {0.375f, {1, 0}}, {0.625f, {0, 0}}, {0.875f, {0, 1}}};
    for (const auto& [at, corner] : corners)
        if (fill > at) part.push_back(corner);
    const float angle = fill * 2 * glm::pi<float>();
    const glm::vec2 way{std::sin(angle), std::cos(angle)};
    part.push_back(glm::vec2(0.5f) + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y))));
    return part;
}

std::uint32_t Brush::Packed(const glm::vec4& color) const {
    std::uint32_t packed = 0;
    for (int i = 0; i < 4; ++i) {
        const float part = std::clamp(i == 3 ? color.a * alpha : color[i], 0.f, 1.f);
        packed |= static_cast<std::uint32_t>(std::lround(part * 255)) << (8 * i);
    }
    return packed;
}

Brush::Batch& Brush::Current() {
    if (!batches.empty()) {
        Batch& last = batches.back();
        if (last.clip.min == clip.min && last.clip.max == clip.max && last.clipRadius == clipRadius) return last;
    }
    batches.push_back({clip, clipRadius, {}, vertices.size()});
    return batches.back();
}

// Its number in the shader.
float Brush::Use(const std::shared_ptr<Picture>& picture) {
    Batch* batch = &Current();
    auto found = std::find(batch->pictures.begin(), batch->pictures.end(), picture);
    if (found == batch->pictures.end() && batch->pictures.size() == PICTURES) {
        batches.push_back({clip, clipRadius, {}, vertices.size()});
        batch = &batches.back();
        found = batch->pictures.end();
    }
    if (found == batch->pictures.end()) found = batch->pictures.insert(found, picture);
    return static_cast<float>(found - batch->pictures.begin()) + PICTURE;
}

void Brush::Fan(const std::vector<Vertex>& corners) {
    Batch& batch = Current();
    for (std::size_t i = 2; i < corners.size(); ++i)
        for (const Vertex* corner : {&corners[0], &corners[i - 1], &corners[i]}) vertices.push_back(*corner);
    batch.end = vertices.size();
    if (record && corners.front().shape.w >= GLYPH) Record(corners);  // a shape does so as a whole
}

void Brush::Record(const std::vector<Vertex>& corners) const {
    const bool isLetter = corners.front().shape.w == GLYPH, isTurned = std::abs(pose.turn[0].y) > 1e-3f;
    if (corners.front().shape.z > 0 || (isTurned && !isLetter)) return;  // a shadow or a glow; a stroke, that fills no box
    Box box{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
    std::uint32_t strongest = 0;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // The middles of its sides: what is turned doesn't reach into the corners of the box around it.
        const glm::vec2 middle = (corners[i].position + corners[(i + 1) % corners.size()].position) * 0.5f;
        box = {glm::min(box.min, middle), glm::max(box.max, middle)};
        strongest = std::max(strongest, corners[i].color >> 24);
    }
    box = box.Common(clip);
    if (box.max.x <= box.min.x || box.max.y <= box.min.y) return;
    record->push_back({object, box, static_cast<float>(strongest) / 255, isLetter});
}

void Brush::Layers(const std::vector<BoxLayer>& layers, const Box& box, const glm::vec4& tint, float down, float fill, FillMode mode) {
    for (const BoxLayer& layer : layers) {
        const glm::vec2 shift{0, layer.still ? 0 : -down};
        Shape(layer, {box.min + shift, box.max + shift}, tint, fill, mode);
    }
}

void Brush::Shape(const BoxLayer& layer, const Box& whole, const glm::vec4& tint, float fill, FillMode mode) {
    Box box = whole.Inside(layer.inset);
    if (layer.top > 0) box.min.y = std::max(box.max.y - layer.top, whole.min.y);
    if (layer.bottom > 0) box.max.y = std::min(box.min.y + layer.bottom, whole.max.y);
    const glm::vec2 full = box.Size();
    if (full.x <= 0 || full.y <= 0 || fill <= 0) return;
    const float radius = std::min({layer.radius, full.x / 2, full.y / 2});

    glm::vec2 shown = full;
    if (mode == FillMode::Horizontal && fill < 1) {
        // A bar ends where the part of the whole does; its round end needs some room.
        shown.x = std::min(whole.min.x + whole.Size().x * fill - layer.inset.z - box.min.x, full.x);
        if (shown.x <= 0) return;
        box.max.x = box.min.x + std::max(shown.x, std::min(2 * radius, full.x));
    }
    const glm::vec2 half = box.Size() * 0.5f, centre = box.Centre();
    const float margin = std::max(layer.blur, 2 / Screen::PixelsPerUnit());
    const glm::vec2 low = -half - margin, high{std::min(half.x, shown.x - half.x) + margin, half.y + margin};
    const glm::vec4 upper = layer.color * tint, lower = (layer.lowerColor != glm::vec4(0) ? layer.lowerColor : layer.color) * tint;
    const auto corner = [&](const glm::vec2& local, float what = EDGED) {
        const std::uint32_t color = Packed(glm::mix(lower, upper, (local.y - low.y) / (high.y - low.y)));
        return Vertex{pose(centre + local), local, half, {radius, layer.border, layer.blur, what}, glm::vec2(0), grey, color};
    };
    if (record)
        Record({corner(low + margin), corner({high.x - margin, low.y + margin}), corner(high - margin),
                corner({low.x + margin, high.y - margin})});
    const bool isWhole = fill >= 1 || mode == FillMode::Whole, isOpaque = (Packed(upper) & Packed(lower)) >> 24 == 255;
    if (isWhole && isOpaque && std::max({radius, layer.border, layer.blur}) <= 0 && HidesScreen(box)) {
        vertices.clear();
        batches.clear();
        coversScreen = true;
    }
    const float pixel = 1 / (Screen::PixelsPerUnit() * std::max(glm::length(pose.turn[0]), 1e-3f));
    // From here on inwards the edges are out of reach, those of round corners, too.
    const glm::vec2 middle = half - std::max(layer.border, layer.blur) - 2 * pixel - 0.3f * radius;
    constexpr float WORTH_IT = 900;  // pixels of a quarter
    if (!isWhole || std::min(middle.x, middle.y) <= 0 || middle.x * middle.y < WORTH_IT * pixel * pixel) {
        std::vector<Vertex> corners;
        for (const glm::vec2& at : PartOf(mode == FillMode::Horizontal ? FillMode::Whole : mode, fill))
            corners.push_back(corner(glm::mix(low, high, at)));
        return Fan(corners);
    }
    const auto piece = [&](const glm::vec2& from, const glm::vec2& to, float what = EDGED) {
        Fan({corner(from, what), corner({to.x, from.y}, what), corner(to, what), corner({from.x, to.y}, what)});
    };
    piece(low, {high.x, -middle.y});
    piece({low.x, middle.y}, high);
    piece({low.x, -middle.y}, {-middle.x, middle.y});
    piece({middle.x, -middle.y}, {high.x, middle.y});
    if (layer.border > 0) return;
    piece(-middle, middle, !IsUncut({centre - middle, centre + middle}) ? EDGED : isOpaque ? OPAQUE : FILLED);
}

bool Brush::IsUncut(const Box& box) const {
    const Box within = clip.Inside(glm::vec4(0.3f * clipRadius + 2 / Screen::PixelsPerUnit()));
    return within.Contains(pose(box.min)) && within.Contains(pose(box.max)) && within.Contains(pose({box.min.x, box.max.y})) &&
           within.Contains(pose({box.max.x, box.min.y}));
}

bool Brush::HidesScreen(const Box& box) const {
    constexpr float ROUNDING = 0.01f;  // units
    const Box seen = clip.Common({pose(box.min) - ROUNDING, pose(box.max) + ROUNDING});
    return clipRadius <= 0 && pose.turn[0].y == 0 && seen.Contains({0, 0}) && seen.Contains({Screen::WIDTH, Screen::Height()});
}

void Brush::Image(const std::shared_ptr<Picture>& picture, const Box& box, const glm::vec4& tint, const std::vector<glm::vec2>& part,
                  const glm::vec2& offset) {
    if (!picture || box.Size().x <= 0 || box.Size().y <= 0 || picture->WaitsForSitting()) return;
    const glm::vec4 shape{0, 0, 0, Use(picture)};
    const glm::vec2 half = box.Size() * 0.5f;
    const std::uint32_t color = Packed(tint);
    std::vector<Vertex> corners;
    for (const glm::vec2& at : part) {
        const glm::vec2 local = (at - 0.5f) * box.Size();
        corners.push_back({pose(box.Centre() + local), local, half + 1.f, shape, glm::vec2(at.x, 1 - at.y) + offset, grey, color});
    }
    Fan(corners);
}

void Brush::NinePatch(const std::shared_ptr<Picture>& picture, const Box& box, const glm::vec4& tint, const glm::vec4& border) {
    const glm::vec2 pixels(std::max(picture->Width(), 1), std::max(picture->Height(), 1));
    const float shrink =
        std::min({1.f, box.Size().x / std::max(border.x + border.z, 1.f), box.Size().y / std::max(border.y + border.w, 1.f)});
    const float xs[] = {box.min.x, box.min.x + border.x * shrink, box.max.x - border.z * shrink, box.max.x};
    const float ys[] = {box.max.y, box.max.y - border.y * shrink, box.min.y + border.w * shrink, box.min.y};
    const float us[] = {0, border.x / pixels.x, 1 - border.z / pixels.x, 1}, vs[] = {0, border.y / pixels.y, 1 - border.w / pixels.y, 1};
    const glm::vec4 shape{0, 0, 0, Use(picture)};
    const std::uint32_t color = Packed(tint);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const auto corner = [&](int x, int y) {
                return Vertex{pose({xs[x], ys[y]}), glm::vec2(0), glm::vec2(1e6f), shape, {us[x], vs[y]}, grey, color};
            };
            Fan({corner(column, row), corner(column + 1, row), corner(column + 1, row + 1), corner(column, row + 1)});
        }
}

void Brush::Text(const TextLayout& text, const glm::vec2& upperLeft, const Ink& ink) {
    if (ink.shadow != glm::vec2(0)) {
        Ink shadow = ink;
        shadow.color = ink.outlineColor;
        shadow.lowerColor = glm::vec4(0);
        Glyphs(text, upperLeft, shadow, ink.outline, ink.shadow);
    }
    if (ink.outline > 0) {
        Ink line = ink;
        line.color = ink.outlineColor;
        line.lowerColor = glm::vec4(0);
        Glyphs(text, upperLeft, line, ink.outline, glm::vec2(0));
    }
    Glyphs(text, upperLeft, ink, 0, glm::vec2(0));
    for (const TextLayout::Sprite& sprite : text.sprites) {
        const glm::vec2 corner = upperLeft + sprite.upperLeft * glm::vec2(1, -1);
        Image(sprite.picture, {{corner.x, corner.y - sprite.size.y}, {corner.x + sprite.size.x, corner.y}}, {1, 1, 1, ink.color.a},
              PartOf(FillMode::Whole, 1));
    }
}

// Upright text of its true size lands on whole pixels, so that it is sharp. All other is drawn at the next size of a
// coarse scale and stretched, so that a growing text doesn't fill the texture.
void Brush::Glyphs(const TextLayout& text, const glm::vec2& upperLeft, const Ink& ink, float outline, const glm::vec2& shift) {
    const float scale = glm::length(pose.turn[0]);
    if (scale < 1e-3f) return;
    const bool upright = std::abs(pose.turn[0].y) < 1e-4f && std::abs(pose.turn[1].x) < 1e-4f && std::abs(pose.turn[0].x - 1) < 1e-3f;
    const float step = upright ? 1 : std::pow(1.3f, std::ceil(std::log(scale) / std::log(1.3f) - 0.01f));
    const float perUnit = Screen::PixelsPerUnit() * step;  // pixels of the glyph's picture
    const glm::vec4 shape{0, 0, 0, GLYPH};
    const bool gradient = ink.lowerColor.a > 0;
    const std::uint32_t plain = Packed(ink.color);
    for (const TextLayout::Glyph& glyph : text.glyphs) {
        const glm::vec2 pen = upperLeft + glyph.at * glm::vec2(1, -1) + shift;
        Glyphs::Look look{glyph.size * perUnit, outline * text.scale * perUnit, 0, glyph.thick, glyph.slanted};
        glm::vec2 pixel{0};  // of the screen
        if (upright) {
            pixel = pose(pen) * Screen::PixelsPerUnit();
            const float whole = std::floor(pixel.x + 0.125f);
            look.step = std::clamp(static_cast<int>((pixel.x + 0.125f - whole) * 4), 0, 3);
            pixel = {whole, std::round(pixel.y)};
        }
        const engine::Glyphs::Entry& entry = engine::Glyphs::Find(*glyph.font, glyph.number, look);
        if (entry.size.x <= 0) continue;

        const auto top = static_cast<float>(entry.offset.y), left = static_cast<float>(entry.offset.x);
        const glm::vec2 size(entry.size);
        std::uint32_t upper = plain, lower = plain;
        if (glyph.color.a > 0 && outline <= 0) {
            upper = lower = Packed(glyph.color * glm::vec4(1, 1, 1, ink.color.a));
        } else if (gradient) {
            const auto at = [&](float pixels) {
                const TextLayout::Line& line = text.lines[static_cast<std::size_t>(glyph.line)];
                const float down = (line.baseline - pixels / perUnit) / line.height;
                return Packed(glm::mix(ink.color, ink.lowerColor, std::clamp(down * 1.6f - 0.3f, 0.f, 1.f)));
            };
            upper = at(top);
            lower = at(top - size.y);
        }
        const auto corner = [&](float x, float y, std::uint32_t color) {
            const glm::vec2 by{left + x * size.x, top - y * size.y};
            const glm::vec2 place = upright ? (pixel + by) / Screen::PixelsPerUnit() : pose(pen + by / perUnit);
            const glm::vec2 uv = (glm::vec2(entry.place) + glm::vec2(x, y) * size) / static_cast<float>(engine::Glyphs::SIDE);
            return Vertex{place, glm::vec2(x, y), glm::vec2(1), shape, uv, grey, color};
        };
        Fan({corner(0, 0, upper), corner(1, 0, upper), corner(1, 1, lower), corner(0, 1, lower)});
    }
}

void Brush::Begin() {
    lastVertices.swap(vertices);
    lastBatches.swap(batches);
    vertices.clear();
    batches.clear();
    coversScreen = false;
    engine::Glyphs::NewFrame();
    engine::Glyphs::Texture();
}

bool Brush::HasChanged() const {
    return vertices.size() != lastVertices.size() || batches != lastBatches ||
           (!vertices.empty() && std::memcmp(vertices.data(), lastVertices.data(), vertices.size() * sizeof(Vertex)) != 0);
}

// Paints what one call can of the batch; answers the vertex with which it goes on.
std::size_t Brush::Paint(const Batch& batch, std::size_t from) {
    std::vector<gl::Program>& programs = OpenKit().programs;
    const bool isByKind = programs.size() > 1;
    const float kind = vertices[from].shape.w;
    std::size_t end = isByKind ? from : batch.end;
    while (end < batch.end && vertices[end].shape.w == kind) ++end;

    gl::Program& program = programs[std::min(static_cast<std::size_t>(std::max(kind, FILLED) - FILLED), programs.size() - 1)];
    program.Use();
    if (isByKind && kind >= PICTURE) program.Set("picture0", static_cast<int>(kind - PICTURE) + 1);
    program.Set("clip", glm::vec4(batch.clip.min, batch.clip.max));
    program.Set("clipRadius", batch.clipRadius);
    if (kind == OPAQUE) glDisable(GL_BLEND);
    glDrawArrays(GL_TRIANGLES, static_cast<GLint>(from), static_cast<GLsizei>(end - from));
    glEnable(GL_BLEND);
    return end;
}

void Brush::End() {
    if (vertices.empty()) return;
    Kit& tools = OpenKit();
    tools.vertices.Write(vertices);
    tools.layout.Add(tools.vertices, sizeof(Vertex),
                     {{0, 2, offsetof(Vertex, position)},
                      {1, 2, offsetof(Vertex, local)},
                      {2, 2, offsetof(Vertex, half)},
                      {3, 4, offsetof(Vertex, shape)},
                      {4, 2, offsetof(Vertex, uv)},
                      {5, 1, offsetof(Vertex, grey)},
                      {6, 4, offsetof(Vertex, color), GL_UNSIGNED_BYTE}});
    for (gl::Program& program : tools.programs) {
        program.Use();
        program.Set("screen", glm::vec2(Screen::WIDTH, Screen::Height()));
        program.Set("unit", 1 / Screen::PixelsPerUnit());
        program.Set("glyphs", 0);
        for (int i = 0; i < PICTURES; ++i) program.Set(("picture" + std::to_string(i)).c_str(), i + 1);
    }
    std::size_t from = 0;
    for (const Batch& batch : batches) {
        if (batch.end <= from) continue;
        for (const std::shared_ptr<Picture>& picture : batch.pictures) picture->Texture();  // made at first use, which binds others
        for (std::size_t i = 0; i < batch.pictures.size(); ++i) batch.pictures[i]->Texture().Bind(static_cast<int>(i) + 1);
        engine::Glyphs::Texture().Bind(0);
        tools.layout.Bind();  // a picture may have been drawn for its first use
        while (from < batch.end) from = Paint(batch, from);
    }
    glBindVertexArray(0);
}

}  // namespace engine
