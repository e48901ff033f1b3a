/*
 * Fills C++ values from parsed JSON. read() picks its branch at compile time from the type of the
 * value, and records, lists, maps and pointers call it again for their parts. Each step into a
 * member, list item or map entry makes a child reader with at(), linked to its parent, so that a
 * message can spell out the path. Whatever doesn't fit throws DataError through fail(), and the
 * value being read may then be partly changed.
 */
#pragma once

#include "data/FileMap.h"
#include "data/NamedEnum.h"
#include "data/RecordStyle.h"

#include <array>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <utility>

// Reads values out of parsed JSON. When something doesn't fit, the message names its place in the document.
struct RecordReader {
    // The style is held by reference, the source as a view and the parent as a pointer, so a
    // reader must not outlive any of them.
    const RecordStyle& style;
    std::string_view source;
    // The place in the document, as a chain of readers. It only becomes text when a message needs it.
    const RecordReader* above = nullptr;
    // Set for a member or map entry. When it is empty, a reader with a parent stands for the list
    // item at index.
    std::string_view member = {};
    std::size_t index = 0;

    [[noreturn]] void fail(std::string_view problem) const;
    [[noreturn]] void wrongKind(const Json& json, std::string_view expected) const;
    [[noreturn]] void wrongLength(const Json& json, std::size_t expected) const;
    [[nodiscard]] RecordReader at(std::string_view name) const { return {style, source, this, name, 0}; }
    [[nodiscard]] RecordReader at(std::size_t place) const { return {style, source, this, {}, place}; }
    [[nodiscard]] std::string place() const;
    [[nodiscard]] const Json* find(const Json& object, std::string_view name) const;
    [[nodiscard]] std::shared_ptr<TaggedRecord> readTagged(const Json& json) const;

    // Reads a value. If its type has a free function readValue(const RecordReader&, const Json&, T&), that
    // function does it.
    template <class T>
    void read(const Json& json, T& value) const {
        // The order of the branches matters. A readValue function comes first and sees null too,
        // and the types for which null has a meaning come before the general null test.
        if constexpr (requires { readValue(*this, json, value); }) {
            readValue(*this, json, value);
        } else if constexpr (detail::isOptional<T>) {
            // Null empties the optional; anything else is read into a newly made value, not over
            // the old one.
            if (json.is_null()) return value.reset();
            read(json, value.emplace());
        } else if constexpr (std::is_same_v<T, Json>) {
            value = json;
        } else if constexpr (detail::isShared<T>) {
            readShared(json, value);
        } else if (json.is_null()) {
            return;  // keeps the value that the constructor gave
        } else if constexpr (std::is_same_v<T, bool>) {
            if (!json.is_boolean()) wrongKind(json, "true or false");
            value = json.get<bool>();
        } else if constexpr (std::is_enum_v<T>) {
            readEnum(json, value);
        } else if constexpr (std::is_integral_v<T>) {
            value = readInteger<T>(json);
        } else if constexpr (std::is_floating_point_v<T>) {
            if (!json.is_number()) wrongKind(json, "a number");
            value = json.get<T>();
        } else if constexpr (std::is_same_v<T, std::string>) {
            if (!json.is_string()) wrongKind(json, "a text");
            value = json.get_ref<const std::string&>();
        } else if constexpr (detail::Map<T>) {
            readMap(json, value);
        } else if constexpr (detail::isArray<T>) {
            // A fixed array needs exactly its own number of items. A null item leaves that element
            // as it was.
            if (!json.is_array() || json.size() != value.size()) wrongLength(json, value.size());
            for (std::size_t i = 0; i < value.size(); ++i) at(i).read(json[i], value[i]);
        } else if constexpr (detail::List<T>) {
            if (!json.is_array()) wrongKind(json, "a list");
            value.clear();
            for (std::size_t i = 0; i < json.size(); ++i) {
                // The item is read apart and then moved in, since a std::vector<bool> has no bool&
                // that read() could fill.
                typename T::value_type item{};
                at(i).read(json[i], item);
                value.push_back(std::move(item));
            }
        } else {
            static_assert(Record<T>, "neither a record nor a kind of value that JSON knows");
            readRecord(json, value);
        }
    }

