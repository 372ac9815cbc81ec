#include <filesystem>

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/records/Files.h"
#include "engine/records/Preferences.h"

using namespace engine;

namespace {

enum class Stat { None, Attack, Speed };

struct Passive : Asset {
    int power = 0;
    void Describe(Fields& f) { FIELDS(power); }
};

struct Item {
    std::int64_t id = 0;
    float speed = 1;
    std::optional<int> level;
    std::pair<int, float> range;
    std::vector<int> parts{1, 2};
    OrderedMap<int, std::string> notes{{1, "one"}};
    OrderedMap<Stat, float> stats;
    std::shared_ptr<Passive> passive;
    glm::vec4 colour{1};
    void Describe(Fields& f) { FIELDS(id, speed, level, range, parts, notes, stats, passive, colour); }
};

TEST(Fields, ReadWhatOthersWrite) {
    Item item;
    FromJson(R"({"unknown": {}, "id": 9007199254740993, "speed": 2, "level": 3.0, "range": {"Item1": 1, "Item2": 0.1}, "parts": [5],
                 "notes": [null, "uno", "due"], "stats": {"Speed": 1.5, "1": 2}, "passive": {"power": 4}, "colour": "#FF000080"})",
             item);
    EXPECT_EQ(item.passive->power, 4);
    EXPECT_EQ(ToJson(item),
              R"({"id":9007199254740993,"speed":2.0,"level":3,"range":{"Item1":1,"Item2":0.1},"parts":[5],)"
              R"("notes":{"1":"uno","2":"due"},"stats":{"2":1.5,"1":2.0},"passive":{"power":4},"colour":[1.0,0.0,0.0,0.5019608]})");
    FromJson(R"({"parts": {"3": 30, "1": 10}})", item);  // a list of which a server holds only some numbers
    EXPECT_EQ(item.parts, (std::vector<int>{10, 30}));
    item.passive->key = "Named";
    EXPECT_EQ(ToValue(item)["passive"], Value("Named"));
}

TEST(Fields, TellWhatIsWrongAndWhere) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"id": 1.5})", "id: a whole number is expected, found the number 1.5"},
        {R"({"level": 99999999999})", "level: the number 99999999999 is out of range"},
        {R"({"parts": [1, "x"]})", "parts[1]: a whole number is expected, found the text \"x\""},
        {R"({"notes": {"a": "b"}})", "notes.a: the key \"a\" is not a whole number"},
        {R"({"passive": {"power": {}}})", "passive.power: a whole number is expected, found an object"},
    };
    for (const auto& [json, expected] : cases) {
        Item item;
        std::string heard;
        FromJson(json, item, [&](const std::string& path, const std::string& message) {
            heard = path + ": " + message;
            return true;
        });
        EXPECT_EQ(heard, expected);
        EXPECT_THROW(FromJson(json, item), std::runtime_error);
    }
    Item item;  // one bad member spares the others
    FromJson(R"({"id": "x", "speed": 3})", item, [](auto&, auto&) { return true; });
    EXPECT_EQ(item.speed, 3);
}

TEST(Value, WritesWhatAnyoneCanRead) {
    EXPECT_EQ(Value(100000.f).ToJson(), "100000.0");
    EXPECT_EQ(Value(HUGE_VAL).ToJson(), "\"Infinity\"");
    EXPECT_EQ(Value::Parse("\"-Infinity\"").Fraction(), -HUGE_VAL);
    EXPECT_EQ(Value(0.1f).ToJson(), "0.1");
    EXPECT_EQ(Value("a\xff\"").ToJson(), "\"a\xEF\xBF\xBD\\\"\"");
    EXPECT_EQ(Value::Parse("{\"b\": 1, \"a\": 2}").ToJson(), "{\"b\":1,\"a\":2}");
    EXPECT_THROW(Value::Parse("{\"b\": 1,, }"), std::runtime_error);
    EXPECT_EQ(Value::Parse("// why\n[1]", true).Size(), 1u);
    EXPECT_THROW(Value::Parse(std::string(100000, '[') + std::string(100000, ']')), std::runtime_error);
}

TEST(Preferences, OutliveTheGame) {
    Preferences::SetText("name", "Ann");
    Preferences::SetInt("count", 3);
    Preferences::SetFloat("size", 0.5f);
    World::Frame();
    World::Shutdown();
    EXPECT_EQ(Preferences::GetText("name"), "Ann");
    EXPECT_EQ(Preferences::GetInt("count", -1), 3);
    EXPECT_EQ(Preferences::GetFloat("size"), 0.5f);
    EXPECT_EQ(Preferences::GetInt("name", -1), -1);  // another type
    Preferences::Clear();
    World::Frame();
    World::Shutdown();
    EXPECT_FALSE(Preferences::Has("name"));

    const std::string inTheWay = Files::DataFolder() + "/preferences.json.new";  // as if the disk were full for a while
    std::filesystem::create_directory(inTheWay);
    Preferences::SetInt("count", 4);
    World::Run(1);
    Files::Remove(inTheWay);
    World::Shutdown();
    EXPECT_EQ(Preferences::GetInt("count"), 4);

    Files::Write(Files::DataFolder() + "/preferences.json", "{\"cut");
    World::Shutdown();
    EXPECT_FALSE(Preferences::Has("count"));  // starts anew instead of failing, and writes over nothing
    EXPECT_EQ(Files::Read(Files::DataFolder() + "/preferences.json.unread1"), "{\"cut");
}

}  // namespace
