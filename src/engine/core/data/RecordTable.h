#pragma once

#include "data/MemberNames.h"

#include <string_view>

// The table in which a record lists its members: see data/Record.h.

// Base of records that a document tells apart by a type tag.
struct TaggedRecord {
    virtual ~TaggedRecord() = default;
};

struct NoDefault {};

template <class Owner, class Member, class Default = NoDefault>
struct Field {
    Member Owner::*member;
    std::string_view name;
    Default leftOut{};  // the value that is left out when writing
    bool writeOnly = false;
};

template <class Base>
struct BaseFields {};

template <class Owner, class Member>
constexpr auto field(Member Owner::*member, std::string_view name) {
    return Field<Owner, Member>{member, name};
}
template <class Owner, class Member, class Default>
constexpr auto field(Member Owner::*member, std::string_view name, Default leftOut) {
    return Field<Owner, Member, Default>{member, name, leftOut};
}
template <class Owner, class Member, class Default>
constexpr auto writeOnly(Field<Owner, Member, Default> row) {
    row.writeOnly = true;
    return row;
}
// Adds the rows of a base record, except those whose names the derived record has, too.
template <class Base>
constexpr BaseFields<Base> fieldsOf() {
    return {};
}
// Makes a table of its rows. The table is a function that passes all rows to another function:
// `T::record()(ask)`. A tuple would do the same, but every source that sees a record would take
// noticeably longer to compile.
template <class... Rows>
constexpr auto fields(Rows... rows) {
    return [rows...](auto&& ask) { return ask(rows...); };
}

// The whole table, for records whose members have the same names in the file as in the
// code: RECORD(Cell, type, layers)
#define RECORD_FIELD(Class, name) field(&Class::name, #name)
#define RECORD(Class, first, ...)                                                                            \
    static constexpr auto record() {                                                                         \
        return fields(                                                                                       \
            RECORD_FIELD(Class, first) FOR_EACH_MEMBER(RECORD_FIELD, Class __VA_OPT__(, ) __VA_ARGS__));     \
    }

template <class T>
concept Record = requires {
    T::record();
};

namespace detail {

template <Record T>
constexpr bool hasOwnField(std::string_view name) {
    const auto named = [&](const auto& row) {
        if constexpr (requires { row.name; })
            return row.name == name;
        else
            return false;
    };
    return T::record()([&](const auto&... rows) { return (named(rows) || ...); });
}

// Calls `visit` with every row, including those of base records.
template <Record T, class Visit>
constexpr void eachField(Visit&& visit) {
    auto take = [&]<class Row>(const Row& row) {
        if constexpr (requires { row.member; })
            visit(row);
        else
            []<class Base>(BaseFields<Base>, auto& visitHere) {
                eachField<Base>([&](const auto& baseRow) {
                    if (!hasOwnField<T>(baseRow.name)) visitHere(baseRow);
                });
            }(row, visit);
    };
    T::record()([&](const auto&... rows) { (take(rows), ...); });
}

template <Record T>
constexpr bool hasField(std::string_view name) {
    bool found = false;
    eachField<T>([&](const auto& row) { found = found || row.name == name; });
    return found;
}

}  // namespace detail
