#include "time/Tweens.h"

#include "base/Faults.h"

#include <algorithm>
#include <cmath>

TweenId Tweens::start(NumberTween tween, const Tracked* owner) {
    if (m_refuse) return noTween;
    Running running{.id = ++m_lastId, .owner = {}, .age = -tween.after, .tween = std::move(tween)};
    if (owner) running.owner = owner->lifeToken();
    (m_updating ? m_asked : m_running).push_back(std::move(running));
    return m_lastId;
}

TweenId Tweens::call(Seconds after, std::function<void()> what, const Tracked* owner) {
    return start({.after = after, .onEnd = std::move(what)}, owner);
}

template <class Self>
auto* Tweens::find(Self& self, TweenId id) {
    for (auto* list : {&self.m_running, &self.m_asked}) {
        const auto found = std::ranges::lower_bound(*list, id, {}, &Running::id);
        if (found != list->end() && found->id == id)
            return found->ended || found->owner.gone() ? nullptr : &*found;
    }
    return decltype(&self.m_running.front()){nullptr};
}

void Tweens::cancel(TweenId id) {
    if (Running* running = find(*this, id)) running->ended = true;
}

void Tweens::cancelOf(const Tracked& owner) {
    const LifeToken token = owner.lifeToken();
    for (std::vector<Running>* list : {&m_running, &m_asked})
        for (Running& running : *list)
            if (running.owner == token) running.ended = true;
}

void Tweens::cancelAll() {
    for (std::vector<Running>* list : {&m_running, &m_asked})
        for (Running& running : *list) running.ended = true;
}

bool Tweens::running(TweenId id) const { return find(*this, id) != nullptr; }

bool Tweens::anyOf(const Tracked& owner) const {
    const LifeToken token = owner.lifeToken();
    for (const std::vector<Running>* list : {&m_running, &m_asked})
        for (const Running& running : *list)
            if (!running.ended && running.owner == token) return true;
    return false;
}

std::size_t Tweens::count() const {
    std::size_t result = 0;
    for (const std::vector<Running>* list : {&m_running, &m_asked})
        result += static_cast<std::size_t>(std::ranges::count(*list, false, &Running::ended));
    return result;
}

void Tweens::update(Seconds frame) {
    if (m_updating) return;  // a callback may run frames of its own, which mustn't update again
    m_updating = true;
    for (Running& running : m_running)
        if (!running.ended) advance(running, frame);
    // Erasing a tween destroys its callbacks, and a destructor may start new tweens: these wait in `m_asked`.
    std::erase_if(m_running, [](const Running& running) { return running.ended; });
    m_running.insert(
        m_running.end(), std::make_move_iterator(m_asked.begin()), std::make_move_iterator(m_asked.end()));
    m_asked.clear();
    m_updating = false;
}

void Tweens::advance(Running& running, Seconds frame) {
    // The time by which a tween may begin or end too early. The sum of the frame times can be a tiny bit too
    // small, and without this allowance a call would then come a frame late.
    constexpr Seconds rounding = 1e-9;
    running.ended = running.owner.gone();
    running.age += frame;
    if (running.ended || running.age < -rounding) return;

    const NumberTween& tween = running.tween;
    if (!running.begun) {
        running.begun = true;
        if (tween.onStart) guarded("start of a tween", nullptr, tween.onStart);
        if (running.ended) return;
    }
    const Seconds loopsGone = tween.over > 0 ? std::max(running.age, 0.0) / tween.over : tween.loops;
    const bool over = tween.loops != forever && loopsGone >= tween.loops - rounding;
    if (tween.onUpdate) {
        const double loop = over ? tween.loops - 1 : std::floor(loopsGone);
        const float part = over ? 1 : static_cast<float>(loopsGone - loop);
        const bool backwards = tween.pingPong && std::fmod(loop, 2) == 1;
        const float gone = ease(tween.ease, backwards ? 1 - part : part);
        const float value = gone == 1 ? tween.to : tween.from + (tween.to - tween.from) * gone;
        guarded("step of a tween", nullptr, [&] { tween.onUpdate(value); });
    }
    if (!over || running.ended) return;
    running.ended = true;  // set first, so that the last callback sees this tween as over
    if (tween.onEnd && !running.owner.gone()) guarded("delayed call", nullptr, tween.onEnd);
}
