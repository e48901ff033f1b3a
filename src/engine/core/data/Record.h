#pragma once

#include "data/FileMap.h"
#include "data/Json.h"
#include "data/NamedEnum.h"
#include "data/RecordTable.h"

#include <array>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

// A record lists its members once, in a table, and is read and written from it:
//
//     struct Cell {
//         int type = 0;
//         std::vector<int> layers;
//         static constexpr auto record() { return fields(field(&Cell::type, "type", 0), field(&Cell::layers, "layers")); }
//     };
//     Level level = readRecord<Level>(text, "level 7");
//     std::string text = writeRecord(level, {.leaveOutDefaults = true});

// What kinds of value that read themselves need to know: see readValue below.
struct ReadContext {
    virtual ~ReadContext() = default;
};

// Which type a tag stands for. An unknown tag fails the read.
class TypeTags {
public:
    // What the tags of written documents have before and after the type's name. When reading, a comma and what follows it
    // don't count.
    explicit TypeTags(std::string before = {}, std::string after = {})
        : m_before(std::move(before)), m_after(std::move(after)) {}

    template <class T>
    TypeTags& add(std::string tag);

private:
    friend struct RecordReader;
    friend struct RecordWriter;
    struct Entry {
        std::string tag;
        const std::type_info* type;
        std::function<std::shared_ptr<TaggedRecord>(const Json&, const struct RecordReader&)> read;
        std::function<void(const TaggedRecord&, Json&, const struct RecordWriter&)> write;
    };
    std::string m_before, m_after;
    std::vector<Entry> m_entries;
};

// How a kind of document is written and read.
struct RecordStyle {
    bool leaveOutDefaults = false;  // members that hold the value of their row's third column
    bool leaveOutNulls = false;
    bool anyCase = false;      // member names are matched without case
    bool knownOnly = false;    // a member that the record doesn't have fails the read
    bool enumsByName = false;  // when writing; both forms are read
    int indent = -1;
    const TypeTags* tags = nullptr;
    std::string_view tagName = "$type";  // written first
    const ReadContext* context = nullptr;
};

namespace detail {

bool sameName(std::string_view a, std::string_view b, bool anyCase);

template <class T>
constexpr bool isOptional = false;
template <class T>
constexpr bool isOptional<std::optional<T>> = true;
template <class T>
constexpr bool isShared = false;
template <class T>
constexpr bool isShared<std::shared_ptr<T>> = true;
template <class T>
concept Map = requires(T map) {
    typename T::mapped_type;
    typename T::key_type;
};
template <class T>
concept List = requires(T list) {
    list.push_back(typename T::value_type{});
}
&&!std::is_same_v<T, std::string> && !Map<T>;
template <class T>
constexpr bool isArray = false;
template <class T, std::size_t n>
constexpr bool isArray<std::array<T, n>> = true;

}  // namespace detail

// Reads values out of parsed JSON. Says where it is when something doesn't fit.
struct RecordReader {
    const RecordStyle& style;
    std::string_view source;
    const RecordReader* above = nullptr;  // the place is a chain, so that it costs nothing until it is needed
    std::string_view member = {};
    std::size_t index = 0;

    [[noreturn]] void fail(std::string_view problem) const;
    [[noreturn]] void wrongKind(const Json& json, std::string_view expected) const;
    [[nodiscard]] RecordReader at(std::string_view name) const { return {style, source, this, name, 0}; }
    [[nodiscard]] RecordReader at(std::size_t place) const { return {style, source, this, {}, place}; }
    [[nodiscard]] std::string place() const;
    [[nodiscard]] const Json* find(const Json& object, std::string_view name) const;
    [[nodiscard]] std::shared_ptr<TaggedRecord> readTagged(const Json& json) const;

