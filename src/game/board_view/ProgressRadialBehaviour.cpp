#include "board_view/ProgressRadialBehaviour.h"

#include "board_view/BoardDrawer.h"

void ProgressRadialBehaviour::start() {
    object().need<Image>().setFillAmount(0);
    auto* const drawer = scene().get<Quorb::BoardDrawer>();
    if (!drawer) return;
    drawer->hud().setChibyFillProgressImage(*this);
    // The first levels have no meter.
    if (drawer->view().RechargingClosed()) drawer->hud().hideChibyFillProgressImage();
}

void ProgressRadialBehaviour::frame() {
    if (m_value <= m_progressValue) return;
    const auto step = m_currentProgressSpeed * static_cast<float>(scene().clock().frame());
    m_progressValue = std::min(m_progressValue + step, m_value);
    object().need<Image>().setFillAmount(m_progressValue);
}

void ProgressRadialBehaviour::IncrementValue(int percent) {
    m_value += static_cast<float>(percent) / 100;
    m_currentProgressSpeed = ProgressSpeed;
}

void ProgressRadialBehaviour::fillUp(Seconds over) {
    if (m_progressValue >= 1) m_progressValue = 0;
    m_value = 1;
    constexpr Seconds atOnce = 0.01;
    m_currentProgressSpeed = (1 - m_progressValue) / static_cast<float>(std::max(over, atOnce));
}

void ProgressRadialBehaviour::settle(int percent) {
    m_value = static_cast<float>(percent) / 100;
    m_progressValue = -0.1f;  // below 0, so that even an empty meter is drawn once more
    m_currentProgressSpeed = ProgressSpeed;
}
