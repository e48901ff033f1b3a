#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"

class Image;
class LTAnimation;
class Text;

// Fills the image beside it evenly over some seconds, while a text counts along.
class CountingBar : public Component {
public:
    float AnimationTime = 4;
    RECORD(CountingBar, AnimationTime, m_currentValueText)

protected:
    void wake() override;
    void frame() override;
    void count(int from, int to, int full);
    void show(double value, int full);
    virtual void finished() {}

private:
    Ref<Image> m_progressObj;
    Ref<Text> m_currentValueText;
    int m_from = 0, m_to = 0, m_full = 0;
    float m_timestamp = 0;
    bool m_counts = false;
};

// Fills from empty to a value out of `MaxValue`; the text also counts beyond the maximum.
class ProgressBarAnimation : public CountingBar {
public:
    int MaxValue = 25;
    Event<> OnProgressAnimFinished;
    // Fills the bar up to `value`. Begins anew if the bar is being filled already. Does nothing for 0.
    void StartAnimation(int value);
    // Shows a value at once, without counting.
    void stand(int value) { show(value, MaxValue); }

    static constexpr auto record() {
        return fields(fieldsOf<CountingBar>(), field(&ProgressBarAnimation::MaxValue, "MaxValue"),
            field(&ProgressBarAnimation::m_onStartLTAnimation, "m_onStartLTAnimation"));
    }

protected:
    void wake() override;
    void finished() override { OnProgressAnimFinished(); }

private:
    Ref<LTAnimation> m_onStartLTAnimation;
};

// Fills from one value to another, at which the bar is full.
class ProgressBar : public CountingBar {
public:
    void SetValues(int startValue, int finishValue);
    void StartAnimation() { count(m_startValue, m_finishValue, m_finishValue); }

    static constexpr auto record() {
        return fields(fieldsOf<CountingBar>(), field(&ProgressBar::m_startValue, "m_startValue"),
            field(&ProgressBar::m_finishValue, "m_finishValue"));
    }
    static constexpr auto methods() {
        return std::tuple{method("StartAnimation", &ProgressBar::StartAnimation)};
    }

private:
    int m_startValue = 0, m_finishValue = 100;
};
