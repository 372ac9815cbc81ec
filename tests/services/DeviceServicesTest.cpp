#include "services/Ask.h"

#include "engine/text/DateTime.h"
#include "services/embedded/desktop/Desktop.h"
#include "services/embedded/desktop/EmbeddedNotifications.h"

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

// Stand-ins for the session's commands write down how they are called.
TEST(Notifications_, AreShownOnceByTheDesktopAlsoAfterALogOut) {
    const std::string folder = std::filesystem::canonical(Files::DataFolder());  // /tmp may be a link
    const std::string data = folder + "/Tom's $HOME", calls = folder + "/calls";
    const std::string bin = Files::ProgramFolder() + folder.substr(folder.rfind('/'));  // some systems run nothing from /tmp
    for (const std::string name : {"systemctl", "systemd-run", "busctl"}) {
        Files::Write(bin + "/" + name, "#!/bin/sh\necho \"" + name + " $*\" >> '" + calls + "'\n");
        std::filesystem::permissions(bin + "/" + name, std::filesystem::perms::owner_all);
    }
    setenv("PATH", (bin + ":" + std::getenv("PATH")).c_str(), /*overwrite=*/1);
    setenv("XDG_CONFIG_HOME", folder.c_str(), /*overwrite=*/1);
    services::Desktop::program = "/games/player";
    Files::SetDataFolder(data);
    const auto newCalls = [&] {
        World::Frame();
        services::Desktop::AwaitPlan();
        const std::string text = Files::Exists(calls) ? Files::Read(calls) : "";
        Files::Remove(calls);
        return text;
    };

    DateTime::SetClock(DateTime(2025, 9, 1));
    Notifications& notifications = *services::Get().notifications;
    notifications.RegisterChannel({"game", "Game", "All messages"});
    notifications.Schedule({"Draw", "", DateTime(2025, 9, 3)}, "game");
    notifications.Schedule({"It's \"$HOME\"", "-- 100 % `here`", DateTime(2025, 9, 2)}, "game");
    const std::string planned = newCalls();
    EXPECT_NE(
        planned.find("--on-calendar=@1756771201 -- /games/player --remind " + Files::DataFolder().substr(0, data.size() - 5) + "$$HOME"),
        planned.npos)
        << planned;
    const std::string entry = std::filesystem::directory_iterator(folder + "/autostart")->path();  // the next log-in plans it anew
    std::string off = Files::Read(entry);
    Files::Write(entry, off.insert(off.find("Exec="), "Hidden=true\n"));  // by the player, in a desktop that sorts the lines

    DateTime::SetClock(DateTime(2025, 9, 2, 1));
    services::ShowDueNotifications(data);
    const std::string shown = newCalls();
    EXPECT_NE(Files::Read(entry).find("Hidden=true"), std::string::npos);
    EXPECT_NE(shown.find("It's \"$HOME\" -- 100 % `here` 0 0 -1"), shown.npos) << shown;
    EXPECT_NE(shown.find("--on-calendar=@1756857601 "), shown.npos) << shown;
    services::ShowDueNotifications(data);
    EXPECT_EQ(newCalls().find("busctl"), shown.npos);

    notifications.CancelAll();
    EXPECT_EQ(newCalls().find("systemd-run"), shown.npos);
    EXPECT_NE(Files::Read(entry).find("Hidden=true"), std::string::npos) << "for when something waits again";
    Files::Write(entry, "");
    services::Desktop::WakeAt(0, data);
    newCalls();
    EXPECT_TRUE(std::filesystem::is_empty(folder + "/autostart"));

    services::Desktop::WakeAt(1, folder + "/Tom\nExec=reboot\rExec=reboot");
    newCalls();
    const std::string strange = Files::Read(std::filesystem::directory_iterator(folder + "/autostart")->path());
    for (const char* line : {"\nExec=reboot", "\rExec=reboot"})
        EXPECT_EQ(strange.find(line), strange.npos);  // some take \r for a line's end
    services::Desktop::program.clear();
    Files::Remove(bin);
}

TEST(Sharing_, PutsAPhotoWhereTheDesktopKeepsPictures) {
    const std::string home = Files::DataFolder(), photo = home + "/Photo.png";
    for (const std::string& file : {photo, home + "/图片/Old.png"}) Files::Write(file, "");
    setenv("HOME", home.c_str(), /*overwrite=*/1);
    for (const char* other : {"XDG_CONFIG_HOME", "XDG_PICTURES_DIR"}) unsetenv(other);
    services::Desktop::program = "/games/player";
    for (const auto& [named, kept] : std::map<std::string, std::string>{{"图片", "图片"}, {"Gone", "Pictures"}}) {
        Files::Write(home + "/.config/user-dirs.dirs", "XDG_PICTURES_DIR=\"$HOME/" + named + "\"\n");
        EXPECT_EQ(services::Get().sharing->Share(photo), home + "/" + kept + "/Photo.png");
    }
    services::Desktop::program.clear();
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
