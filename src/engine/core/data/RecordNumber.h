#pragma once

#include "data/RecordTable.h"

#include <type_traits>

// The whole number that a record has under a name of its table. None: it has no such number.
template <class T>
auto numberNamed(T& record, std::string_view name) {
    std::conditional_t<std::is_const_v<T>, const int*, int*> found = nullptr;
    detail::eachField<std::remove_const_t<T>>([&](const auto& row) {
        if constexpr (std::is_same_v<decltype(&(record.*row.member)), decltype(found)>)
            if (row.name == name) found = &(record.*row.member);
    });
    return found;
}
