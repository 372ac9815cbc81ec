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
    // An unknown term is a fault, and answers nothing; only widgets show the term instead. `Has` may ask for any.
    static std::string Get(const std::string& term);
    static std::string Get(const std::string& term, std::string_view language);
    // For a message that comes as a term or as words, such as a service's error: words, which have blanks, stay as they are.
    static std::string OfMessage(const std::string& message);
    static bool Has(const std::string& term);

    static std::vector<std::string> Languages();
    static std::string Language();
    // False, and nothing changes: there is no such language. "Chinese" and "Chinese (Simplified)" mean the same one where
    // only one of them exists.
    static bool SetLanguage(std::string_view name);

    // The texts of content/texts, until another source takes their place.
    static std::shared_ptr<const TranslationSource> Source();
    static void Replace(std::shared_ptr<const TranslationSource> source);

    static Event<> changed;         // another language or source
    static inline int version = 0;  // rises with each change
};

}  // namespace engine
