#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"

using namespace engine;

// The film has 16 pictures of a tenth of a second, each lighter than the one before. They are 24 pixels wide, and 16 are written at once.
TEST(VideoPlayer, KeepsToTheTimeAndRestsUnseen) {
    const Ref<Object> page = Object::Create("Canvas");
    page->AddComponent<Canvas>();
    const Ref<VideoPlayer> player = Object::Create("film", page)->AddComponent<VideoPlayer>();
    player->object->GetComponent<Rect>()->SetSize({100, 100});
    player->Play(Content::BuiltFolder() + "/../tests/engine/views/samples/Greys.m4v");
    const struct {
        const char* what;
        int looks;
        double pause;  // seconds before each
        int shown;
    } cases[] = {
        {"begins", 4, 0.02, 0}, {"goes on", 10, 0.1, 10}, {"starts over", 16, 0.1, 10}, {"skips", 4, 0.2, 1}, {"wasn't seen", 1, 60, 3}};
    for (const auto& [what, looks, pause, shown] : cases) {
        bool isNew = false;
        for (int i = 0; i < looks; ++i) {
            World::Run(pause);
            isNew |= Screen::HasChanged();
        }
        EXPECT_TRUE(isNew) << what;
        EXPECT_EQ(std::lround(player->picture->Read().At(0, 0)[0] / 15.1), shown) << what;
    }
}
