#include <filesystem>

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"

using namespace engine;

namespace {

TEST(Samples, CanBeUsedAsByAPlayer) {
    const std::string folder = Files::DataFolder() + "/content";  // the game's theme and parts, and two screens made of them
    std::filesystem::copy(Content::BuiltFolder(), folder, std::filesystem::copy_options::recursive);
    std::filesystem::copy(Content::BuiltFolder() + "/../tests/engine/views/samples", folder + "/views");
    Content::SetFolder(folder);
    Instantiate(Content::GetTemplate("Sample_Home"));
    World::Frame();
    EXPECT_EQ(Finger::Read("worldTab"), "on");
    Finger::Press("heroTab");
    EXPECT_EQ(Finger::Read("worldTab") + " " + Finger::Read("heroTab"), "off on");
    EXPECT_EQ(Finger::Read("coins"), "128.5k");
    Finger::Press("playButton");

    const Ref<Object> question = Instantiate(Content::GetTemplate("Sample_Confirm"));
    World::Frame();
    EXPECT_THROW(Finger::Press("playButton"), std::runtime_error);
    bool confirmed = false;
    question->FindDeep("confirmButton")->GetComponent<Button>()->click.Add([&] { confirmed = true; });
    Finger::Press("confirmButton");
    EXPECT_TRUE(confirmed);
    EXPECT_EQ(Finger::Read("title"), "Fuse items?");
}

}  // namespace
