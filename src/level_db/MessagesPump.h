#pragma once

#include <deque>
#include <functional>
#include <mutex>

// Hands actions from any thread to the one that calls `run` once a frame.
class MessagesPump {
public:
    void Add(std::function<void()> action) {
        const std::scoped_lock lock(m_mutex);
        if (action) m_actions.push_back(std::move(action));
    }
    void run() {  // runs all actions, also those that are added meanwhile
        while (const std::function<void()> action = next()) action();
    }

private:
    std::function<void()> next() {
        const std::scoped_lock lock(m_mutex);
        if (m_actions.empty()) return {};
        std::function<void()> action = std::move(m_actions.front());
        m_actions.pop_front();
        return action;
    }

    std::mutex m_mutex;
    std::deque<std::function<void()>> m_actions;
};