    // A type that reads itself has a free function readValue(const RecordReader&, const Json&, T&).
    template <class T>
    void read(const Json& json, T& value) const {
        if constexpr (requires { readValue(*this, json, value); }) {
            readValue(*this, json, value);
        } else if constexpr (detail::isOptional<T>) {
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
            if (!json.is_array() || json.size() != value.size())
                wrongKind(json, fmt("a list of {}", value.size()));
            for (std::size_t i = 0; i < value.size(); ++i) at(i).read(json[i], value[i]);
        } else if constexpr (detail::List<T>) {
            if (!json.is_array()) wrongKind(json, "a list");
            value.clear();
            for (std::size_t i = 0; i < json.size(); ++i) {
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
        detail::eachField<T>([&](const auto& row) {
            if (row.writeOnly) return;
            if (const Json* found = find(json, row.name)) at(row.name).read(*found, record.*row.member);
        });
    }

private:
    static std::string fmt(const char* text, std::size_t number);

    template <class T>
    T readInteger(const Json& json) const {
        if (json.is_number_unsigned()) {
            const auto number = json.get<std::uint64_t>();
            if (std::in_range<T>(number)) return static_cast<T>(number);
        } else if (json.is_number_integer()) {
            const auto number = json.get<std::int64_t>();
            if (std::in_range<T>(number)) return static_cast<T>(number);
        } else if (json.is_number_float()) {
            const auto number = json.get<double>();
            if (std::abs(number) < 9e15 && number == std::trunc(number) &&
                std::in_range<T>(static_cast<std::int64_t>(number)))
                return static_cast<T>(number);
        }
        wrongKind(json, "a whole number that fits");
    }

    template <class T>
    void readEnum(const Json& json, T& value) const {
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
        map.clear();
        for (const auto& [name, json_value] : json.items()) {
            if (name == style.tagName) continue;
            typename T::mapped_type item{};
            at(name).read(json_value, item);
            map[readKey<typename T::key_type>(name)] = std::move(item);
        }
    }

    template <class Key>
    Key readKey(const std::string& name) const {
        if constexpr (std::is_same_v<Key, std::string>) {
            return name;
        } else {
            if constexpr (NamedEnum<Key>)
                if (const std::optional<Key> named = enumFromName<Key>(name)) return *named;
            using Number = typename std::conditional_t<std::is_enum_v<Key>, std::underlying_type<Key>,
                std::type_identity<Key>>::type;
            Number number{};
            const char* const end = name.data() + name.size();
            const auto [stop, error] = std::from_chars(name.data(), end, number);
            if (error != std::errc() || stop != end) at(name).fail("is no key of this map");
            return static_cast<Key>(number);
        }
    }

    template <class T>
    void readShared(const Json& json, std::shared_ptr<T>& value) const {
        if (json.is_null()) return value.reset();
        if constexpr (std::is_base_of_v<TaggedRecord, T>) {
            if (style.tags) {
                value = std::dynamic_pointer_cast<T>(readTagged(json));
                if (!value) fail("has the tag of another kind");
                return;
            }
        }
        if constexpr (std::is_default_constructible_v<T>) {
            value = std::make_shared<T>();
            read(json, *value);
        } else {
            fail("needs a type tag");
        }
    }
};

struct RecordWriter {
    const RecordStyle& style;

    [[nodiscard]] Json writeTagged(const TaggedRecord& record) const;

    template <class T>
    [[nodiscard]] Json write(const T& value) const {
        if constexpr (requires { writeValue(*this, value); }) {
            return writeValue(*this, value);
        } else if constexpr (std::is_same_v<T, Json>) {
            return value;
        } else if constexpr (detail::isOptional<T>) {
            return value ? write(*value) : Json();
        } else if constexpr (detail::isShared<T>) {
            if (!value) return {};
            if constexpr (std::is_base_of_v<TaggedRecord, typename T::element_type>)
                if (style.tags) return writeTagged(*value);
            if constexpr (Record<typename T::element_type>)
                return write(*value);
            else
                return {};
        } else if constexpr (std::is_enum_v<T>) {
            if constexpr (NamedEnum<T>)
                if (style.enumsByName && !enumName(value).empty()) return std::string(enumName(value));
            return static_cast<std::underlying_type_t<T>>(value);
        } else if constexpr (std::is_same_v<T, float>) {
            return shortest(value);
        } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
            return value;
        } else if constexpr (detail::Map<T>) {
            Json object = Json::object();
            for (const auto& [key, item] : value) object[keyText(key)] = write(item);
            return object;
        } else if constexpr (detail::List<T> || detail::isArray<T>) {
            Json list = Json::array();
            for (const auto& item : value)
                list.push_back(write(static_cast<const typename T::value_type&>(item)));
            return list;
        } else {
            static_assert(Record<T>, "neither a record nor a kind of value that JSON knows");
            Json object = Json::object();
            writeInto(object, value);
            return object;
        }
    }

    template <Record T>
    void writeInto(Json& object, const T& record) const {
        detail::eachField<T>([&]<class Row>(const Row& row) {
            const auto& value = record.*row.member;
            if constexpr (!std::is_same_v<decltype(row.leftOut), NoDefault>)
                if (style.leaveOutDefaults && value == row.leftOut) return;
            Json written = write(value);
            if (!(style.leaveOutNulls && written.is_null()))
                object[std::string(row.name)] = std::move(written);
        });
    }

private:
    static double shortest(float value);  // the double whose shortest text is that of the float

    template <class Key>
    static std::string keyText(const Key& key) {
        if constexpr (std::is_same_v<Key, std::string>)
            return key;
        else if constexpr (NamedEnum<Key>) {
            const std::string_view name = enumName(key);
            return name.empty() ? std::to_string(static_cast<long long>(key)) : std::string(name);
        } else
            return std::to_string(static_cast<long long>(key));
    }
};

template <class T>
TypeTags& TypeTags::add(std::string tag) {
    m_entries.push_back({std::move(tag), &typeid(T),
        [](const Json& json, const RecordReader& reader) {
            auto record = std::make_shared<T>();
            reader.read(json, *record);
            return record;
        },
        [](const TaggedRecord& record, Json& object, const RecordWriter& writer) {
            writer.writeInto(object, dynamic_cast<const T&>(record));
        }});
    return *this;
}

// All or nothing: what does not fit throws DataError, and the caller's old value stays as it was.
template <class T>
T recordFrom(const Json& json, std::string_view source, const RecordStyle& style = {}) {
    T value{};
    RecordReader{style, source}.read(json, value);
    return value;
}
template <class T>
T readRecord(std::string_view text, std::string_view source, const RecordStyle& style = {}) {
    return recordFrom<T>(parseJson(text, source), source, style);
}

template <class T>
std::string writeRecord(const T& value, const RecordStyle& style = {}) {
    return RecordWriter{style}.write(value).dump(style.indent);
}
