#include <filesystem>

#include <gtest/gtest.h>

#include "engine/content/Catalogue.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/records/Preferences.h"
#include "game/Play.h"
#include "game/shell/start/DownloadPopUpViewController.h"

using namespace game;

namespace {

TEST(Download, SaysHowMuch) {
    const std::pair<std::int64_t, const char*> cases[] = {
        {1048576, "1.00MB"}, {1023999, "1000.00KB"}, {1572864000, "1.46GB"}, {500000, "488.28KB"}};
    for (const auto& [bytes, text] : cases) EXPECT_EQ(DownloadPopUpViewController::FileSizeToString(bytes), text);
}

// A copy of the content whose maps lie only on the server.
TEST(Download, BringsWhatIsMissingBeforeTheGameBegins) {
    const std::string folder = Files::DataFolder() + "/content", server = Files::DataFolder() + "/server";
    const std::string maps = server + "/templates/maps/meadow/Meadow_1.json";
    std::filesystem::copy(Content::BuiltFolder(), folder, std::filesystem::copy_options::recursive);
    Files::Write(folder + "/labels.json", R"({"maps": {"files": ["templates/maps/"], "remote": true}})");
    Files::Write(folder + "/catalogue.json", Catalogue::Scan(folder).ToJson());
    std::filesystem::create_directories(server + "/templates");
    std::filesystem::rename(folder + "/templates/maps", server + "/templates/maps");
    Content::remoteFolder = server;
    Content::SetFolder(folder);
    Content::allDelivered = false;
    EXPECT_THROW(Content::GetTemplate("Meadow_1"), std::runtime_error);

    Scene::Load("StartLoadingScene");
    Play("until DownloadButton 10; set offline true; press DownloadButton 1; press CloseErrorButton 1; set offline false");

    const std::string whole = Files::Read(maps);
    Files::Write(maps, "{\"entries\": {}}");  // damaged on its way
    Play("press DownloadButton 1; until CloseErrorButton 10");
    EXPECT_FALSE(Preferences::Has("DownloadInited"));
    Files::Write(maps, whole);
    Play("press CloseErrorButton 1; until StartButton 10");  // it tries again
    EXPECT_EQ(Preferences::GetText("DownloadInited"), "True");
    EXPECT_TRUE(Content::GetTemplate("Meadow_1"));
}

}  // namespace
