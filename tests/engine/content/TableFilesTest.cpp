#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"

using namespace engine;

namespace {

std::string TableOf(const std::vector<std::pair<std::string, std::string>>& files) {
    const std::string folder = Files::DataFolder() + "/content";
    for (const auto& [path, text] : files) Files::Write(folder + "/tables/" + path, text);
    Content::SetFolder(folder);
    return Content::Table("foes")->ToJson();
}

TEST(TableFiles, AreJoinedAndRowsChangeWhatTheyUse) {
    EXPECT_EQ(TableOf({{"foes.json", R"({"Cub": {"use": ["Wolf", "Small"], "tags": ["young"], "stats": {"bite": 1}}})"},
                       {"foes/Wild.json", R"({"shared": {"Small": {"stats": {"health": 2}}},
                                              "Wolf": {"tags": ["grey", "wild"], "stats": {"health": 9, "bite": 4, "speed": 6}}})"},
                       {"foes_rare/Wild.json", R"({"Yeti": {}})"}}),
              R"({"Cub":{"tags":["young"],"stats":{"health":2,"bite":1,"speed":6}},)"
              R"("Wolf":{"tags":["grey","wild"],"stats":{"health":9,"bite":4,"speed":6}}})");
}

TEST(TableFiles, NameTheirMistakesAndKeepTheRest) {
    ExpectLog("content/tables/foes/B.json: Hen: tables/foes/A.json has such a row already");
    ExpectLog("content/tables/foes/B.json: Egg: use: Hen is no row, or uses this one");
    ExpectLog("content/tables/foes/B.json: Egg: use: Fox is no row");
    EXPECT_EQ(TableOf({{"foes/A.json", R"({"Hen": {"use": "Egg", "legs": 2}})"},
                       {"foes/B.json", R"({"Hen": {"legs": 3}, "Egg": {"use": ["Hen", "Fox"], "legs": 0}})"}}),
              R"({"Hen":{"legs":2},"Egg":{"legs":0}})");
}

}  // namespace
