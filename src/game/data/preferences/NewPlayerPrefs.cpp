/*
 * Holds typed values in a table in memory and keeps them on disk as one text of records, key,
 * value and type. The first call to need the store builds it, which reads the file, then the one
 * before it if need be, or takes over the engine's preferences. Setters only change the table and
 * raise a flag; Flush turns the table into text and gives it to a write that runs on a thread or
 * at once. That write owns copies of all it uses, so the table needs no lock. One write runs at a
 * time, and its future must be collected before the next can start.
 */
#include "game/data/preferences/NewPlayerPrefs.h"

#include <cstdlib>
#include <future>
#include <stdexcept>
#include <variant>
#include <vector>

#include "engine/records/Files.h"
#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/letters/CharacterKind.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/PreferencesCipher.h"
#include "game/data/preferences/PreferencesFile.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

namespace {

// No value: the key of a record whose type this version doesn't know.
using Entry = std::variant<std::monostate, std::string, int, float, bool>;
using Table = OrderedMap<std::string, Entry>;

constexpr const char* MARKER = "Encrypted";  // the engine's preferences hold it once the file is enciphered
// The blanks belong to the separators: escaping breaks them up inside values, and Read takes a
// text without blanks for an enciphered one.
constexpr const char* PARAMETERS_SEPERATOR = " ; ";
constexpr const char* KEY_VALUE_SEPERATOR = " : ";

// Files are read with the passphrase that they were written with. Another one comes from the environment.
const std::string passphrase = [] {
    // A variable that is set but empty counts as absent.
    const char* set = std::getenv("SAVE_PASSPHRASE");
    return std::string(set && *set ? set : "HarborMistTile_GlowUp");
}();

// Puts a backslash before each colon and semicolon, so that no key or value can contain a
// separator: "a : b" becomes "a \: b", in which " : " is no longer found.
std::string EscapeNonSeperators(std::string_view text) {
    std::string out;
    out.reserve(text.size() + text.size() / 8);
    for (const char c : text) {
        if (c == ':' || c == ';') out += '\\';
        out += c;
    }
    return out;
}

// Backslashes before other characters stay, since escaping doesn't double them.
std::string DeEscapeNonSeperators(std::string_view text) { return ReplaceAll(ReplaceAll(std::string(text), "\\:", ":"), "\\;", ";"); }

std::string TextOf(const Entry& entry) {
    if (const auto* text = std::get_if<std::string>(&entry)) return *text;
    if (const auto* whole = std::get_if<int>(&entry)) return ToText(*whole);
    if (const auto* real = std::get_if<float>(&entry)) return ToText(*real);
    if (const auto* truth = std::get_if<bool>(&entry)) return ToText(*truth);
    return {};
}

// NAMES follows the order of the alternatives in Entry, and both must change together. The first
// name serves entries without a value, which are thus written as empty strings.
const char* TypeOf(const Entry& entry) {
    constexpr std::array NAMES{"System.String", "System.String", "System.Int32", "System.Single", "System.Boolean"};
    return NAMES[entry.index()];
}

template <class T> T Parsed(std::optional<T> read, const std::string& text) {
    if (!read) throw std::runtime_error("\"" + text + "\" is no such value");
    return *read;
}

Entry GetTypeValue(std::string_view type, std::string text) {
    if (type == "System.String") return text;
    if (type == "System.Int32") return Parsed(ParseInt(text), text);
    if (type == "System.Single") return Parsed(ParseFloat(text), text);
    if (type == "System.Boolean") {
        std::string low = text;
        std::ranges::transform(low, low.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
        // Parsed gets no value here just to throw the same error as the numbers do.
        if (low != "true" && low != "false") Parsed<bool>(std::nullopt, text);
        return low == "true";
    }
    Log::Error("Unsupported type: " + std::string(type));
    return {};
}

// The parts are views into the text, which must outlive them. There is at least one: an empty text
// gives one empty part.
std::vector<std::string_view> SplitAt(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    for (std::size_t at; (at = text.find(separator)) != std::string_view::npos; text.remove_prefix(at + separator.size()))
        parts.push_back(text.substr(0, at));
    parts.push_back(text);
    return parts;
}

void ReadRecord(std::string_view record, Table& table) {
    const std::vector<std::string_view> parts = SplitAt(record, KEY_VALUE_SEPERATOR);
    // An empty text ends here with its single part, so the file of an empty table reads without
    // error.
    if (parts.size() < 3) return;
    const std::string key = DeEscapeNonSeperators(parts[0]);
    if (table.contains(key)) throw std::runtime_error("the key " + key + " is there twice");
    // The right side is evaluated first, so a value that can't be parsed throws before its key
    // gets into the table.
    table[key] = GetTypeValue(parts[2], DeEscapeNonSeperators(parts[1]));
    if (parts.size() > 3) Log::Warning("PlayerPrefs::Deserialize() parameterContent has " + std::to_string(parts.size()) + " elements");
}

// False: a record can't be read; those before it are in the table.
bool Deserialize(std::string_view text, Table& table) {
    try {
        for (const std::string_view record : SplitAt(text, PARAMETERS_SEPERATOR)) ReadRecord(record, table);
        return true;
    } catch (const std::exception& error) {
        FirebaseUtility::ErrorMessageHandle(std::string("NewPlayerPref Deserialize Error: ") + error.what());
        return false;
    }
}

// With U+FFFD for what is no UTF-8.
std::string Repaired(std::string_view text) { return FromCharacters(ToCharacters(text)); }

// The whole number 5 under "gold" gives "gold : 5 : System.Int32"; the next record follows after "
// ; ".
std::string Serialize(const Table& table) {
    std::string text;
    for (const auto& [key, entry] : table) {
        if (!text.empty()) text += PARAMETERS_SEPERATOR;
        text += EscapeNonSeperators(key) + KEY_VALUE_SEPERATOR + EscapeNonSeperators(TextOf(entry)) + KEY_VALUE_SEPERATOR + TypeOf(entry);
    }
    return text;
}

}  // namespace

struct NewPlayerPrefs::Store {
    Table playerPrefsHashtable;
    // Stays set once raised, so after the first change each Flush writes, also after a write that
    // failed.
    bool hashTableChanged = false;
    PreferencesFile file{Files::DataFolder() + "/PlayerPrefs.txt"};

