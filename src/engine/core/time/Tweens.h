#pragma once

#include "base/Ref.h"
#include "time/Clock.h"
#include "time/Ease.h"

#include <functional>
#include <limits>
#include <vector>

// Names one tween or delayed call. No number is used twice, so cancelling one that is over does nothing.
using TweenId = int;
inline constexpr TweenId noTween = -1;
inline constexpr int forever = -1;

// A number on its way from one value to another. Callbacks come in this order: onStart once, when the delay
// is over; onUpdate in every update, the last time with exactly `to`; onEnd once.
struct NumberTween {
    float from = 0;
    float to = 1;
    Seconds over = 0;
    Seconds after = 0;
    Ease ease = Ease::linear;
    int loops = 1;          // `forever` for no end
    bool pingPong = false;  // every second loop runs backwards
    std::function<void()> onStart = {};
    std::function<void(float)> onUpdate = {};
    std::function<void()> onEnd = {};
};

// Runs tweens and delayed calls on frame time.
//
// Callbacks never run inside `start` or `call`, even with a delay of 0, but in the next update at the
// earliest. Within an update they run in the order in which they were started. Tweens and calls whose
// owner is gone end silently. An exception in a callback is logged and ends that callback alone.
class Tweens {
public:
    TweenId start(NumberTween tween, const Tracked* owner = nullptr);
    TweenId call(Seconds after, std::function<void()> what, const Tracked* owner = nullptr);

    void cancel(TweenId id);  // no callback comes any more
    void cancelOf(const Tracked& owner);
    void cancelAll();
    void refuseNew(bool refuse) { m_refuse = refuse; }  // while the game is being rebuilt

    [[nodiscard]] bool running(TweenId id) const;          // also while its delay lasts
    [[nodiscard]] bool anyOf(const Tracked& owner) const;  // also those whose delay still lasts
    [[nodiscard]] std::size_t count() const;

    void update(Seconds frame);

private:
    struct Running {
        TweenId id;
        bool ended = false;
        bool begun = false;
        LifeToken owner;
        Seconds age = 0;  // below 0 during the delay
        NumberTween tween;
    };
    void advance(Running& running, Seconds frame);
    template <class Self>
    static auto* find(Self& self, TweenId id);

    // Both lists are in the order of ids. New tweens wait in `m_asked` while an update goes
    // through `m_running`.
    std::vector<Running> m_running;
    std::vector<Running> m_asked;
    TweenId m_lastId = 0;
    bool m_refuse = false;
    bool m_updating = false;
};
