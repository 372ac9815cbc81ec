#include <gtest/gtest.h>

#include "engine/records/Files.h"
#include "engine/views/Views.h"
#include "engine/views/painting/Brush.h"
#include "game/Title.h"
#include "services/Ask.h"

using namespace game;

// Whatever operators name for a kind of offer, its cards show something.
TEST(ShopFilm, PlaysOnItsCardOrLeavesThePictureThere) {
    const std::string film = Files::Read(Content::BuiltFolder() + "/../tests/engine/views/samples/Greys.m4v");
    const struct {
        const char *kind, *name, *card;
        std::string file;
        bool plays;
    } cases[] = {{"minion", "fair_2", "MonthlyMinionBundle", film, true},
                 {"hero", "lost_1", "EventBundle", "", false},
                 {"equip", "torn_1", "LevelBundleA", film.substr(0, 900), false}};
    Play("set clock 2026-03-04T12:00:00");  // the server's season begins
    for (const auto& each : cases) {
        OperatorWrite(std::string("GameSetting/") + each.kind, Value(each.name).ToJson().c_str());
        if (!each.file.empty())
            services::Server::Get().sql.Do("INSERT INTO file VALUES(?1, ?2)", std::string("Vid/") + each.name + ".m4v", each.file);
    }
    ToMidGameTitle();
    Play("press ShopTab");
    int complaints = 0;
    const int listener = Log::AddListener(
        [&](const std::string& message, const std::string&, Log::Kind) { complaints += message.starts_with("The film "); });
    for (const auto& each : cases) {
        const Ref<Object> card = Object::FindAnywhere("BundlePage")->FindDeep(each.card);
        card->GetComponentInParent<ScrollView>()->Show(card->Parent()->GetComponent<Rect>(), /*glide=*/false);
        Play("run 0.1");
        const Ref<VideoPlayer> player = card->GetComponentInChildren<VideoPlayer>();
        std::set<std::shared_ptr<Picture>> shown;
        for (int i = 0; i < 20; ++i) {
            Play("run 0.1");
            Brush::OnScreen();
            if (player && player->picture) shown.insert(player->picture);
        }
        EXPECT_EQ(shown.size() > 10, each.plays) << each.card;
        EXPECT_EQ(card->FindDeep("ProductImage")->Active(), !each.plays) << each.card;
    }
    Log::RemoveListener(listener);
    EXPECT_EQ(complaints, 1) << "of the torn one";
}
