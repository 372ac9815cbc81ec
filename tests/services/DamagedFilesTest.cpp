// What stands in the data folder may be cut, emptied or overwritten.
#include "services/Ask.h"

#include "engine/records/Files.h"
#include "services/Conditions.h"
#include "services/Device.h"

using namespace engine;
using namespace services;

namespace {

const std::vector<std::string> DAMAGED{std::string(20000, '?'), "{", "[1]", std::string(4096, '\0')};

TEST(DamagedFiles, TheOwnServerBeginsAnewAndASharedOneIsLeftAlone) {
    const std::string folder = Files::DataFolder() + "/server", file = folder + "/server.sqlite";
    SetServerFolder(folder);
    SignInAnonymously();
    SetServerFolder(folder);
    const std::string whole = Files::Read(file);
    std::vector<std::string> all = DAMAGED;
    all.push_back(whole.substr(0, whole.size() / 2));
    for (const std::string& each : all) {
        SetServerFolder(folder);
        Files::Write(file, each);
        EXPECT_NE(SignInAnonymously(), "");
    }
    EXPECT_EQ(Files::Read(file + ".unread1"), DAMAGED.front());
    SetServerFolder(Files::DataFolder() + "/shared");
    Files::Write(Files::DataFolder() + "/shared/server.sqlite", DAMAGED.front());
    EXPECT_THROW(Server::Get(), std::runtime_error);
    EXPECT_EQ(Files::Read(Files::DataFolder() + "/shared/server.sqlite"), DAMAGED.front());
}

TEST(DamagedFiles, TheStoreDeliversWhatCanStillBeRead) {
    const std::string file = Files::DataFolder() + "/purchases.json";
    const auto pending = [] {
        Heard<std::vector<PurchaseStore::Purchase>> heard;
        Get().store->Init({}, heard.Reply());
        EXPECT_TRUE(heard.Wait().answer);
        return heard.result;
    };
    for (const std::string& each : DAMAGED) {
        Files::Write(file, each);
        EXPECT_TRUE(pending().empty());
    }
    Files::Write(file, R"({"a":["gems","me|"],"b":1,"c":[2,3]})");
    ASSERT_EQ(pending().size(), 1u);
    EXPECT_EQ(pending().front().transaction, "a");
}

TEST(DamagedFiles, TheDeviceGetsANewName) {
    for (const std::string& each : DAMAGED) {
        Files::SetDataFolder(Files::DataFolder() + "/next");
        Files::Write(Files::DataFolder() + "/device", each);
        EXPECT_EQ(Device::Id().size(), 32u);
        EXPECT_EQ(Files::Read(Files::DataFolder() + "/device"), Device::Id());
    }
}

// The log would else get a line in every frame.
TEST(DamagedFiles, AListenerTriesAgainWithTheNextChange) {
    std::string heard;
    TheTree().Listen("NoticeVersion", [&](const Answer&, const Snapshot& now) { heard += now.Text() + " "; });
    World::Run(0.2);
    ExpectLog("no such table");
    int lines = 0;
    const int log = Log::AddListener([&](const std::string&, const std::string&, Log::Kind) { ++lines; });
    Sql& sql = Server::Get().sql;
    sql.Do("ALTER TABLE node RENAME TO lost");
    sql.Do("INSERT INTO event(time) VALUES(1)");
    World::Run(0.2);
    Log::RemoveListener(log);
    EXPECT_EQ(lines, 1);
    sql.Do("ALTER TABLE lost RENAME TO node");
    OperatorWrite("NoticeVersion", "7");
    World::Run(0.2);
    EXPECT_EQ(heard, "65 7 ");
}

}  // namespace