    // Valid from the start of a write until EndWriting collects it, even when the thread is done.
    std::future<void> writing;
    bool writeAgain = false;         // changed since the thread was given the table
    bool failed = false;             // the newest write
    bool isPreviousDeleted = false;  // by DeleteAll: what the files hold must not come back

    Store() {
        if (!Files::Exists(file.path) && !Files::Exists(file.Previous())) {
            if (Preferences::Has(PlayerSaveDataManager::SAVE_STRING_KEYS.front())) UpdateDataFromPlayerPrefs();
            Log::Info("~~~ " + file.path + " NOT exists!");
            return;
        }
        Log::Info("~~~ " + file.path + " exists!");
        if (Read(file.path)) return;
        // The next Read empties the table, so the records read before the damage are moved out
        // first.
        Table salvaged = std::move(playerPrefsHashtable);
        Files::SetAside(file.path);
        // If the previous file can't be read whole either, the larger table wins, and the newer
        // file at a tie: 12 salvaged records beat 9, and 9 beat 9.
        if (!Read(file.Previous()) && salvaged.size() >= playerPrefsHashtable.size()) playerPrefsHashtable = std::move(salvaged);
    }
    // Also writes what a Flush asked for during the last write, since Finish goes on until nothing
    // is pending.
    ~Store() { Finish(); }

    // False: there is no such file, or not all of it can be read.
    bool Read(const std::string& path) {
        playerPrefsHashtable = {};
        if (!Files::Exists(path)) return false;
        try {
            std::string text = Files::Read(path);
            // Cuts off the line end that PreferencesFile adds, which Base64 decoding would reject.
            // Without a line end the search gives npos, and the minimum keeps the whole text.
            text.resize(std::min(text.size(), text.find_first_of("\r\n")));
            // Enciphered text has no blanks, and every plain record has. The marker can't tell: it may be lost, or newer than the file.
            if (text.find(' ') == std::string::npos) {
                Log::Info("Start Decrypt");
                text = PreferencesCipher::Decrypt(text, passphrase);
            }
            // The table keeps the records before the bad one, for the constructor to salvage.
            if (!Deserialize(text, playerPrefsHashtable)) return false;
            // A damaged block deciphers to noise, and none is ever written.
            const bool isWhole = text == Repaired(text) && (text.empty() || !playerPrefsHashtable.empty());
            // Here too the table stays filled although the answer is false.
            if (!isWhole) FirebaseUtility::ErrorMessageHandle("NewPlayerPref init Error: the file is damaged");
            return isWhole;
        } catch (const std::exception& error) {
            playerPrefsHashtable = {};
            FirebaseUtility::ErrorMessageHandle(std::string("NewPlayerPref init Error: ") + error.what());
            return false;
        }
    }

