#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/Prelude.h"

namespace game {

// The game's local key-value store: one enciphered file, PlayerPrefs.txt in the data folder. It is loaded at
// the first use; nothing reaches the file until Flush.
//
// A key is read as the type it was stored with; for GetInt, GetFloat and GetBool one of any other is as good as absent.
// GetString reads everything.
class NewPlayerPrefs {
public:
    static bool HasKey(const std::string& key);
    static void DeleteKey(const std::string& key);
    static void DeleteAll(const std::vector<std::string>& kept = {});  // but these keys, and writes the file

    static void SetString(const std::string& key, std::string value, bool forceUpdate = false);  // true: flushes
    static void SetInt(const std::string& key, int value);
    static void SetFloat(const std::string& key, float value);
    static void SetBool(const std::string& key, bool value);

    static std::optional<std::string> GetString(const std::string& key);
    static int GetInt(const std::string& key);  // 0 when absent
    static float GetFloat(const std::string& key);
    static bool GetBool(const std::string& key);

    // These store the default when the key is absent.
    static std::string GetString(const std::string& key, const std::string& defaultValue);
    static int GetInt(const std::string& key, int defaultValue);
    static float GetFloat(const std::string& key, float defaultValue);
    static bool GetBool(const std::string& key, bool defaultValue);

    // Writes the whole table when anything has changed since the game began. The file before it stays until the new
    // one is whole. False: it can't be written, which is reported; what has changed stays to be written.
    static bool Flush();
    // With this on, Flush hands the file to a thread and answers at once. The player program with a window sets it;
    // everywhere else runs must repeat exactly.
    static inline bool writesBeside = false;
    static bool IsWriting();
    static bool Finish();  // waits for that thread; false: the newest file can't be written

    // Ends the store as the end of the process does; the next use reads the file again.
    static void Close();

private:
    struct Store;
    static Store& Opened();
    static Store* opened;  // none until the first use
    template <class T> static void Put(const std::string& key, T value);
    template <class T> static std::optional<T> Find(const std::string& key);
    template <class T> static T GetOrStore(const std::string& key, T defaultValue);
};

}  // namespace game
