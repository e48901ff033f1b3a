#pragma once

#include "base/Ref.h"
#include "time/Clock.h"
#include "time/Ease.h"

#include <functional>
#include <limits>
#include <vector>

// Names one tween or delayed call. No number is used twice, so cancelling one that is
// over does nothing.
using TweenId = int;
inline constexpr TweenId noTween = -1;
inline constexpr int forever = -1;

// A number on its way from one value to another. Callbacks come in this order: onStart once, when
// the delay is over; onUpdate in every update, the last time with exactly `to`; onEnd once.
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
// Nothing ever runs inside the request, also not with a delay of 0: the next update is the
// earliest. Within one update everything runs in the order in which it was asked for. Tweens and
// calls whose owner is gone end without a word. An exception in a callback is logged and ends that
// callback alone.
class Tweens {
public:
    TweenId start(NumberTween tween, const Tracked* owner = nullptr);
    TweenId call(Seconds after, std::function<void()> what, const Tracked* owner = nullptr);

    void cancel(TweenId id);  // no callback comes any more
    void cancelOf(const Tracked& owner);
    void cancelAll();
    void refuseNew(bool refuse) { m_refuse = refuse; }  // while the game is being rebuilt

    [[nodiscard]] bool running(TweenId id) const;          // waiting ones too
    [[nodiscard]] bool anyOf(const Tracked& owner) const;  // waiting ones too
    [[nodiscard]] std::size_t count() const;

    void update(Seconds frame);

private:
    struct Running {
        TweenId id;
        bool ended = false;
        bool begun = false;
        LifeToken owner;
        Seconds age = 0;  // below 0 while it waits
        NumberTween tween;
    };
    void advance(Running& running, Seconds frame);
    template <class Self>
    static auto* find(Self& self, TweenId id);

    // Both lists are in the order of asking, which is the order of ids. What is asked for during
    // an update joins `m_running` when that update is over, so that nothing moves under a
    // callback's feet.
    std::vector<Running> m_running;
    std::vector<Running> m_asked;
    TweenId m_lastId = 0;
    bool m_refuse = false;
    bool m_updating = false;
};
