#pragma once

#include "base/Ref.h"

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

// Names one handler of an event, so that it can be detached. Detaching it twice does nothing.
enum class HandlerId : std::uint64_t { none = 0 };

// The part of an event that doesn't depend on its arguments, so that it is compiled only once.
class Handlers {
public:
    using MethodBytes = std::array<std::byte, 2 * sizeof(void*)>;
    struct Handler {
        LifeToken owner;
        const std::type_info* place = nullptr;  // the owner's type, for messages
        void (*call)() = nullptr;               // the event casts this back to its true type
        void* target = nullptr;                 // the object whose method is called
        MethodBytes method{};
        std::shared_ptr<const void> function{};  // set when the handler is a function, not a method
        HandlerId id{};
    };

    HandlerId attach(Handler handler);
    bool remove(HandlerId id);
    bool remove(const void* target, const MethodBytes& method);  // the first entry of this method
    void removeAll() { m_list.reset(); }
    [[nodiscard]] bool has(const void* target, const MethodBytes& method) const;
    [[nodiscard]] bool empty() const;

    // Calls `call` with `arguments` for each handler whose owner isn't gone.
    void callAll(void (*call)(const Handler&, void* arguments), void* arguments) const;

private:
    using List = std::vector<Handler>;

    bool removeAt(List::const_iterator place);
    List& changed();

    std::shared_ptr<List> m_list;
    std::uint64_t m_lastId = 0;
};

// A list of handlers, called synchronously in the order in which they were attached.
//
// All handlers that are attached when the event is raised are called, even if one of them detaches
// others, raises the event again or destroys it. Only handlers whose owner is gone are skipped.
template <class... Args>
class Event {
public:
    // Calls a method of `owner` for as long as `owner` lives. The method may take fewer arguments than the
    // event has: none, or the first ones.
    template <class Owner, class Base, class... Taken>
    HandlerId connect(Owner* owner, void (Base::*method)(Taken...)) {
        const Call call = [](const Handler& handler, const Args&... args) {
            void (Base::*of)(Taken...);
            std::memcpy(&of, handler.method.data(), sizeof of);
            callWith(static_cast<Base*>(handler.target), of, args...);
        };
        return m_handlers.attach({.owner = owner->lifeToken(),
            .place = &typeid(Owner),
            .call = reinterpret_cast<void (*)()>(call),
            .target = static_cast<Base*>(owner),
            .method = bytesOf(method)});
    }
    template <class Owner, class Base, class... Taken>
    HandlerId connectOnce(Owner* owner, void (Base::*method)(Taken...)) {  // attached at most once
        return isConnected(owner, method) ? HandlerId::none : connect(owner, method);
    }
    // Calls `handler` for as long as `owner` lives.
    HandlerId connect(const Tracked& owner, std::function<void(Args...)> handler) {
        return attach(owner.lifeToken(), &typeid(owner), std::move(handler));
    }
    // Calls `handler` until it is detached or the event is gone.
    HandlerId connect(std::function<void(Args...)> handler) {
        return attach({}, nullptr, std::move(handler));
    }

    // Detaches a method, once if it is attached several times. False when it isn't attached.
    template <class Owner, class Base, class... Taken>
    bool disconnect(Owner* owner, void (Base::*method)(Taken...)) {
        return m_handlers.remove(static_cast<Base*>(owner), bytesOf(method));
    }
    bool disconnect(HandlerId id) { return m_handlers.remove(id); }
    void disconnectAll() { m_handlers.removeAll(); }

    template <class Owner, class Base, class... Taken>
    [[nodiscard]] bool isConnected(Owner* owner, void (Base::*method)(Taken...)) const {
        return m_handlers.has(static_cast<Base*>(owner), bytesOf(method));
    }
    [[nodiscard]] bool empty() const { return m_handlers.empty(); }

    void operator()(Args... args) const {
        auto callOne = [&](const Handler& handler) {
            reinterpret_cast<Call>(handler.call)(handler, args...);
        };
        m_handlers.callAll(
            [](const Handler& handler, void* call) { (*static_cast<decltype(callOne)*>(call))(handler); },
            &callOne);
    }

private:
    using Handler = Handlers::Handler;
    using Call = void (*)(const Handler&, const Args&...);

    template <class Method>
    static Handlers::MethodBytes bytesOf(Method method) {
        static_assert(sizeof method <= sizeof(Handlers::MethodBytes));
        Handlers::MethodBytes bytes{};
        std::memcpy(bytes.data(), &method, sizeof method);
        return bytes;
    }
    template <class Target, class... Taken, class... Given>
    static void callWith(Target* target, void (Target::*method)(Taken...), Given&... args) {
        if constexpr (sizeof...(Taken) == 0) {
            (target->*method)();
        } else if constexpr (sizeof...(Taken) == sizeof...(Given)) {
            (target->*method)(static_cast<Taken>(args)...);
        } else {
            auto all = std::forward_as_tuple(args...);
            [&]<std::size_t... I>(std::index_sequence<I...>) {
                (target->*method)(static_cast<Taken>(std::get<I>(all))...);
            }
            (std::index_sequence_for<Taken...>());
        }
    }
    HandlerId attach(LifeToken owner, const std::type_info* place, std::function<void(Args...)> handler) {
        const Call call = [](const Handler& of, const Args&... args) {
            (*static_cast<const std::function<void(Args...)>*>(of.function.get()))(args...);
        };
        return m_handlers.attach({.owner = std::move(owner),
            .place = place,
            .call = reinterpret_cast<void (*)()>(call),
            .function = std::make_shared<const std::function<void(Args...)>>(std::move(handler))});
    }

    Handlers m_handlers;
};
