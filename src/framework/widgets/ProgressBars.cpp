#include "widgets/ProgressBars.h"

#include "scene/Scene.h"
#include "ui/Image.h"
#include "ui/Text.h"
#include "widgets/LTAnimation.h"

void CountingBar::wake() { m_progressObj = object().get<Image>(); }

void CountingBar::count(int from, int to, int full) {
    m_from = from;
    m_to = to;
    m_full = full;
    m_timestamp = 0;
    m_counts = true;
}

void CountingBar::frame() {
    if (!m_counts) return;
    m_timestamp += static_cast<float>(scene().clock().frame());
    const bool done = m_timestamp >= AnimationTime;
    const double part = done ? 1 : double{m_timestamp} / AnimationTime;
    show(m_from + part * (m_to - m_from), m_full);
    if (!done) return;
    m_counts = false;
    finished();
}

void CountingBar::show(double value, int full) {
    if (m_progressObj) m_progressObj->setFillAmount(full == 0 ? 1 : static_cast<float>(value / full));
    if (m_currentValueText) m_currentValueText->setText(std::to_string(static_cast<int>(value)));
}

void ProgressBarAnimation::wake() {
    CountingBar::wake();
    if (auto* bar = object().get<Image>()) bar->setFillAmount(0);
}

void ProgressBarAnimation::StartAnimation(int value) {
    if (value == 0) return;
    if (m_onStartLTAnimation) m_onStartLTAnimation->play();
    count(0, value, MaxValue);
}

void ProgressBar::SetValues(int startValue, int finishValue) {
    m_startValue = startValue;
    m_finishValue = finishValue;
    show(startValue, finishValue);
}
