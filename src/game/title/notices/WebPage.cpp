#include "game/title/notices/WebPage.h"

#include <cctype>

#include "engine/text/Texts.h"

namespace game {

namespace {

constexpr std::string_view BLANKS = " \t\r\n";

std::string Lowered(std::string_view text) {
    std::string lowered(text);
    for (char& character : lowered) character = static_cast<char>(std::tolower(static_cast<unsigned char>(character)));
    return lowered;
}

std::string Unescaped(std::string text) {
    constexpr std::pair<const char*, const char*> ENTITIES[] = {{"&lt;", "<"},  {"&gt;", ">"},   {"&quot;", "\""},
                                                                {"&#39;", "'"}, {"&nbsp;", " "}, {"&amp;", "&"}};
    for (const auto& [entity, character] : ENTITIES) text = ReplaceAll(std::move(text), entity, character);
    return text;
}

// Empty when the tag has none. Its value stands in quotes.
std::string Attribute(std::string_view tag, const std::string& name) {
    const std::size_t found = Lowered(tag).find(" " + name + "=");
    if (found == std::string::npos) return {};
    const std::string_view value = tag.substr(found + name.size() + 2);
    if (!value.starts_with('"') && !value.starts_with('\'')) return {};
    return Unescaped(std::string(value.substr(1, value.find(value.front(), 1) - 1)));
}

class PageReader {
public:
    WebPage Read(std::string_view html) {
        while (!html.empty()) {
            const std::size_t open = std::min(html.find(unseen.empty() ? "<" : "</"), html.size());
            AddText(html.substr(0, open));
            html.remove_prefix(open);
            const std::string_view ending = html.starts_with("<!--") ? "-->" : ">";
            const std::size_t close = html.find(ending);
            if (close == std::string_view::npos) break;
            ReadTag(html.substr(1, close - 1));
            html.remove_prefix(close + ending.size());
        }
        Begin({});
        return std::move(page);
    }

private:
    void ReadTag(std::string_view tag) {
        using Kind = WebPage::Kind;
        static const std::unordered_map<std::string, Kind> BLOCKS{
            {"h1", Kind::Heading},    {"h2", Kind::Subheading}, {"h3", Kind::Subheading}, {"p", Kind::Paragraph},
            {"div", Kind::Paragraph}, {"li", Kind::Item},       {"a", Kind::Link},        {"hr", Kind::Rule}};
        const bool closes = tag.starts_with('/');
        if (closes) tag.remove_prefix(1);
        const std::string name = Lowered(tag.substr(0, tag.find_first_of(" \t\r\n/")));
        if (!unseen.empty()) {
            if (closes && name == unseen) unseen.clear();
        } else if (!closes && (name == "head" || name == "script" || name == "style")) {
            unseen = name;
        } else if (name == "br") {
            block.text += '\n';
        } else if (const auto kind = BLOCKS.find(name); kind != BLOCKS.end()) {
            Begin(closes ? WebPage::Block{} : WebPage::Block{kind->second, "", Attribute(tag, "id"), Attribute(tag, "href")});
            if (block.kind == Kind::Rule) Begin({});
        }
    }

    // Blanks count once.
    void AddText(std::string_view text) {
        if (!unseen.empty()) return;
        for (const char character : text) {
            if (BLANKS.find(character) == std::string_view::npos) block.text += character;
            else if (!block.text.empty() && BLANKS.find(block.text.back()) == std::string_view::npos) block.text += ' ';
        }
    }

    void Begin(WebPage::Block next) {
        block.text.erase(block.text.find_last_not_of(BLANKS) + 1);
        block.text = Unescaped(std::move(block.text));
        if (!block.text.empty() || block.kind == WebPage::Kind::Rule) page.blocks.push_back(std::move(block));
        block = std::move(next);
    }

    WebPage page;
    WebPage::Block block;  // that is being read
    std::string unseen;    // the element whose content is skipped
};

}  // namespace

WebPage WebPage::Parse(std::string_view html) { return PageReader().Read(html); }

}  // namespace game
