#include "engine/views/letters/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/Engine.h"

namespace engine {

namespace {
struct Key {
    const Font* font;
    unsigned glyph;
    std::uint32_t pixels, outline;  // in 64ths
    int look;

    bool operator==(const Key&) const = default;
};
struct Hash {
    std::size_t operator()(const Key& key) const {
        std::size_t hash = std::hash<const void*>()(key.font);
        for (std::size_t part : {std::size_t(key.glyph), std::size_t(key.pixels), std::size_t(key.outline), std::size_t(key.look)})
            hash = hash * 1000003 ^ part;
        return hash;
    }
};

std::unordered_map<Key, Glyphs::Entry, Hash> entries;
gl::Texture texture;
glm::ivec2 next{1, 1};  // where the next one goes
int rowHeight = 0;
bool full = false;

constexpr int GAP = 1;  // pixels between two of them

std::uint32_t In64ths(float pixels) { return static_cast<std::uint32_t>(std::lround(pixels * 64)); }
}  // namespace

const gl::Texture& Glyphs::Texture() {
    if (!texture) {
        Empty();  // of glyphs that were laid out while nothing could be drawn
        static const gl::OnClose forget(&Empty);
        const std::vector<std::uint8_t> clear(static_cast<std::size_t>(SIDE) * SIDE);
        texture = gl::Texture(SIDE, SIDE, gl::Texture::Format::Red, clear.data());
    }
    return texture;
}

void Glyphs::Empty() {
    texture = {};
    entries.clear();
    next = {1, 1};
    rowHeight = 0;
    full = false;
}

void Glyphs::NewFrame() {
    if (full) Empty();
}

bool Glyphs::Reserve(const glm::ivec2& size, glm::ivec2& place) {
    if (next.x + size.x + GAP > SIDE) {
        next = {1, next.y + rowHeight + GAP};
        rowHeight = 0;
    }
    if (next.y + size.y + GAP > SIDE || size.x + 2 * GAP > SIDE) return false;
    place = next;
    next.x += size.x + GAP;
    rowHeight = std::max(rowHeight, size.y);
    return true;
}

const Glyphs::Entry& Glyphs::Find(Font& font, unsigned glyph, const Look& look) {
    const Key key{&font, glyph, In64ths(look.pixels), In64ths(look.outline), look.step * 4 + look.thick * 2 + look.slanted};
    const auto [entry, isNew] = entries.try_emplace(key);
    if (isNew) entry->second = Draw(font, glyph, look);
    return entry->second;
}

Glyphs::Entry Glyphs::Draw(Font& font, unsigned number, const Look& look) {
    Entry entry;
    FT_Face face = font.face;
    if (FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(In64ths(look.pixels)), 72, 72) ||
        FT_Load_Glyph(face, number, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return entry;
    FT_Outline& outline = face->glyph->outline;
    if (look.thick) {
        const auto strength = static_cast<FT_Pos>(look.pixels * 64 * 0.045f);
        FT_Outline_Embolden(&outline, strength);
        FT_Outline_Translate(&outline, -strength / 2, -strength / 2);
    }
    if (look.slanted) {
        FT_Matrix shear{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&outline, &shear);
    }
    FT_Outline_Translate(&outline, look.step * 16, 0);

    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return entry;
    if (look.outline > 0) {
        static FT_Stroker stroker = [face] {
            FT_Stroker made = nullptr;
            FT_Stroker_New(face->glyph->library, &made);
            return made;
        }();
        FT_Stroker_Set(stroker, static_cast<FT_Fixed>(In64ths(look.outline)), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, 0, 1);
    }
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1)) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        const glm::ivec2 size{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
        if (size.x > 0 && size.y > 0) {
            if (Reserve(size, entry.place)) {
                std::vector<std::uint8_t> rows;
                for (int y = 0; y < size.y; ++y)
                    rows.insert(rows.end(), bitmap.buffer + y * bitmap.pitch, bitmap.buffer + y * bitmap.pitch + size.x);
                texture.Write(entry.place.x, entry.place.y, size.x, size.y, rows.data());
                entry.size = size;
                entry.offset = {drawn->left, drawn->top};
            } else {
                full = true;  // emptied before the next picture
            }
        }
    }
    FT_Done_Glyph(glyph);
    return entry;
}

}  // namespace engine
