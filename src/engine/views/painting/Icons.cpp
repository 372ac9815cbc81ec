// Pictures from content/icons.json, whose shapes the font library fills.
#include <sstream>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/records/Files.h"
#include "engine/views/letters/Fonts.h"
#include "engine/views/painting/Theme.h"

namespace engine {

namespace {
constexpr int SIDE = 192;                 // pixels of an icon
constexpr float FIELD = 100, MARGIN = 6;  // units of a recipe; the margin is for the outline

// Where an icon lies on the field of another.
struct Placement {
    glm::vec2 at{FIELD / 2};  // of its middle
    float scale = 1;
    float turn = 0;  // degrees, clockwise

    glm::vec2 Of(const glm::vec2& point) const {
        const glm::vec2 from = (point - FIELD / 2) * scale;
        const float sine = std::sin(glm::radians(turn)), cosine = std::cos(glm::radians(turn));
        return at + glm::vec2(from.x * cosine - from.y * sine, from.x * sine + from.y * cosine);
    }
    Placement Of(const Placement& inner) const { return {Of(inner.at), scale * inner.scale, turn + inner.turn}; }
};

// A path, or another icon.
struct IconLayer : Placement {
    std::string path;
    float line = 0;
    glm::vec4 color{1}, lowerColor{0};
    std::string icon;

    void Describe(Fields& f) { FIELDS(path, line, color, lowerColor, icon, at, scale, turn); }
};
struct Icon {
    float outline = 0;
    std::vector<IconLayer> layers;

    void Describe(Fields& f) { FIELDS(outline, layers); }
};

// Contours as the font library takes them: 26.6 numbers, y upwards.
class Path {
public:
    Path(const std::string& text, const Placement& place) : place(place) {
        std::istringstream in(text);
        for (char command; in >> command;) Add(command, in);
        EndContour(false);
    }

    FT_Outline Outline() {
        FT_Outline outline{};
        outline.n_points = static_cast<short>(points.size());
        outline.n_contours = static_cast<short>(ends.size());
        outline.points = points.data();
        outline.tags = tags.data();
        outline.contours = ends.data();
        outline.flags = FT_OUTLINE_EVEN_ODD_FILL;
        return outline;
    }
    std::vector<bool> isOpen;  // of each contour

private:
    static constexpr char ON = 1, CUBIC = 2, CONIC = 0;

    void Point(float x, float y, char tag = ON) {
        const float scale = SIDE / (FIELD + 2 * MARGIN) * 64;
        const glm::vec2 at = place.Of(glm::vec2(x, y));
        points.push_back({std::lround((at.x + MARGIN) * scale), std::lround((FIELD + MARGIN - at.y) * scale)});
        tags.push_back(tag);
    }
    void EndContour(bool closed) {
        const auto from = ends.empty() ? 0 : static_cast<std::size_t>(ends.back()) + 1;
        if (points.size() == from) return;
        ends.push_back(static_cast<short>(points.size() - 1));
        isOpen.push_back(!closed);
    }

    void Add(char command, std::istream& in) {
        const auto next = [&in] {
            float number = 0;
            if (!(in >> number)) throw std::runtime_error("a number is missing in the path");
            return number;
        };
        const auto point = [&](char tag) {
            const float x = next(), y = next();
            Point(x, y, tag);
        };
        switch (command) {
            case 'M': EndContour(false); return point(ON);
            case 'L': return point(ON);
            case 'Q': point(CONIC); return point(ON);
            case 'C':
                point(CUBIC);
                point(CUBIC);
                return point(ON);
            case 'Z': return EndContour(true);
            case 'O': {
                const float x = next(), y = next(), r = next();
                return Rounded(x - r, y - r, 2 * r, 2 * r, r);
            }
            case 'R': {
                const float x = next(), y = next(), width = next(), height = next(), r = next();
                return Rounded(x, y, width, height, r);
            }
            case 'S': {
                const float x = next(), y = next(), outer = next(), inner = next(), count = next();
                return Star(x, y, outer, inner, count);
            }
            case 'P': {
                const float x = next(), y = next(), r = next(), count = next();
                return Star(x, y, r, r * std::cos(glm::pi<float>() / count), count);
            }
            default: throw std::runtime_error(std::string("the path has an unknown command ") + command);
        }
    }

