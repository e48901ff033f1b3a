#include "time/Worker.h"

Worker::~Worker() {
    {
        const std::lock_guard lock(m_mutex);
        m_closing = true;
    }
    m_news.notify_one();
    if (m_thread.joinable()) m_thread.join();
}

void Worker::add(std::function<void()> work) {
    if (!m_thread.joinable()) m_thread = std::thread([this] { run(); });
    {
        const std::lock_guard lock(m_mutex);
        m_waiting.push_back(std::move(work));
    }
    m_news.notify_one();
}

void Worker::run() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_news.wait(lock, [this] { return m_closing || !m_waiting.empty(); });
        if (m_closing) return;
        std::function<void()> work = std::move(m_waiting.front());
        m_waiting.pop_front();
        lock.unlock();
        work();  // what it throws waits in its result
        work = nullptr;
        lock.lock();
    }
}
