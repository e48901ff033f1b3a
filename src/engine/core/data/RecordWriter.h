#pragma once

#include "data/NamedEnum.h"
#include "data/RecordStyle.h"

#include <array>

// Makes JSON of values.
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
