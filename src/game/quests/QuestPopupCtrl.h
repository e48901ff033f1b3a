#pragma once

#include "popups/IPopup.h"
#include "ui/Presses.h"

class Heart;
class InventoryPanelManager;
class PointedOut;
class QuestsManager;
struct Quest;

enum class QuestCloseReason { Other = 0, Info = 50, View = 51, Play = 52 };

// The open quests of the chapter, a card for each: what it changes, what it costs, and a button that starts
// it. A quest that has just ended is ticked off first, and makes room for those that it opens.
class QuestPopupCtrl : public IPopup {
public:
    QuestPopupCtrl(Heart& game, QuestsManager& quests);
    ~QuestPopupCtrl() override;
    void Show();
    void goToQuestTab() { turnTo(Page::quests); }
    // How long each page has been seen, in milliseconds: quests, events, things.
    std::array<std::int64_t, 3> shownFor();
    // Lets the stars fly from the counter to the quest's button; then the quest begins. Buttons and
    // pages don't answer meanwhile.
    void ShowSpendStarAnimAndPlayQuest(int quest, int stars, std::function<void()> onAnimaionCompletd);

private:
    enum class Page { quests, events, inventory };
    void preparePages();
    void turnTo(Page page) const;
    void showHeader();
    void showStorysEnd();  // for players who have finished all quests so far
    void fill(SceneObject& bar, int from, int to, int all) const;
    SceneObject* AddQuestsToPanel(int quest, int place);
    void AddChildQuestToPanel(int quest, int place);  // the card appears with an animation
    void fillCard(SceneObject& card, const Quest& quest) const;
    [[nodiscard]] int missingStars(int quest) const;
    void lightOne() const;
    void seeOff(int quest);
    [[nodiscard]] SceneObject* cardOf(int quest) const;
    void explainCards();
    void TryStartQuest(int quest);
    void later(Seconds after, std::function<void()> what);

    Heart& m_game;
    QuestsManager& m_questsManager;
    Ref<SceneObject> m_questsStripUI;  // holds the cards
    std::unique_ptr<InventoryPanelManager> m_inventoryPanelManager;
    std::unique_ptr<PointedOut> m_lesson;
    std::array<std::int64_t, 3> m_exposureTime{};
    std::size_t m_page = 0;
    Seconds m_pageShownAt = 0;
    std::optional<PressesOff> m_pressesOff;
    bool m_clickedOnQuets = false;  // a quest was started, so no other one may be
};
