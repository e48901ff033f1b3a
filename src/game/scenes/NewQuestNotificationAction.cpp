#include "scenes/NewQuestNotificationAction.h"

#include "Feature.h"
#include "content/TemplatePicture.h"
#include "scenes/CinemaPlayer.h"
#include "scenes/SceneServices.h"
#include "ui/Text.h"
#include "widgets/LTAnimation.h"
#include "widgets/LocalizationManager.h"

// ---- One of them --------------------------------------------------------------------------------

void NewQuestNotificationAction::doWork() { m_player.notifications.AddNewNotificationToShowList(*this); }

void NewQuestNotificationAction::Show() {
    const auto& announced = game().feature<SceneServices>()->announced;
    const auto quest = announced ? announced(Cfg.NewQuestID, m_player.Quest().Id) : std::nullopt;
    if (!quest || !openUI("Assets/Bundles/Quest/NewTask")) return over();
    m_phase = Phase::comes;
    if (SceneObject* image = m_ui->find("NewTask01/ImageHolder"))
        image->setActive(showPictureOf(game().assetManager, quest->PreviewImg, image));
    if (auto* text = m_ui->find<Text>("NewTask01/TextHolder/TextMission")) text->setText(L::t(quest->Story));
    constexpr Seconds toBeRead = 0.4;
    const auto visible = [this] {
        m_phase = Phase::visible;
        m_player.notifications.ReportQuestNotificationVisible(*this);
    };
    m_player.AddDelayedFunc(m_id, visible, lengthOf(motion("ShowS")) + toBeRead, true);
}

LTAnimation* NewQuestNotificationAction::motion(std::string_view id) const {
    for (LTAnimation* one : m_ui ? m_ui->getAllBelow<LTAnimation>() : std::vector<LTAnimation*>())
        if (one->id == id) return one;
    return nullptr;
}

// The action waits for as long as a motion takes, and not for its end, which might never be reported.
Seconds NewQuestNotificationAction::lengthOf(const LTAnimation* motion) {
    return motion ? Seconds{motion->delay} + motion->duration : 0;
}

void NewQuestNotificationAction::PlayHideAnimation() {
    m_phase = Phase::goes;
    LTAnimation* out = motion("allOut");
    if (out) out->play();
    m_player.AddDelayedFunc(
        m_id, [this] { over(); }, lengthOf(out), true);
}

void NewQuestNotificationAction::over() {
    m_player.notifications.ResetActiveQuestNotificationId();
    complete();
}

// ---- All of a scene -----------------------------------------------------------------------------

void NotificationQueue::AddNewNotificationToShowList(NewQuestNotificationAction& one) {
    if (!one.hasShown() && std::ranges::find(m_pending, &one) == m_pending.end()) m_pending.emplace_back(one);
}

void NotificationQueue::showNext() {
    if (m_active || m_pending.empty()) return;
    m_active = m_pending.front();
    m_pending.pop_front();
    m_active->Show();
}

void NotificationQueue::ReportQuestNotificationVisible(const NewQuestNotificationAction& one) {
    if (m_autoHide.contains(one.id())) hideActive();
}

void NotificationQueue::HideActiveQuestNotifications(std::span<const int> ofLine) {
    m_autoHide.insert(ofLine.begin(), ofLine.end());
    hideActive();
}

void NotificationQueue::hideActive() {
    if (m_active && m_active->isVisible()) m_active->PlayHideAnimation();
}
