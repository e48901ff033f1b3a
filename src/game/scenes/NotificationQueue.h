#pragma once

#include "base/Ref.h"

#include <deque>
#include <span>
#include <unordered_set>

class NewQuestNotificationAction;

// The quests that a scene announces, one at a time. Each stays as long as its line of the dialog. One without
// a line is hidden as soon as it has been seen.
class NotificationQueue {
public:
    // Queues the announcement of a quest. Further calls for the same one change nothing.
    void AddNewNotificationToShowList(NewQuestNotificationAction& one);
    void ReportQuestNotificationVisible(const NewQuestNotificationAction& one);
    // Called when the player goes on to the next line.
    void HideActiveQuestNotifications(std::span<const int> ofLine);
    void ResetActiveQuestNotificationId() { m_active = nullptr; }  // lets the next quest be shown

    void hideByItself(int id) { m_autoHide.insert(id); }
    void showNext();
    void hideActive();

private:
    std::unordered_set<int> m_autoHide;
    std::deque<Ref<NewQuestNotificationAction>> m_pending;
    Ref<NewQuestNotificationAction> m_active;
};
