#pragma once

#include "game/Prelude.h"

namespace game {

// What the game shows of a page of HTML: its headings, paragraphs, list items, links and rules, one below the other.
// Other elements give only their text, and nothing in a page is run.
struct WebPage {
    enum class Kind { Heading, Subheading, Paragraph, Item, Link, Rule };

    struct Block {
        Kind kind = Kind::Paragraph;
        std::string text;
        std::string id;       // of its element
        std::string address;  // of a link
    };

    std::vector<Block> blocks;

    static WebPage Parse(std::string_view html);
};

}  // namespace game
