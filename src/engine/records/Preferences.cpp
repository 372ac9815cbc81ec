#include "engine/records/Preferences.h"

#include <limits>
#include <optional>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "engine/records/Files.h"
#include "engine/records/Value.h"

namespace engine {

namespace {
std::optional<Value> store;  // none until it is first asked for
constexpr double NEVER = std::numeric_limits<double>::infinity();
double due = NEVER;  // real time at which they are written

std::string Path() { return Files::DataFolder() + "/preferences.json"; }

Value& Store() {
    if (store) return *store;
    store = Value::EmptyObject();
    if (!Files::Exists(Path())) return *store;
    try {
        Value read = Value::Parse(Files::Read(Path()));
        if (!read.IsObject()) throw std::runtime_error("they are no object");
        store = std::move(read);
    } catch (const std::exception& error) {
        Log::Warning(std::string("the preferences start anew: ") + error.what());
        Files::SetAside(Path());
    }
    return *store;
}

void Put(const std::string& key, Value value) {
    if (Store()[key] == value) return;
    Store().Set(key, std::move(value));
    due = 0;
}

const FrameHook saving(Stage::FrameEnd, 0, [] {
    if (Time::real >= due) Preferences::Save();
});
const FrameHook ending(Stage::Shutdown, 0, [] {
    if (due != NEVER) Preferences::Save();
    due = NEVER;
    store.reset();
});
}  // namespace

bool Preferences::Has(const std::string& key) { return Store().Find(key) != nullptr; }

std::string Preferences::GetText(const std::string& key, std::string otherwise) {
    const Value& value = Store()[key];
    return value.IsText() ? value.Text() : otherwise;
}

int Preferences::GetInt(const std::string& key, int otherwise) {
    const Value& value = Store()[key];
    return value.IsWhole() ? static_cast<int>(value.Whole()) : otherwise;
}

float Preferences::GetFloat(const std::string& key, float otherwise) {
    const Value& value = Store()[key];
    return value.IsFraction() ? static_cast<float>(value.Fraction()) : otherwise;
}

void Preferences::SetText(const std::string& key, std::string value) { Put(key, std::move(value)); }
void Preferences::SetInt(const std::string& key, int value) { Put(key, value); }
void Preferences::SetFloat(const std::string& key, float value) { Put(key, value); }

void Preferences::Remove(const std::string& key) {
    if (Store().Remove(key)) due = 0;
}

void Preferences::RemoveAll(const std::string& beginning) {
    const Value::Members all = Store().Fields();
    for (const auto& [key, value] : all)
        if (key.starts_with(beginning)) Remove(key);
}

void Preferences::Clear() {
    if (Store().Size() > 0) due = 0;
    store = Value::EmptyObject();
}

void Preferences::Save() {
    constexpr double NEXT_TRY = 60;  // seconds, on a full disk
    due = Time::real + NEXT_TRY;
    try {
        Files::Write(Path(), Store().ToJson(1));
        due = NEVER;
    } catch (const std::exception& error) {
        Log::Error(error.what());
    }
}

}  // namespace engine
