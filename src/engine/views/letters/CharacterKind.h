#pragma once

#include <string>
#include <string_view>

namespace engine {

// Unicode's general categories, as far as a filter of typed text needs them.
enum class CharacterKind { Other, NonSpacingMark, ModifierSymbol, OtherSymbol };

CharacterKind KindOf(char32_t character);

// Characters of a UTF-8 text; broken bytes come as U+FFFD.
std::u32string ToCharacters(std::string_view text);
std::string FromCharacters(std::u32string_view characters);

}  // namespace engine