    // Takes over what older versions kept in the engine's preferences.
    void UpdateDataFromPlayerPrefs() {
        for (const char* key : PlayerSaveDataManager::SAVE_STRING_KEYS)
            if (Preferences::Has(key)) playerPrefsHashtable[key] = Preferences::GetText(key);
        for (const char* key : PlayerSaveDataManager::SAVE_INT_KEYS)
            if (Preferences::Has(key)) playerPrefsHashtable[key] = Preferences::GetInt(key);
        // Without this Flush would answer true and write nothing, and the only copy would be
        // cleared below.
        hashTableChanged = true;
        // Flush alone may only have started the thread, so Finish waits for the result.
        if (!Flush() || !Finish()) return;  // they stay until the file is there
        Preferences::Clear();
        Preferences::SetInt(MARKER, 0);
        Preferences::Save();
    }

    // True means that nothing was to be done, that the write succeeded or, with a thread, just
    // that it is under way or noted for later.
    bool Flush() {
        if (!hashTableChanged) return true;
        // PreferencesFile allows one call at a time. However many calls come during a write, a
        // single further one follows, with the table as it is then.
        if (writing.valid()) {
            writeAgain = true;
            return true;
        }
        if (!Preferences::Has(MARKER)) {
            Preferences::SetInt(MARKER, 0);
            Preferences::Save();
        }
        // Everything is captured by value, and the text is made here on the caller's thread, so
        // the table may change while the write runs.
        auto write = [file = file, text = Serialize(playerPrefsHashtable), key = passphrase, keepsPrevious = !isPreviousDeleted] {
            file.Write(Repaired(text), key, keepsPrevious);
        };
        // A deferred write runs on the calling thread, when Finish below collects it.
        writing = std::async(writesBeside ? std::launch::async : std::launch::deferred, std::move(write));
        return writesBeside || Finish();
    }

    // Waits for the write, takes its result or exception, and starts the next if one was asked
    // for.
    void EndWriting() {
        try {
            // The member is emptied before get, which may throw; otherwise Flush below would find
            // it still valid and only note another write.
            std::exchange(writing, {}).get();
            failed = false;
            // If another write is due, DeleteAll may have come after this one took its copies. The
            // flag then has to stay for the next write, or that would keep the deleted values as
            // the previous file.
            if (!writeAgain) isPreviousDeleted = false;
        } catch (const std::exception& error) {
            failed = true;
            FirebaseUtility::ErrorMessageHandle(std::string("NewPlayerPref Flush Error: ") + error.what());
        }
        if (std::exchange(writeAgain, false)) Flush();
    }
    // A loop, because EndWriting may start another write. The answer is that of the last one.
    bool Finish() {
        while (writing.valid()) EndWriting();
        return !failed;
    }
    // A wait of zero seconds only asks, so the caller isn't held up.
    void Poll() {
        if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) == std::future_status::ready) EndWriting();
    }
};

NewPlayerPrefs::Store* NewPlayerPrefs::opened = nullptr;

NewPlayerPrefs::Store& NewPlayerPrefs::Opened() {
    static std::unique_ptr<Store> store;  // so that the thread is waited for when the process ends by itself
    if (!opened) {
        // After Close the old Store lives until this assignment, when the new one has already read
        // the file. Close has finished the old one's writes by then, so the two don't meet.
        store = std::make_unique<Store>();
        opened = store.get();
    }
    return *opened;
}

