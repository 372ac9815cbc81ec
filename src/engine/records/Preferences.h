#pragma once

#include <string>

namespace engine {

// A small store of settings, in the data folder's preferences.json. It is written at the end
// of a frame that changed it. What a key holds in another type reads as if it were missing.
class Preferences {
public:
    static bool Has(const std::string& key);
    static std::string GetText(const std::string& key, std::string otherwise = {});
    static int GetInt(const std::string& key, int otherwise = 0);
    static float GetFloat(const std::string& key, float otherwise = 0);

    static void SetText(const std::string& key, std::string value);
    static void SetInt(const std::string& key, int value);
    static void SetFloat(const std::string& key, float value);
    static void Remove(const std::string& key);
    static void RemoveAll(const std::string& beginning);  // whose keys begin so
    static void Clear();
    static void Save();  // at once
};

}  // namespace engine
