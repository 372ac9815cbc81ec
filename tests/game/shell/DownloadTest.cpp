#include <filesystem>

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/records/Preferences.h"
#include "engine/views/input/Finger.h"
#include "game/shell/start/DownloadPopUpViewController.h"
#include "services/Device.h"

using namespace game;

namespace {

bool ShowsWithin(const char* name, double seconds) {
    return World::RunUntil(
        [name] {
            const Ref<Object> found = Object::FindAnywhere(name);
            return found && Finger::Obstacle(found).empty();
        },
        seconds);
}

TEST(Download, SaysHowMuch) {
    const std::pair<std::int64_t, const char*> cases[] = {
        {1048576, "1.00MB"}, {1023999, "1000.00KB"}, {1572864000, "1.46GB"}, {500000, "488.28KB"}};
    for (const auto& [bytes, text] : cases) EXPECT_EQ(DownloadPopUpViewController::FileSizeToString(bytes), text);
}

// A copy of the content whose maps have to be fetched.
TEST(Download, BringsWhatIsMissingBeforeTheGameBegins) {
    const std::string folder = Files::DataFolder() + "/content", maps = folder + "/templates/maps/meadow/Meadow_1.json";
    std::filesystem::copy(Content::BuiltFolder(), folder, std::filesystem::copy_options::recursive);
    Files::Write(folder + "/labels.json", R"({"maps": {"files": ["templates/maps/"], "remote": true}})");
    Content::SetFolder(folder);
    Content::allDelivered = false;
    EXPECT_THROW(Content::GetTemplate("Meadow_1"), std::runtime_error);

    Scene::Load("StartLoadingScene");
    ASSERT_TRUE(ShowsWithin("DownloadButton", 10));
    services::Device::hasNetwork = false;
    Finger::Press("DownloadButton");
    ASSERT_TRUE(ShowsWithin("CloseErrorButton", 1));
    Finger::Press("CloseErrorButton");
    services::Device::hasNetwork = true;

    const std::string whole = Files::Read(maps);
    Files::Write(maps, "{\"entries\": {}}");  // damaged on its way
    ASSERT_TRUE(ShowsWithin("DownloadButton", 1));
    Finger::Press("DownloadButton");
    ASSERT_TRUE(ShowsWithin("CloseErrorButton", 10));
    EXPECT_FALSE(Preferences::Has("DownloadInited"));
    Files::Write(maps, whole);
    Finger::Press("CloseErrorButton");  // tries again

    EXPECT_TRUE(ShowsWithin("StartButton", 10));
    EXPECT_EQ(Preferences::GetText("DownloadInited"), "True");
    EXPECT_TRUE(Content::GetTemplate("Meadow_1"));
}

}  // namespace