namespace {
// The answer is dropped; the call is made for its Poll, which collects a finished write and starts
// a waiting one.
const FrameHook polling(Stage::Answers, 0, [] { NewPlayerPrefs::IsWriting(); });
const FrameHook closing(Stage::Shutdown, 0, [] { NewPlayerPrefs::Close(); });
}  // namespace

// Doesn't open the store. It can stay true after a write ends, when Poll has started the next.
bool NewPlayerPrefs::IsWriting() {
    if (!opened) return false;
    opened->Poll();
    return opened->writing.valid();
}

bool NewPlayerPrefs::Finish() { return !opened || opened->Finish(); }

// Waits for writes but starts none for changes made without Flush; those are lost, as the next use
// reads the file.
void NewPlayerPrefs::Close() {
    Finish();
    opened = nullptr;
}

bool NewPlayerPrefs::HasKey(const std::string& key) { return Opened().playerPrefsHashtable.contains(key); }

// Replaces the type along with the value.
template <class T> void NewPlayerPrefs::Put(const std::string& key, T value) {
    Opened().playerPrefsHashtable.insert_or_assign(key, std::move(value));
    Opened().hashTableChanged = true;
}

void NewPlayerPrefs::SetString(const std::string& key, std::string value, bool forceUpdate) {
    Put(key, std::move(value));
    if (forceUpdate) Flush();
}
void NewPlayerPrefs::SetInt(const std::string& key, int value) { Put(key, value); }
void NewPlayerPrefs::SetFloat(const std::string& key, float value) { Put(key, value); }
void NewPlayerPrefs::SetBool(const std::string& key, bool value) { Put(key, value); }

// Converts nothing: after SetInt a GetFloat of the same key finds no value, and with a default it
// replaces the whole number by that default.
template <class T> std::optional<T> NewPlayerPrefs::Find(const std::string& key) {
    const Table& table = Opened().playerPrefsHashtable;
    const auto found = table.find(key);
    if (found == table.end()) return {};
    if (const T* value = std::get_if<T>(&found->second)) return *value;
    Log::Warning("the preference " + key + " is of another type");
    return {};
}

template <class T> T NewPlayerPrefs::GetOrStore(const std::string& key, T defaultValue) {
    if (const std::optional<T> stored = Find<T>(key)) return *stored;
    Put(key, defaultValue);
    return defaultValue;
}

int NewPlayerPrefs::GetInt(const std::string& key) { return Find<int>(key).value_or(0); }
float NewPlayerPrefs::GetFloat(const std::string& key) { return Find<float>(key).value_or(0); }
bool NewPlayerPrefs::GetBool(const std::string& key) { return Find<bool>(key).value_or(false); }
int NewPlayerPrefs::GetInt(const std::string& key, int defaultValue) { return GetOrStore(key, defaultValue); }
float NewPlayerPrefs::GetFloat(const std::string& key, float defaultValue) { return GetOrStore(key, defaultValue); }
bool NewPlayerPrefs::GetBool(const std::string& key, bool defaultValue) { return GetOrStore(key, defaultValue); }

std::optional<std::string> NewPlayerPrefs::GetString(const std::string& key) {
    const Entry entry = Opened().playerPrefsHashtable.Get(key);
    if (std::holds_alternative<std::monostate>(entry)) return std::nullopt;
    return TextOf(entry);
}

// A key that is there keeps its entry whatever its type; one without a value gives an empty
// string, not the default.
std::string NewPlayerPrefs::GetString(const std::string& key, const std::string& defaultValue) {
    if (HasKey(key)) return GetString(key).value_or("");
    Put(key, defaultValue);
    return defaultValue;
}

void NewPlayerPrefs::DeleteKey(const std::string& key) {
    Opened().playerPrefsHashtable.erase(key);
    Opened().hashTableChanged = true;
}

void NewPlayerPrefs::DeleteAll(const std::vector<std::string>& kept) {
    const Table all = std::exchange(Opened().playerPrefsHashtable, {});
    for (const std::string& key : kept)
        if (all.contains(key)) Opened().playerPrefsHashtable[key] = all.at(key);
    // Must come before Flush, which hands it to the write.
    Opened().isPreviousDeleted = true;
    Opened().hashTableChanged = true;
    Flush();
}

bool NewPlayerPrefs::Flush() { return Opened().Flush(); }

}  // namespace game
