#include <filesystem>

#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "game/data/tables/Tables.h"

using namespace game;
namespace fs = std::filesystem;

// There is no game without its tables: it ends with the name of the one that it lacks.
TEST(RequiredTables, AreNamedWhenTheyAreMissingOrCut) {
    const std::string content = Files::DataFolder() + "/content", tables = content + "/tables/";
    const auto problem = [&] {
        Content::SetFolder(Content::BuiltFolder());
        Content::Table("world");  // forgets what the other folder held
        Content::SetFolder(content);
        try {
            Tables::Require();
        } catch (const std::exception& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    fs::create_directories(content);
    fs::copy(Content::BuiltFolder() + "/tables", tables, fs::copy_options::recursive);
    EXPECT_EQ(problem(), "");
    const std::string heroes = Files::Read(tables + "heroes.json");
    Files::Write(tables + "heroes.json", heroes.substr(0, heroes.size() / 2));
    EXPECT_TRUE(problem().starts_with("content/tables/heroes.json: ")) << problem();
    Files::Write(tables + "heroes.json", heroes);
    Files::Remove(tables + "store.json");
    EXPECT_EQ(problem(), "content/tables/store.json is missing.");
}
