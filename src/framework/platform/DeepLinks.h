#pragma once

#include "base/Event.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

// Links that lead into the game. A link is shortened before the player sends it. A link that the player has
// followed is received here. This class is for devices without a service that shortens links: they go out as
// they are.
class DeepLinks : public Tracked {
public:
    struct Request {
        // The link itself, the beginning of its short form, and the game's name in its store.
        std::string link, prefix, package;
        std::string title, description, image;  // shown to those who get the link
    };
    // Answers once, on the main thread: a link, or why there is none.
    using Answered = std::function<void(const std::string& link, const std::string& error)>;
    virtual void shorten(const Request& request, Answered answered) { answered(request.link, ""); }

    // To be called when the player has followed a link. The link waits until somebody listens.
    void receive(std::string link) {
        m_waiting.push_back(std::move(link));
        deliver();
    }
    void listen(const Tracked& owner, std::function<void(const std::string&)> handler) {
        OnLink.connect(owner, std::move(handler));
        deliver();
    }

private:
    void deliver() {
        if (OnLink.empty()) return;
        for (const std::string& link : std::exchange(m_waiting, {})) OnLink(link);
    }
    Event<const std::string&> OnLink;
    std::vector<std::string> m_waiting;
};
