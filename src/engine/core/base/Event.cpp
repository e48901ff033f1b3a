#include "base/Event.h"

#include "base/Faults.h"

#include <algorithm>

// Returns the list of handlers, so that it can be changed. If the event is just calling its handlers,
// the list is copied first.
Handlers::List& Handlers::changed() {
    if (!m_list)
        m_list = std::make_shared<List>();
    else if (m_list.use_count() > 1)
        m_list = std::make_shared<List>(*m_list);
    return *m_list;
}

HandlerId Handlers::attach(Handler handler) {
    List& list = changed();
    // Handlers whose owner is gone are removed here. Otherwise the list of a long-lived event would grow
    // for ever.
    std::erase_if(list, [](const Handler& old) { return old.owner.gone(); });
    handler.id = HandlerId{++m_lastId};
    list.push_back(std::move(handler));
    return list.back().id;
}

bool Handlers::removeAt(List::const_iterator found) {
    if (found == m_list->cend()) return false;
    const auto place = found - m_list->cbegin();
    List& list = changed();
    list.erase(list.begin() + place);
    return true;
}

bool Handlers::remove(HandlerId id) {
    return m_list && removeAt(std::ranges::find(*m_list, id, &Handler::id));
}

bool Handlers::remove(const void* target, const MethodBytes& method) {
    return m_list && removeAt(std::ranges::find_if(*m_list, [&](const Handler& handler) {
        return handler.target == target && handler.method == method;
    }));
}

bool Handlers::has(const void* target, const MethodBytes& method) const {
    return m_list && std::ranges::any_of(*m_list, [&](const Handler& handler) {
        return handler.target == target && handler.method == method && !handler.owner.gone();
    });
}

bool Handlers::empty() const {
    return !m_list ||
           std::ranges::all_of(*m_list, [](const Handler& handler) { return handler.owner.gone(); });
}

void Handlers::callAll(void (*call)(const Handler&, void*), void* arguments) const {
    // Keeps the list alive even if a handler destroys the event.
    const std::shared_ptr<const List> attachedNow = m_list;
    if (!attachedNow) return;
    for (const Handler& handler : *attachedNow)
        if (!handler.owner.gone()) guarded("event handler", handler.place, [&] { call(handler, arguments); });
}
