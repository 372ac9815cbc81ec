#include "engine/text/Translations.h"

#include <algorithm>
#include <set>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"

namespace engine {

Event<> Translations::changed;

namespace {
std::shared_ptr<const TranslationSource> source;
std::string current;
std::set<std::string> missed;  // terms that were reported

std::string_view WithoutRegion(std::string_view name) { return name.substr(0, name.find(" (")); }

// The source's own name of a language; empty when it has none such.
std::string NameIn(const TranslationSource& source, std::string_view wanted) {
    for (const auto& [name, terms] : source.languages)
        if (name == wanted) return name;
    for (const auto& [name, terms] : source.languages)
        if (!wanted.empty() && WithoutRegion(name) == WithoutRegion(wanted)) return name;
    return {};
}

const std::string* Find(const TranslationSource& source, const std::string& term, std::string_view language) {
    const auto chosen = source.languages.find(NameIn(source, language));
    if (chosen != source.languages.end())
        if (const auto found = chosen->second.find(term); found != chosen->second.end()) return &found->second;
    if (source.languages.empty()) return nullptr;
    const auto& first = source.languages.begin()->second;
    const auto found = first.find(term);
    return found == first.end() ? nullptr : &found->second;
}

const FrameHook forget(Stage::Shutdown, 0, [] {
    source.reset();
    current.clear();
    missed.clear();
    Translations::changed = {};
});
}  // namespace

std::shared_ptr<const TranslationSource> Translations::Source() {
    if (!source) source = Content::Get<TranslationSource>("Texts");
    if (!source) source = std::make_shared<TranslationSource>();
    return source;
}

std::string Translations::Get(const std::string& term) { return Get(term, current); }

std::string Translations::Get(const std::string& term, std::string_view language) {
    const std::string* found = Find(*Source(), term, language);
    if (!found && !term.empty() && missed.insert(term).second) Log::Fault("there is no term " + term);
    return found ? *found : std::string();
}

std::string Translations::OfMessage(const std::string& message) {
    const bool isTerm = Has(message) || std::ranges::all_of(message, [](char c) { return c > ' ' && c <= '~'; });
    const std::string text = isTerm ? Get(message) : std::string();
    return text.empty() ? message : text;
}

bool Translations::Has(const std::string& term) { return Find(*Source(), term, current) != nullptr; }

std::vector<std::string> Translations::Languages() {
    std::vector<std::string> names;
    for (const auto& [name, terms] : Source()->languages) names.push_back(name);
    return names;
}

std::string Translations::Language() {
    if (current.empty() && !Source()->languages.empty()) return source->languages.begin()->first;
    return current;
}

bool Translations::SetLanguage(std::string_view name) {
    const std::string known = NameIn(*Source(), name);
    if (known.empty()) return false;
    if (known == current) return true;
    current = known;
    ++version;
    changed.Invoke();
    return true;
}

void Translations::Replace(std::shared_ptr<const TranslationSource> next) {
    if (!next || next == source) return;
    source = std::move(next);
    current = NameIn(*source, current);
    ++version;
    changed.Invoke();
}

}  // namespace engine
