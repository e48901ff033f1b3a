#pragma once

#include "ui/IPopup.h"

class Heart;
class InventoryPanelManager;
class PointedOut;
class QuestsManager;
struct Quest;

// The open quests of the chapter, a card for each: what it changes, what it costs, and a button that starts it. What has just
// ended is ticked off first, and makes room for what it opens.
class QuestPopupCtrl : public IPopup {
public:
    QuestPopupCtrl(Heart& game, QuestsManager& quests);
    ~QuestPopupCtrl() override;
    void Show();
    // The stars fly from the counter to the quest's button, then it begins.
    void ShowSpendStarAnimAndPlayQuest(int quest, int stars, std::function<void()> onAnimaionCompletd);

private:
    void preparePages();
    void showHeader();
    void showStorysEnd();  // for now
    void fill(SceneObject& bar, int from, int to, int all) const;
    SceneObject* AddQuestsToPanel(int quest, int place);
    void AddChildQuestToPanel(int quest, int place);  // before the player's eyes
    void fillCard(SceneObject& card, const Quest& quest) const;
    void lightFirst() const;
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
    bool m_clickedOnQuets = false;  // one quest begins here, once
};
