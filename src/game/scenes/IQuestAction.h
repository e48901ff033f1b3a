#pragma once

#include "scene/SceneObject.h"

#include <functional>

class CinemaPlayer;
class Heart;
class MetaGame;

enum class Darkness { none, falls, whole };

// What one node of a scene does: a class for each type of node, an object for each node that has
// started.
//
// It must end, whatever is missing or goes wrong: nothing is saved while a scene plays. Whoever
// finds nothing to wait for is over at once.
class IQuestAction : public Tracked {
public:
    IQuestAction(CinemaPlayer& player, int id) : m_player(player), m_id(id) {}

    virtual void doWork() = 0;
    // The whole scene is being skipped: instead of `doWork`, or in the middle of it. Leaves
    // everything as it would be afterwards; only what the player has to answer stays.
    virtual void doSkip() { complete(); }
    virtual void frame() {}          // while it works
    virtual void freeResources() {}  // it is over; what it has opened goes by itself
    // It shows the island's buttons or counters, which lie where "Skip" does, and can't be skipped.
    [[nodiscard]] virtual bool needsDisplay() const { return false; }

protected:
    void complete();  // from anywhere; harmless when repeated
    void completeAfter(Seconds time);
    [[nodiscard]] std::function<void()> done();  // to be called by others, who may outlive this
    SceneObject* openUI(std::string_view key);   // one at a time; none without such a template

    void showBlackScreen(std::string_view text);  // which is over after a moment

    [[nodiscard]] Heart& game() const;
    [[nodiscard]] MetaGame& island() const;

    CinemaPlayer& m_player;
    const int m_id;
    Ref<SceneObject> m_ui;

private:
    Darkness m_darkness = Darkness::none;
    friend class CinemaPlayer;
};
