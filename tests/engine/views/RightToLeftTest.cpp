#include <gtest/gtest.h>

#include "engine/views/letters/CharacterKind.h"
#include "engine/views/letters/RightToLeft.h"

using namespace engine;

namespace {

// From left to right.
std::string Seen(std::string_view text) {
    std::u32string characters = ToCharacters(text), seen;
    for (std::size_t place : RightToLeft::Order(RightToLeft::Join(characters)))
        if (characters[place]) seen += characters[place];
    return FromCharacters(seen);
}

TEST(RightToLeft, NamesStandInTheirOrder) {
    for (const auto& [written, seen] : {
             std::pair("Ann and \u05d0\u05d1\u05d2 \u05d3 won", "Ann and \u05d3 \u05d2\u05d1\u05d0 won"),
             {"\u05d0\u05d1 12 Ann \u05d2", "\u05d2 Ann 12 \u05d1\u05d0"},
             {"Lv. 12: Ann", "Lv. 12: Ann"},
             {"\u202eAnn won", "Ann won"},
             {"\u05d0\u05d1 (\u05d2) [Ann]", "[Ann] (\u05d2) \u05d1\u05d0"},
             {"\u0633\u0644\u0627\u0645", "\ufee1\ufefc\ufeb3"},                    // seen, lam with alef, meem alone
             {"\u0628\u0679", "\ufb67\ufe91"},                                      // Urdu
             {"\u0645\u062d\u0640\u0640\u062f", "\ufeaa\u0640\u0640\ufea4\ufee3"},  // stretched
         })
        EXPECT_EQ(Seen(written), seen);
}

}  // namespace
