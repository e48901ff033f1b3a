#pragma once

#include "base/Event.h"

// Videos that others pay for and a player watches for a reward: rewarded ads.
class RewardedVideos : public Tracked {
public:
    [[nodiscard]] virtual bool available() const = 0;  // one can be shown now
    virtual void show() = 0;

    // The events are raised in this order. A video that can't be shown only raises `failed`.
    enum class Event { opened, started, ended, rewarded, closed, failed };
    ::Event<Event> OnEvent;
};

// For devices without videos.
class NoVideos : public RewardedVideos {
public:
    [[nodiscard]] bool available() const override { return false; }
    void show() override { OnEvent(Event::failed); }
};
