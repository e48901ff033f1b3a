#pragma once

#include "base/Faults.h"
#include "base/Ref.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

// Names one handler of an event, so that it can be detached. A stale one hits nothing.
enum class HandlerId : std::uint64_t { none = 0 };

// A list of handlers, called synchronously in the order in which they were attached.
//
// Who is called is settled when the event is raised: a handler may detach itself or others, attach more, raise
// the event again or destroy its sender, and the rest are still called. Only one whose owner is gone is skipped.
template <class... Args>
class Event {
public:
    // Calls a method of `owner` for as long as `owner` lives.
    template <class Owner, class Base, class... Taken>
    HandlerId connect(Owner* owner, void (Base::*method)(Taken...)) {
        Base* target = owner;
        return attach({nextId(), owner->lifeToken(), target, bytesOf(method), &typeid(Owner),
            [target, method](Args... args) { callWith<Taken...>(target, method, args...); }});
    }
    template <class Owner, class Base, class... Taken>
    HandlerId connectOnce(Owner* owner, void (Base::*method)(Taken...)) {  // attached at most once
        return isConnected(owner, method) ? HandlerId::none : connect(owner, method);
    }
    // Calls `handler` for as long as `owner` lives.
    HandlerId connect(const Tracked& owner, std::function<void(Args...)> handler) {
        return attach({nextId(), owner.lifeToken(), nullptr, {}, &typeid(owner), std::move(handler)});
    }
    // Calls `handler` until it is detached or the event is gone.
    HandlerId connect(std::function<void(Args...)> handler) {
        return attach({nextId(), {}, nullptr, {}, nullptr, std::move(handler)});
    }

    // Takes one entry of this method away; false when there was none.
    template <class Owner, class Base, class... Taken>
    bool disconnect(Owner* owner, void (Base::*method)(Taken...)) {
        return removeFirst(
            [target = static_cast<void*>(static_cast<Base*>(owner)), bytes = bytesOf(method)](
                const Handler& handler) { return handler.target == target && handler.method == bytes; });
    }
    bool disconnect(HandlerId id) {
        return removeFirst([id](const Handler& handler) { return handler.id == id; });
    }
    void disconnectAll() { m_handlers.reset(); }

    template <class Owner, class Base, class... Taken>
    [[nodiscard]] bool isConnected(Owner* owner, void (Base::*method)(Taken...)) const {
        void* target = static_cast<Base*>(owner);
        return m_handlers && std::ranges::any_of(*m_handlers, [&](const Handler& handler) {
            return handler.target == target && handler.method == bytesOf(method) && !handler.owner.gone();
        });
    }
    [[nodiscard]] bool empty() const {
        return !m_handlers ||
               std::ranges::all_of(*m_handlers, [](const Handler& h) { return h.owner.gone(); });
    }

    void operator()(Args... args) const {
        const std::shared_ptr<const Handlers> attachedNow = m_handlers;  // outlives the sender
        if (!attachedNow) return;
        for (const Handler& handler : *attachedNow)
            if (!handler.owner.gone())
                guarded("event handler", handler.place, [&] { handler.call(args...); });
    }

private:
    using MethodBytes = std::array<std::byte, 2 * sizeof(void*)>;
    struct Handler {
        HandlerId id;
        LifeToken owner;
        void* target;
        MethodBytes method;
        const std::type_info* place;
        std::function<void(Args...)> call;
    };
    using Handlers = std::vector<Handler>;

    template <class Method>
    static MethodBytes bytesOf(Method method) {
        static_assert(sizeof method <= sizeof(MethodBytes));
        MethodBytes bytes{};
        std::memcpy(bytes.data(), &method, sizeof method);
        return bytes;
    }
    // A method may take fewer arguments than the event has: none, or the first ones.
    template <class... Taken, class Target, class Method>
    static void callWith(Target* target, Method method, const Args&... args) {
        auto all = std::forward_as_tuple(args...);
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            (target->*method)(static_cast<Taken>(std::get<I>(all))...);
        }
        (std::index_sequence_for<Taken...>());
    }

    HandlerId nextId() { return HandlerId{++m_lastId}; }
    HandlerId attach(Handler handler) {
        const HandlerId id = handler.id;
        change([&](Handlers& list) {
            // Else an event that outlives its listeners would grow for ever.
            std::erase_if(list, [](const Handler& old) { return old.owner.gone(); });
            list.push_back(std::move(handler));
        });
        return id;
    }
    template <class Matches>
    bool removeFirst(Matches matches) {
        if (!m_handlers) return false;
        const auto found = std::ranges::find_if(*m_handlers, matches);
        if (found == m_handlers->end()) return false;
        const auto place = found - m_handlers->begin();
        change([&](Handlers& list) { list.erase(list.begin() + place); });
        return true;
    }
    // A list that is being walked is never touched: the change goes into a copy.
    template <class Change>
    void change(Change apply) {
        if (!m_handlers)
            m_handlers = std::make_shared<Handlers>();
        else if (m_handlers.use_count() > 1)
            m_handlers = std::make_shared<Handlers>(*m_handlers);
        apply(*m_handlers);
    }

    std::shared_ptr<Handlers> m_handlers;
    std::uint64_t m_lastId = 0;
};
