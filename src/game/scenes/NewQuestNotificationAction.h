#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

class LTAnimation;

// Announces a quest that there will be to do next. It waits for its turn in the queue of the scene's player,
// which also hides it again.
class NewQuestNotificationAction final : public IQuestAction {
public:
    NewQuestNotificationAction(CinemaPlayer& player, const NewQuestNotificationConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override { doWork(); }  // asking for its turn twice changes nothing

    void Show();  // ends at once when there is nothing to announce
    void PlayHideAnimation();
    [[nodiscard]] bool isVisible() const { return m_phase == Phase::visible; }
    [[nodiscard]] bool hasShown() const { return m_phase != Phase::waits; }
    [[nodiscard]] int id() const { return m_id; }

private:
    enum class Phase { waits, comes, visible, goes };
    [[nodiscard]] LTAnimation* motion(std::string_view id) const;
    [[nodiscard]] static Seconds lengthOf(const LTAnimation* motion);
    void over();

    const NewQuestNotificationConfig& Cfg;
    Phase m_phase = Phase::waits;
};
