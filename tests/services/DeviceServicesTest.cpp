#include "services/Ask.h"

#include "engine/text/DateTime.h"

using namespace engine;
using services::Notifications;

namespace {

TEST(Notifications_, WaitForTheirTimeAlsoWhileTheGameIsClosed) {
    DateTime::SetClock(DateTime(2025, 9, 1));
    services::Get().notifications->RegisterChannel({"game", "Game", "All messages"});
    const int first = services::Get().notifications->Schedule({"Rested", "Come back", DateTime(2025, 9, 2)}, "game");
    const int second = services::Get().notifications->Schedule({"Draw", "It's free", DateTime(2025, 9, 3)}, "game");
    EXPECT_EQ(services::Get().notifications->StatusOf(first), Notifications::Status::Scheduled);
    services::Get().notifications->Update(second, {"Draw", "Soon", DateTime(2025, 9, 9)}, "game");

    World::Shutdown();  // the player closes the game, and comes back three days later
    DateTime::SetClock(DateTime(2025, 9, 4));
    Notifications& notifications = *services::Get().notifications;
    EXPECT_EQ(notifications.StatusOf(first), Notifications::Status::Delivered);
    EXPECT_EQ(notifications.StatusOf(second), Notifications::Status::Scheduled);
    notifications.Cancel(second);
    EXPECT_EQ(notifications.StatusOf(second), Notifications::Status::Unknown);
    EXPECT_GT(notifications.Schedule({"Late", "", DateTime(2025, 9, 5)}, "game"), second);  // ids aren't used twice
    notifications.CancelAll();
    EXPECT_EQ(notifications.StatusOf(first), Notifications::Status::Unknown);
    DateTime::SetClock({});
}

TEST(WebPages_, OpenPagesAndMailsOnly) {
    for (const char* address : {"https://example.org/news", "mailto:help@example.org"}) EXPECT_TRUE(services::Get().web->Open(address));
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "xterm"}) EXPECT_FALSE(services::Get().web->Open(address));
}

TEST(Analytics_, AreKeptOnTheServer) {
    services::Get().analytics->Start();
    services::Get().analytics->Progress(services::Analytics::Progression::Fail, "NormalLevel", "3", "2");
    World::Run(0.1);
    services::Sql::Run run = services::Server::Get().sql.Query("SELECT name, data FROM event ORDER BY rowid");
    std::string events;
    while (run.Next()) events += run.Text(0) + run.Text(1) + " ";
    EXPECT_EQ(events, R"(start{} progression["Fail","NormalLevel","3","2"] )");
}

}  // namespace