    template <Record T>
    void readRecord(const Json& json, T& record) const {
        if (!json.is_object()) wrongKind(json, "an object");
        if (style.knownOnly)
            for (const auto& [name, value] : json.items())
                if (!detail::hasField<T>(name)) fail("has no member '" + name + "'");
        // Walks the record's table, not the document, so a member missing from the document keeps
        // the value it had.
        detail::eachField<T>([&](const auto& row) {
            if (row.writeOnly) return;
            if (const Json* found = find(json, row.name)) at(row.name).read(*found, record.*row.member);
        });
    }

private:
    template <class T>
    T readInteger(const Json& json) const {
        // This test must come first: is_number_integer() is also true for unsigned numbers, and
        // those above the int64 range would be misread there.
        if (json.is_number_unsigned()) {
            const auto number = json.get<std::uint64_t>();
            if (std::in_range<T>(number)) return static_cast<T>(number);
        } else if (json.is_number_integer()) {
            const auto number = json.get<std::int64_t>();
            if (std::in_range<T>(number)) return static_cast<T>(number);
        } else if (json.is_number_float()) {
            const auto number = json.get<double>();
            // Accepts whole numbers written as floats, so 3.0 passes and 3.5 fails. Below 9e15 a
            // double still holds each whole number exactly, and the cast to int64 can't overflow.
            if (std::abs(number) < 9e15 && number == std::trunc(number) &&
                std::in_range<T>(static_cast<std::int64_t>(number)))
                return static_cast<T>(number);
        }
        wrongKind(json, "a whole number that fits");
    }

    template <class T>
    void readEnum(const Json& json, T& value) const {
        // A text must be a listed name, but a number only has to fit the underlying type: it may
        // have no name in the enumeration.
        if constexpr (NamedEnum<T>)
            if (json.is_string()) {
                const std::optional<T> named = enumFromName<T>(json.get_ref<const std::string&>());
                if (!named) wrongKind(json, "a known name");
                value = *named;
                return;
            }
        value = static_cast<T>(readInteger<std::underlying_type_t<T>>(json));
    }

    template <class T>
    void readMap(const Json& json, T& map) const {
        if (!json.is_object()) wrongKind(json, "an object");
        // Entries from before are dropped, so the document replaces the map instead of adding to
        // it.
        map.clear();
        for (const auto& [name, json_value] : json.items()) {
            // The type tag sits among the object's members but is no entry of the map.
            if (name == style.tagName) continue;
            typename T::mapped_type item{};
            at(name).read(json_value, item);
            // Different names can give the same key: "1" and "01" are both 1 for an int key, and
            // the later one wins.
            map[readKey<typename T::key_type>(name)] = std::move(item);
        }
    }

    template <class Key>
    Key readKey(const std::string& name) const {
        if constexpr (std::is_same_v<Key, std::string>) {
            return name;
        } else {
            // A name is tried first; if none matches, the text must be the number of the value.
            if constexpr (NamedEnum<Key>)
                if (const std::optional<Key> named = enumFromName<Key>(name)) return *named;
            using Number = typename std::conditional_t<std::is_enum_v<Key>, std::underlying_type<Key>,
                std::type_identity<Key>>::type;
            Number number{};
            const char* const end = name.data() + name.size();
            const auto [stop, error] = std::from_chars(name.data(), end, number);
            // The whole name must be used up, so "12x" fails, as does a number too large for the
            // key's type.
            if (error != std::errc() || stop != end) at(name).fail("is no key of this map");
            return static_cast<Key>(number);
        }
    }

    template <class T>
    void readShared(const Json& json, std::shared_ptr<T>& value) const {
        if (json.is_null()) return value.reset();
        if constexpr (std::is_base_of_v<TaggedRecord, T>) {
            // The tag decides which type is created. Without tags in the style, even a tagged kind
            // is read as a plain T below.
            if (style.tags) {
                // The cast gives null when the tag is known but its type isn't a T.
                value = std::dynamic_pointer_cast<T>(readTagged(json));
                if (!value) fail("has the tag of another kind");
                return;
            }
        }
        // An abstract T, or one without a default constructor, can't be made here, so only a tag
        // could have named a type to create.
        if constexpr (std::is_default_constructible_v<T>) {
            value = std::make_shared<T>();
            read(json, *value);
        } else {
            fail("needs a type tag");
        }
    }
};
