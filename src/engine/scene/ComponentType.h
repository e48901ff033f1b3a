#pragma once

#include "scene/Asset.h"
#include "scene/Component.h"
#include "scene/Values.h"

#include <array>
#include <limits>
#include <map>
#include <memory>
#include <tuple>
#include <typeinfo>
#include <vector>

// A member of a component, found by its name in templates. The name may lead into a record: "emitter.rate".
struct MemberPlace {
    void* at = nullptr;
    const std::type_info* type = nullptr;
    std::string_view rest = {};  // the part of the name behind the member: "x" in "size.x"
    template <class T>
    [[nodiscard]] T* as() const {
        return type && *type == typeid(T) ? static_cast<T*>(at) : nullptr;
    }
};

// A kind of component: how it is made, its settings for templates, and its methods that can be called by
// name. The component's class lists the last two:
//
//     RECORD(Shake, strength)
//     static constexpr auto methods() { return std::tuple{method("Stop", &Shake::stop)}; }
//
struct ComponentType {
    const std::type_info* info;
    std::size_t number;  // kinds are numbered in the order in which they are first used
    std::string name;    // without its namespace
    std::unique_ptr<Component> (*make)();
    void (*copySettings)(const Component& from, Component& to);
    void (*readSettings)(const Json& settings, const RecordReader& reader, Component& to);
    bool (*call)(Component& target, std::string_view method, const CallValue& value);
    MemberPlace (*find)(Component& of, std::string_view member);  // for clips; empty when there is none

    template <class T>
    static const ComponentType& of();
    static std::size_t nextNumber();
};

// The component as one of its base classes; none when that is no base of it. Searches need this very often,
// so the result is kept for each kind of component.
template <class T>
T* componentAs(const Component& component) {
    constexpr std::ptrdiff_t unknown = std::numeric_limits<std::ptrdiff_t>::min(), none = unknown + 1;
    static std::vector<std::ptrdiff_t> offsets;
    const std::size_t number = component.type().number;
    if (number >= offsets.size()) offsets.resize(number + 1, unknown);
    auto* const bytes = reinterpret_cast<char*>(const_cast<Component*>(&component));
    std::ptrdiff_t& offset = offsets[number];
    if (offset == unknown) {
        auto* const found = dynamic_cast<T*>(const_cast<Component*>(&component));
        offset = found ? reinterpret_cast<char*>(found) - bytes : none;
    }
    return offset == none ? nullptr : reinterpret_cast<T*>(bytes + offset);
}

template <class Owner, class... Taken>
struct NamedMethod {
    std::string_view name;
    void (Owner::*method)(Taken...);
};
template <class Owner, class... Taken>
constexpr NamedMethod<Owner, Taken...> method(std::string_view name, void (Owner::*of)(Taken...)) {
    return {name, of};
}

// The kinds of component that templates may name. Each is named as its class, unless another name is given.
class ComponentTypes {
public:
    template <class... Kinds>
    void add() {
        (add(ComponentType::of<Kinds>().name, ComponentType::of<Kinds>()), ...);
    }
    template <class T>
    void add(std::string_view name) {
        add(name, ComponentType::of<T>());
    }
    void add(std::string_view name, const ComponentType& type);
    [[nodiscard]] const ComponentType* find(std::string_view name) const;

private:
    std::map<std::string, const ComponentType*, std::less<>> m_types;
};

// A method call that is described in content: for a button's click, the end of a tween, or a moment
// in a clip.
struct BoundCall {
    Ref<SceneObject> target;
    std::string component;  // empty: whichever component of the target has such a method
    std::string method;
    std::string text;
    std::optional<double> number;
    void operator()() const;
    RECORD(BoundCall, target, component, method, text, number)
};

namespace detail {

std::string plainName(const std::type_info& type);
SceneObject* copyOf(const SceneObject* original);  // the original itself if it isn't part of the copied tree
Component* copyOfComponent(const Component* original);

// Copies a setting; references into the copied tree then lead to the copies.
template <class T>
void copySetting(const T& from, T& to) {
    if constexpr (std::is_same_v<T, Ref<SceneObject>>) {
        to = copyOf(from.get());
    } else if constexpr (requires { []<class C>(const Ref<C>&) {}(from); }) {
        []<class C>(const Ref<C>& source, Ref<C>& target) {
            target = static_cast<C*>(copyOfComponent(source.get()));
        }(from, to);
    } else if constexpr (List<T>) {
        to.clear();
        for (const auto& item : from) {
            typename T::value_type copy{};
            copySetting(static_cast<const typename T::value_type&>(item), copy);
            to.push_back(std::move(copy));
        }
    } else if constexpr (requires { []<class C, std::size_t size>(const std::array<C, size>&) {}(from); }) {
        for (std::size_t i = 0; i < from.size(); ++i) copySetting(from[i], to[i]);
    } else if constexpr (Record<T>) {
        eachField<T>([&](const auto& row) { copySetting(from.*row.member, to.*row.member); });
    } else {
        to = from;
    }
}

template <Record T>
MemberPlace memberOf(T& record, std::string_view name) {
    const std::size_t dot = std::min(name.find('.'), name.size());
    const std::string_view rest = name.substr(std::min(dot + 1, name.size()));
    MemberPlace found;
    eachField<T>([&](const auto& row) {
        if (row.name != name.substr(0, dot)) return;
        auto& member = record.*row.member;
        if constexpr (Record<std::remove_cvref_t<decltype(member)>>)
            if (!rest.empty()) {
                found = memberOf(member, rest);
                return;
            }
        found = {&member, &typeid(member), rest};
    });
    return found;
}

template <class T, class Owner, class... Taken>
void callNamed(T& target, void (Owner::*named)(Taken...), const CallValue& value) {
    if constexpr (sizeof...(Taken) == 0) {
        (target.*named)();
    } else {
        using Wanted = std::remove_cvref_t<std::tuple_element_t<0, std::tuple<Taken...>>>;
        static_assert(sizeof...(Taken) == 1, "a call by name hands over one value at most");
        if constexpr (std::is_arithmetic_v<Wanted>)
            (target.*named)(
                static_cast<Wanted>(std::holds_alternative<double>(value) ? std::get<double>(value) : 0));
        else
            (target.*named)(Wanted(
                std::holds_alternative<std::string_view>(value) ? std::get<std::string_view>(value) : ""));
    }
}

}  // namespace detail

template <class T>
const ComponentType& ComponentType::of() {
    static const ComponentType type{
        &typeid(T),
        nextNumber(),
        detail::plainName(typeid(T)),
        []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
        [](const Component& from, Component& to) {
            if constexpr (Record<T>) detail::copySetting(static_cast<const T&>(from), static_cast<T&>(to));
        },
        [](const Json& settings, const RecordReader& reader, Component& to) {
            if constexpr (Record<T>)
                reader.readRecord(settings, static_cast<T&>(to));
            else if (!settings.empty())
                reader.fail("has no settings");
        },
        [](Component& target, std::string_view name, const CallValue& value) {
            bool found = false;
            if constexpr (requires { T::methods(); })
                std::apply(
                    [&](const auto&... all) {
                        ((!found && all.name == name
                                 ? (found = true,
                                       detail::callNamed(static_cast<T&>(target), all.method, value))
                                 : void()),
                            ...);
                    },
                    T::methods());
            return found;
        },
        [](Component& of, std::string_view member) {
            if constexpr (Record<T>)
                return detail::memberOf(static_cast<T&>(of), member);
            else
                return MemberPlace();
        },
    };
    return type;
}
