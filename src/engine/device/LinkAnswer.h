#pragma once

#include <chrono>
#include <future>
#include <optional>

// Whether something on the device opens a link. The device may take seconds to say so, and nobody waits for
// it: whoever wants to know asks again in a later frame.
class LinkAnswer {
public:
    LinkAnswer(bool opens) : m_known(opens) {}
    explicit LinkAnswer(std::shared_future<bool> later) : m_later(std::move(later)) {}

    [[nodiscard]] std::optional<bool> opens() const {  // none while the device hasn't said it
        if (m_known || m_later.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return m_known;
        return m_later.get();
    }

private:
    std::optional<bool> m_known;
    std::shared_future<bool> m_later;
};