    void Rounded(float x, float y, float width, float height, float r) {
        EndContour(false);
        const float k = r * 0.4477f;  // from a corner to the handles of a quarter circle
        Point(x + r, y), Point(x + width - r, y);
        Point(x + width - k, y, CUBIC), Point(x + width, y + k, CUBIC), Point(x + width, y + r);
        Point(x + width, y + height - r);
        Point(x + width, y + height - k, CUBIC), Point(x + width - k, y + height, CUBIC), Point(x + width - r, y + height);
        Point(x + r, y + height);
        Point(x + k, y + height, CUBIC), Point(x, y + height - k, CUBIC), Point(x, y + height - r);
        Point(x, y + r);
        Point(x, y + k, CUBIC), Point(x + k, y, CUBIC), Point(x + r, y);
        EndContour(true);
    }

    void Star(float x, float y, float outer, float inner, float count) {
        EndContour(false);
        for (int i = 0; i < static_cast<int>(2 * count); ++i) {
            const float angle = static_cast<float>(i) * glm::pi<float>() / count, r = i % 2 ? inner : outer;
            Point(x + r * std::sin(angle), y - r * std::cos(angle));
        }
        EndContour(true);
    }

    Placement place;
    std::vector<FT_Vector> points;
    // Signed or not, as the font library's version has it.
    std::vector<std::remove_pointer_t<decltype(FT_Outline::tags)>> tags;
    std::vector<std::remove_pointer_t<decltype(FT_Outline::contours)>> ends;
};

// How much of each pixel is covered, a byte each, rows from the top; nothing outside the bounds.
struct Cover {
    std::vector<std::uint8_t> bytes = std::vector<std::uint8_t>(SIDE * SIDE);
    int left = SIDE, top = SIDE, right = 0, bottom = 0;

