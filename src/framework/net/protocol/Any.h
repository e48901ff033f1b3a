#pragma once

#include "data/RecordTable.h"

#include <concepts>
#include <memory>
#include <string_view>
#include <utility>

namespace Protocol {

// Holds a record of any class.
struct Box : TaggedRecord {
    [[nodiscard]] virtual std::string_view className() const = 0;
};
template <class T>
struct Boxed final : Box, T {
    Boxed() = default;
    explicit Boxed(T record) : T(std::move(record)) {}
    [[nodiscard]] std::string_view className() const override { return T::className(); }
};

// A record of class Base, or of one derived from it. It never changes, so threads may share it.
template <class Base>
class Any {
public:
    Any() : Any(Base()) {}
    template <std::derived_from<Base> T>
    Any(T record) : Any(std::make_shared<const Boxed<T>>(std::move(record))) {}
    explicit Any(std::shared_ptr<const Box> box)  // null if the box holds another kind
        : m_box(std::move(box)), m_record(dynamic_cast<const Base*>(m_box.get())) {}

    [[nodiscard]] const Base& operator*() const { return *m_record; }
    [[nodiscard]] const Base* operator->() const { return m_record; }
    explicit operator bool() const { return m_record != nullptr; }
    template <class T>
    [[nodiscard]] const T* as() const {  // null when the record is of another class
        return dynamic_cast<const T*>(m_box.get());
    }
    [[nodiscard]] std::string_view className() const { return m_box->className(); }
    [[nodiscard]] const Box& box() const { return *m_box; }

private:
    std::shared_ptr<const Box> m_box;
    const Base* m_record;
};

}  // namespace Protocol
