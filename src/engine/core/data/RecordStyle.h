#pragma once

#include "data/Json.h"
#include "data/RecordTable.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

// Base class for data that `readValue` functions need beside the document. They get it as the `context` of
// the RecordStyle.
struct ReadContext {
    virtual ~ReadContext() = default;
};

// The types of records by the tags that stand for them in documents. An unknown tag fails the read.
class TypeTags {
public:
    // Written tags have `before` and `after` around the type's name. When reading, a comma and all behind it
    // are ignored.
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
    bool leaveOutDefaults = false;  // leaves out members that hold the default of their row
    bool leaveOutNulls = false;
    bool anyCase = false;      // member names are matched without case
    bool knownOnly = false;    // a member that the record doesn't have fails the read
    bool enumsByName = false;  // for writing; reading accepts numbers and names
    int indent = -1;
    const TypeTags* tags = nullptr;
    std::string_view tagName = "$type";  // the name of the member that holds the tag; written first
    const ReadContext* context = nullptr;
};

namespace detail {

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
