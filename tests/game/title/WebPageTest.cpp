#include <gtest/gtest.h>

#include "engine/text/Texts.h"
#include "game/title/notices/WebPage.h"
#include "game/title/settings/SettingMenuViewController.h"

using namespace game;

namespace {

std::string Shown(std::string_view html) {
    std::string blocks;
    for (const WebPage::Block& block : WebPage::Parse(html).blocks)
        blocks += Format("[{0} {1}{2}]", "HSPILR"[static_cast<int>(block.kind)] + std::string(), block.text, block.address);
    return blocks;
}

TEST(WebPages, ShowTheirTextAndRunNothing) {
    const std::pair<const char*, const char*> pages[] = {
        {"<H1>News</H1> <p>One\n   <b>bold</b> word<br>more", "[H News][P One bold word\nmore]"},
        {"<head><title>x</title></head><script>if (a<b) run()</script><li>Item</li><hr>", "[I Item][R ]"},
        {"<a href='game:shop'>Go </a><!-- <p>old</p> -->", "[L Gogame:shop]"},
        {"&amp;lt; &lt;b&gt;", "[P &lt; <b>]"},
        {"cut <a href=\"", "[P cut]"},
        {"<><//></><a href=>x", "[L x]"},
    };
    for (const auto& [html, shown] : pages) EXPECT_EQ(Shown(html), shown) << html;
}

TEST(WebPages, AnAnswerCantChangeTheAddressItIsPartOf) {
    EXPECT_EQ(SettingMenuViewController::EscURL("a b/&c=+é"), "a%20b%2F%26c%3D%2B%C3%A9");
}

}  // namespace
