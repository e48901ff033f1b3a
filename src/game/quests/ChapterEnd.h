#pragma once

#include "ui/OwnedPopup.h"

class Heart;
class QuestsManager;

// What follows a chapter's last quest: the chapter's present, and then a word on what begins, which
// goes by itself.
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
    bool m_opensArea = false;  // the next chapter begins a new area
};