    void Fill(FT_Outline& outline) {
        FT_BBox box;
        FT_Outline_Get_CBox(&outline, &box);
        const auto pixel = [](FT_Pos at) { return std::clamp(static_cast<int>(at >> 6), 0, SIDE); };
        left = std::min(left, pixel(box.xMin));
        right = std::max(right, pixel(box.xMax + 64));
        top = std::min(top, SIDE - pixel(box.yMax + 64));
        bottom = std::max(bottom, SIDE - pixel(box.yMin));
        FT_Bitmap bitmap{};
        bitmap.width = bitmap.rows = SIDE;
        bitmap.pitch = SIDE;
        bitmap.buffer = bytes.data();
        bitmap.num_grays = 256;
        bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
        FT_Outline_Get_Bitmap(FontLibrary(), &outline, &bitmap);
    }
    void Add(const Cover& other) {
        for (int y = other.top; y < other.bottom; ++y)
            for (int x = other.left; x < other.right; ++x) {
                const auto at = static_cast<std::size_t>(y * SIDE + x);
                bytes[at] = std::max(bytes[at], other.bytes[at]);
            }
        left = std::min(left, other.left), top = std::min(top, other.top);
        right = std::max(right, other.right), bottom = std::max(bottom, other.bottom);
    }
};

// A line of this width along the path, or around what it fills.
Cover Stroked(Path& path, float width) {
    Cover cover;
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(FontLibrary(), &stroker);
    const float radius = width / 2 * SIDE / (FIELD + 2 * MARGIN) * 64;
    FT_Stroker_Set(stroker, std::lround(radius), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Outline whole = path.Outline();
    short from = 0;
    for (int contour = 0; contour < whole.n_contours; ++contour) {
        // Each for itself: crossing lines make no holes.
        FT_Outline part = whole;
        auto end = whole.contours[contour];
        end -= from;
        part.points += from;
        part.tags += from;
        part.n_points = static_cast<short>(end + 1);
        part.n_contours = 1;
        part.contours = &end;
        FT_Stroker_Rewind(stroker);
        FT_Stroker_ParseOutline(stroker, &part, path.isOpen[static_cast<std::size_t>(contour)]);
        FT_UInt points = 0, contours = 0;
        FT_Stroker_GetCounts(stroker, &points, &contours);
        FT_Outline line;
        FT_Outline_New(FontLibrary(), points, static_cast<FT_Int>(contours), &line);
        line.n_points = line.n_contours = 0;
        FT_Stroker_Export(stroker, &line);
        Cover own;
        own.Fill(line);
        FT_Outline_Done(FontLibrary(), &line);
        cover.Add(own);
        from = static_cast<short>(whole.contours[contour] + 1);
    }
    FT_Stroker_Done(stroker);
    return cover;
}

class Sheet {
public:
    Pixels picture{SIDE, SIDE};

    void Lay(const Cover& cover, const glm::vec4& upper, const glm::vec4& lower) {
        for (int y = cover.top; y < cover.bottom; ++y) {
            const float down = static_cast<float>(y - cover.top) / static_cast<float>(cover.bottom - cover.top);
            const glm::vec4 ink = glm::mix(upper, lower, down);
            for (int x = cover.left; x < cover.right; ++x)
                if (const std::uint8_t part = cover.bytes[static_cast<std::size_t>(y * SIDE + x)])
                    Blend(picture.At(x, y), ink, ink.a * static_cast<float>(part) / 255);
        }
    }

private:
    static void Blend(std::uint8_t* pixel, const glm::vec4& ink, float alpha) {
        const float under = static_cast<float>(pixel[3]) / 255 * (1 - alpha), sum = alpha + under;
        if (sum <= 0) return;
        for (int i = 0; i < 3; ++i)
            pixel[i] = static_cast<std::uint8_t>((ink[i] * 255 * alpha + static_cast<float>(pixel[i]) * under) / sum + 0.5f);
        pixel[3] = static_cast<std::uint8_t>(sum * 255 + 0.5f);
    }
};

const OrderedMap<std::string, Icon>& Icons() {
    static const OrderedMap<std::string, Icon> icons = [] {
        OrderedMap<std::string, Icon> read;
        World::Try("icons.json", [&] { FromValue(Value::Parse(Files::Read(Content::Folder() + "/icons.json"), true), read); });
        return read;
    }();
    return icons;
}

void Draw(const std::string& key, const Placement& place, Sheet& sheet, int depth = 0) {
    constexpr int DEEPEST = 8;
    if (depth > DEEPEST) throw std::runtime_error("the icon " + key + " is a part of itself");
    const Icon& icon = Icons().at(key);
    if (icon.outline > 0) {
        const glm::vec4 color = Theme::Color("bark");
        for (const IconLayer& layer : icon.layers) {
            if (!layer.icon.empty()) continue;  // it has an outline of its own
            Path path(layer.path, place);
            sheet.Lay(Stroked(path, (layer.line + 2 * icon.outline) * place.scale), color, color);
        }
    }
    for (const IconLayer& layer : icon.layers) {
        if (!layer.icon.empty()) {
            Draw(layer.icon, place.Of(layer), sheet, depth + 1);
            continue;
        }
        Path path(layer.path, place);
        Cover cover;
        FT_Outline outline = path.Outline();
        if (layer.line > 0) cover = Stroked(path, layer.line * place.scale);
        else cover.Fill(outline);
        sheet.Lay(cover, layer.color, layer.lowerColor.a > 0 ? layer.lowerColor : layer.color);
    }
}

Pixels DrawNamed(const std::string& key) {
    Sheet sheet;
    World::Try(key, [&] { Draw(key, {}, sheet); });
    return std::move(sheet.picture);
}

Picture::Sketch SketchOf(const std::string& key) {
    if (!Icons().contains(key)) return {};
    return {{SIDE, SIDE}, [key] { return DrawNamed(key); }};
}

[[maybe_unused]] const bool known = (Picture::AddSource(&SketchOf), true);
}  // namespace

}  // namespace engine
