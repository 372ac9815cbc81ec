#include "engine/views/letters/Fonts.h"

#include <filesystem>

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/views/letters/CharacterKind.h"
#include "engine/views/painting/Theme.h"

namespace engine {

// Kept to the process's end: fonts in static places may outlive any other owner.
FT_Library FontLibrary() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("fonts can't be read on this machine");
        return made;
    }();
    return library;
}

namespace {
// Paths of all fonts by file name: an installed game's own, and the system's.
const std::map<std::string, std::string>& SystemFonts() {
    static const std::map<std::string, std::string> files = [] {
        std::map<std::string, std::string> found;
        namespace fs = std::filesystem;
        std::vector<fs::path> folders{Content::Folder() + "/fonts",
                                      "/usr/share/fonts",
                                      "/usr/local/share/fonts",
                                      "/system/fonts",
                                      "/Library/Fonts",
                                      "C:/Windows/Fonts"};
        if (const char* home = std::getenv("HOME")) folders.emplace_back(fs::path(home) / ".local/share/fonts");
        for (const fs::path& folder : folders) {
            std::error_code error;
            for (fs::recursive_directory_iterator at(folder, fs::directory_options::skip_permission_denied, error), end;
                 !error && at != end; at.increment(error)) {
                const std::string kind = at->path().extension().string();
                if (kind == ".ttf" || kind == ".otf" || kind == ".ttc") found.emplace(at->path().filename().string(), at->path().string());
            }
        }
        return found;
    }();
    return files;
}

// For a character that the theme's fonts lack: the plain sans fonts first.
std::vector<std::string> LastResorts() {
    std::vector<std::string> names;
    for (const char* part : {"NotoSans", "Noto", ""})
        for (const auto& [name, path] : SystemFonts())
            if (name.starts_with(part) && name.find("Regular") != std::string::npos &&
                std::find(names.begin(), names.end(), name) == names.end())
                names.push_back(name);
    return names;
}
}  // namespace

Font::Font(const std::string& path, int index) {
    if (FT_New_Face(FontLibrary(), path.c_str(), index, &face)) throw std::runtime_error("the font can't be read: " + path);
    const float em = face->units_per_EM > 0 ? static_cast<float>(face->units_per_EM) : 1000;
    if (const unsigned capital = GlyphOf('H'); capital && !FT_Load_Glyph(face, capital, FT_LOAD_NO_SCALE))
        capHeight = static_cast<float>(face->glyph->metrics.horiBearingY) / em;
}

Font::~Font() { FT_Done_Face(face); }

unsigned Font::GlyphOf(char32_t character) {
    const auto [entry, isNew] = glyphs.try_emplace(character, 0);
    if (isNew) entry->second = FT_Get_Char_Index(face, character);
    return entry->second;
}

const Font::Width& Font::WidthOf(unsigned glyph) {
    const auto [entry, isNew] = widths.try_emplace(glyph);
    if (isNew && !FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE)) {
        const FT_Glyph_Metrics& found = face->glyph->metrics;
        const auto share = [&](FT_Pos units) { return static_cast<float>(units) / static_cast<float>(face->units_per_EM); };
        entry->second = {share(found.horiAdvance), share(found.horiBearingX), share(found.horiAdvance - found.horiBearingX - found.width)};
    }
    return entry->second;
}

float Font::Kerning(unsigned left, unsigned right) {
    FT_Vector by{0, 0};
    if (!FT_HAS_KERNING(face) || FT_Get_Kerning(face, left, right, FT_KERNING_UNSCALED, &by)) return 0;
    return static_cast<float>(by.x) / static_cast<float>(face->units_per_EM);
}

std::shared_ptr<Font> Fonts::Open(const std::string& fileName) {
    static std::map<std::string, std::shared_ptr<Font>> open;
    const auto [entry, isNew] = open.try_emplace(fileName);
    if (!isNew) return entry->second;
    const auto path = SystemFonts().find(fileName);
    if (path == SystemFonts().end()) return nullptr;
    World::Try(fileName, [&] { entry->second = std::make_shared<Font>(path->second); });
    return entry->second;
}

Fonts::Glyph Fonts::Find(const std::string& family, bool bold, char32_t character) {
    struct Key {
        std::string family;
        bool bold;
        char32_t character;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Key& key) const {
            return std::hash<std::string>()(key.family) ^ (key.character * 2654435761u) ^ (key.bold ? 1u : 0u);
        }
    };
    static std::unordered_map<Key, Glyph, Hash> known;
    static int knownTheme = -1;
    if (std::exchange(knownTheme, Theme::version) != Theme::version) known.clear();
    const auto [entry, isNew] = known.try_emplace(Key{family, bold, character});
    Glyph& glyph = entry->second;
    if (!isNew) return glyph;

    const auto& fonts = Theme::Current().fonts;
    if (const auto swaps = Theme::Current().standIns.find(family); swaps != Theme::Current().standIns.end())
        if (const auto swap = swaps->second.find(FromCharacters({&character, 1})); swap != swaps->second.end())
            character = ToCharacters(swap->second).at(0);
    const auto look = [&](const std::vector<std::string>& names, bool isBold) {
        for (const std::string& name : names) {
            const std::shared_ptr<Font> font = Open(name);
            const unsigned number = font ? font->GlyphOf(character) : 0;
            if (!number) continue;
            glyph = {font, number, isBold};
            return true;
        }
        return false;
    };
    if (bold && look(fonts.Get(family + " bold"), false)) return glyph;
    if (look(fonts.Get(family), bold) || look(fonts.Get("fallback"), bold) || look(LastResorts(), bold)) return glyph;
    if (character != U'\uFFFD' && character != U'?') glyph = Find(family, bold, Find(family, bold, U'\uFFFD').number ? U'\uFFFD' : U'?');
    return glyph;
}

}  // namespace engine
