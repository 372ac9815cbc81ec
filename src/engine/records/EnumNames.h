#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

// The names of an enumeration's values from 0 to 127, as the source spells them. Nobody lists them: the compiler tells.
class EnumNames {
public:
    template <class E> static const EnumNames& Of() {
        static const EnumNames names(Spell<E>(std::make_integer_sequence<int, COUNT>()));
        return names;
    }

    const std::string& Name(int value) const;              // empty for a value without a name
    std::optional<int> Find(std::string_view name) const;  // capitals count only between names that differ in nothing else

private:
    static constexpr int COUNT = 128;

    // The compiler's own text of this function lists the values: "… = {game::Rare::Normal, (game::Rare)1, …}".
    template <auto... VALUES> static const char* Signature() { return __PRETTY_FUNCTION__; }
    template <class E, int... NUMBERS> static const char* Spell(std::integer_sequence<int, NUMBERS...>) {
        return Signature<static_cast<E>(NUMBERS)...>();
    }
    explicit EnumNames(std::string_view signature);

    std::vector<std::string> names;
};

// An `enum class`: content may write its values by name as well as by number.
template <class E>
concept NamedEnum = std::is_enum_v<E> && !std::is_convertible_v<E, int>;

// "Legendary"; empty for a value without a name.
template <NamedEnum E> const std::string& NameOf(E value) { return EnumNames::Of<E>().Name(static_cast<int>(value)); }

// The value of that name, if there is one.
template <NamedEnum E> std::optional<E> ValueNamed(std::string_view name) {
    const std::optional<int> value = EnumNames::Of<E>().Find(name);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

}  // namespace engine
