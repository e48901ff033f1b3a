#pragma once

#include "popups/OwnedPopup.h"

class Heart;
class QuestsManager;

// Shown after a chapter's last quest: the chapter's present, and then a title that announces the next chapter
// or area and closes by itself.
class ChapterEnd : public Tracked {
public:
    ChapterEnd(Heart& game, QuestsManager& quests) : m_game(game), m_quests(quests) {}
    void show();

private:
    void layOut(const SceneObject& places) const;
    void announce();

    Heart& m_game;
    QuestsManager& m_quests;
    OwnedPopup m_popup;
    bool m_opensArea = false;  // whether the next chapter begins a new area
};
