#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "engine/records/Fields.h"
#include "engine/records/OrderedMap.h"

namespace engine {

// Texts by term for each language; the first language stands in where another lacks a term.
struct TranslationSource : Asset {
    OrderedMap<std::string, std::unordered_map<std::string, std::string>> languages;
};

// The texts that the player reads, in the language that was chosen.
class Translations {
public:
    // Empty for an unknown term. Only widgets show the term instead.
    static std::string Get(const std::string& term);
    static std::string Get(const std::string& term, std::string_view language);
    static bool Has(const std::string& term);

    static std::vector<std::string> Languages();
    static std::string Language();
    // "Chinese" and "Chinese (Simplified)" mean the same language where only one of them exists.
    static bool HasLanguage(std::string_view name);
    static bool SetLanguage(std::string_view name);  // false, and nothing changes: there is no such language

    // The texts of content/texts, until another source takes their place.
    static std::shared_ptr<const TranslationSource> Source();
    static void Replace(std::shared_ptr<const TranslationSource> source);

    static Event<> changed;         // another language or source
    static inline int version = 0;  // rises with each change
};

}  // namespace engine
