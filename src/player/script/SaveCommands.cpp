// The commands that prepare the player's save and look into it.
#include <stdexcept>

#include "engine/records/Files.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "player/script/Script.h"

namespace script {

using namespace game;

namespace {
// Fields of the save, from a file or the line itself, take the place of those that the device has stored.
void Prepare(Words& words) {
    if (HasStarted()) throw std::runtime_error("the game is running already");
    const std::string given = words.Text();
    const Value changes = Value::Parse(given.starts_with('{') ? given : Files::Read(FileNamed(given)), /*authored=*/true);
    const std::optional<std::string> stored = NewPlayerPrefs::GetString("data");
    Value save = stored ? Value::Parse(*stored) : ToValue(PlayerSaveData());
    for (const auto& [field, value] : changes.Fields()) {
        if (!save.Find(field)) throw std::runtime_error("the save has no field " + field);
        save.Set(field, value);
    }
    PlayerSaveData tried;
    FromValue(save, tried);
    NewPlayerPrefs::SetBool("didUpdateOct22", true);  // or the start takes it for a save of the oldest versions
    NewPlayerPrefs::SetString("data", save.ToJson(), /*forceUpdate=*/true);
}

// "p_minionLevels/7"; a null value when there is none such.
Value FieldOf(Value within, const std::string& path) {
    for (std::size_t from = 0; from < path.size();) {
        const std::size_t to = std::min(path.find('/', from), path.size());
        const std::string step = path.substr(from, to - from);
        if (from == 0 && !within.Find(step)) throw std::runtime_error("the save has no field " + step);
        within = Value(within.IsArray() ? within[std::stoul(step)] : within[step]);
        from = to + 1;
    }
    return within;
}

Value LiveSave() {
    if (!PlayerSaveDataManager::data) throw std::runtime_error("the save isn't loaded yet");
    return ToValue(Save());
}

Value MarkedField(const std::string& path) {
    if (CurrentSession().marked.IsNull()) throw std::runtime_error("there was no mark");
    return FieldOf(CurrentSession().marked, path);
}

void ShowOrExpectField(Words& words) {
    const std::string path = words.Next("the field"), found = FieldOf(LiveSave(), path).ToText();
    if (words.Empty()) return Print(found);
    if (words.Text() != found) throw std::runtime_error("it is " + found);
}

void ExpectGained(Words& words) {
    const std::string path = words.Next("the field");
    const auto amount = [](const Value& value) { return value.IsNumber() ? value.Whole() : static_cast<std::int64_t>(value.Size()); };
    const std::int64_t gained = amount(FieldOf(LiveSave(), path)) - amount(MarkedField(path));
    const std::int64_t least = std::stoll(words.Next("the amount")), most = words.Empty() ? least : std::stoll(words.Next("the most"));
    if (gained < least || gained > most) throw std::runtime_error("it has gained " + std::to_string(gained));
}

void ExpectKept(Words& words) {
    const std::string path = words.Next("the field"), before = MarkedField(path).ToJson(), now = FieldOf(LiveSave(), path).ToJson();
    if (now != before) throw std::runtime_error("it was " + before + " and is " + now);
}

const Command saveCommands[] = {
    {"prepare", &Prepare, Command::Needs::Nothing},
    {"save", &ShowOrExpectField},
    {"mark", [](Words&) { CurrentSession().marked = LiveSave(); }},
    {"gained", &ExpectGained},
    {"kept", &ExpectKept},
};
}  // namespace

}  // namespace script
