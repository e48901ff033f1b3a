#pragma once

#include <optional>
#include <span>
#include <string_view>

// An enumeration whose values are also known by name. One list makes both:
//
//     #define COLOURS(value) value(RED, 1) value(GREEN, 2) value(BLUE, 5)
//     NAMED_ENUM(EColour, int, COLOURS)
//
// The list may have further columns for other uses.
template <class Enum>
struct EnumEntry {
    std::string_view name;
    Enum value;
};

#define NAMED_ENUM_VALUE(name, number, ...) name = number,
#define NAMED_ENUM_ENTRY(name, number, ...) {{#name, sizeof(#name) - 1}, Self::name},
#define NAMED_ENUM(Name, Number, LIST)                                                                       \
    enum class Name : Number { LIST(NAMED_ENUM_VALUE) };                                                     \
    inline std::span<const EnumEntry<Name>> enumEntries(Name) {                                              \
        using Self = Name;                                                                                   \
        static constexpr EnumEntry<Name> entries[] = {LIST(NAMED_ENUM_ENTRY)};                               \
        return entries;                                                                                      \
    }

template <class Enum>
concept NamedEnum = std::is_enum_v<Enum> && requires {
    enumEntries(Enum{});
};

// The name of a value: the first one when it has several, empty when it has none.
template <NamedEnum Enum>
std::string_view enumName(Enum value) {
    for (const EnumEntry<Enum>& entry : enumEntries(Enum{}))
        if (entry.value == value) return entry.name;
    return {};
}

template <NamedEnum Enum>
std::optional<Enum> enumFromName(std::string_view name) {
    for (const EnumEntry<Enum>& entry : enumEntries(Enum{}))
        if (entry.name == name) return entry.value;
    return std::nullopt;
}
