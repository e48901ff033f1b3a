#include "time/Worker.h"

#include <algorithm>

Worker::~Worker() {
    {
        const std::lock_guard lock(m_mutex);
        m_closing = true;
    }
    m_news.notify_one();
    if (m_thread.joinable()) m_thread.join();
}

void Worker::add(Task task) {
    if (!m_thread.joinable()) m_thread = std::thread([this] { run(); });
    {
        const std::lock_guard lock(m_mutex);
        (task.of ? m_later : m_waiting).push_back(std::move(task));
    }
    m_news.notify_one();
}

void Worker::hurry(const void* of) {
    const std::lock_guard lock(m_mutex);
    const auto found = std::ranges::find(m_later, of, &Task::of);
    if (found == m_later.end()) return;  // the work is done, or has begun
    m_waiting.push_back(std::move(*found));
    m_later.erase(found);
}

void Worker::forget(const void* of) {
    const std::lock_guard lock(m_mutex);
    std::erase_if(m_later, [of](const Task& task) { return task.of == of; });
}

void Worker::run() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_news.wait(lock, [this] { return m_closing || !m_waiting.empty() || !m_later.empty(); });
        if (m_closing) return;
        std::deque<Task>& next = m_waiting.empty() ? m_later : m_waiting;
        std::function<void()> work = std::move(next.front().work);
        next.pop_front();
        lock.unlock();
        work();  // an exception is kept in the work's result
        work = nullptr;
        lock.lock();
    }
}
