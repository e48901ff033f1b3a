#pragma once

#include "data/RecordTable.h"

#include <type_traits>

// Finds a whole number in a record by the name that it has in the record's table. Null if there is none.
template <class T>
auto numberNamed(T& record, std::string_view name) {
    using Number = std::conditional_t<std::is_const_v<T>, const int, int>;
    Number* found = nullptr;
    detail::eachField<std::remove_const_t<T>>([&]<class Row>(const Row& row) {
        if constexpr (std::is_same_v<Number&, decltype(record.*row.member)>)
            if (row.name == name) found = &(record.*row.member);
    });
    return found;
}
