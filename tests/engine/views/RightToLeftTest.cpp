#include <gtest/gtest.h>

#include "engine/views/letters/CharacterKind.h"
#include "engine/views/letters/RightToLeft.h"

using namespace engine;

namespace {

std::string Seen(std::string_view text) {
    const std::u32string characters = ToCharacters(text);
    std::u32string seen;
    for (std::size_t place : RightToLeft::Order(characters)) seen += characters[place];
    return FromCharacters(seen);
}

TEST(RightToLeft, NamesStandInTheirOrder) {
    EXPECT_EQ(Seen("Ann and \u05d0\u05d1\u05d2 \u05d3 won"), "Ann and \u05d3 \u05d2\u05d1\u05d0 won");
    EXPECT_EQ(Seen("\u05d0\u05d1 12 Ann \u05d2"), "\u05d2 Ann 12 \u05d1\u05d0");
    EXPECT_EQ(Seen("Lv. 12: Ann"), "Lv. 12: Ann");

    std::u32string salam = U"\u0633\u0644\u0627\u0645";  // seen, lam with alef, meem alone
    RightToLeft::Join(salam);
    EXPECT_EQ(salam, std::u32string({0xFEB3, 0xFEFC, 0, 0xFEE1}));
}

}  // namespace
