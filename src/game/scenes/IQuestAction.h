#pragma once

#include "scene/SceneObject.h"

#include <functional>

class CinemaPlayer;
class Heart;
class MetaGame;

enum class Darkness { none, falls, whole };

// What one node of a scene does: a class for each type of node, an object for each node that has started.
//
// An action must end, whatever is missing or goes wrong: nothing is saved while a scene plays. One that has
// nothing to wait for ends at once.
class IQuestAction : public Tracked {
public:
    IQuestAction(CinemaPlayer& player, int id) : m_player(player), m_id(id) {}

    virtual void doWork() = 0;
    // Called when the whole scene is skipped: instead of `doWork`, or in the middle of its work. It leaves
    // everything as it would be after the action. Only questions to the player are still asked.
    virtual void doSkip() { complete(); }
    // Called in the frame of `doWork`, once all nodes that begin together have begun, and again
    // whenever others begin while the action works.
    virtual void othersBegan() {}
    virtual void frame() {}  // called each frame while the action works
    // Called when the action is over; the screen of `openUI` is removed anyway.
    virtual void freeResources() {}
    // Whether the action asks something, or shows the island's buttons or counters, which lie where the
    // "Skip" button does. The scene can't be skipped meanwhile.
    [[nodiscard]] virtual bool preventsSkipping() const { return false; }
    // Whether it waits for an answer that the player still gives when the scene is skipped meanwhile.
    [[nodiscard]] virtual bool isAsking() const { return false; }

    // The screen that makes all dark, and how long it takes until it counts as dark. That is a little longer
    // than its fade-in.
    static constexpr std::string_view blackScreen = "Assets/Bundles/popup/BlackScreenText";
    static constexpr Seconds darknessFalls = 0.35;

protected:
    void complete();  // may be called at any time, and more than once
    void completeAfter(Seconds time);
    // Returns a function that calls `complete`. It may be called even when this object is gone.
    [[nodiscard]] std::function<void()> done();
    SceneObject* openUI(std::string_view key);  // opens one screen at a time; null if the template is missing

    void showBlackScreen(std::string_view text);  // also ends the action after a moment

    [[nodiscard]] Heart& game() const;
    [[nodiscard]] MetaGame& island() const;

    CinemaPlayer& m_player;
    const int m_id;
    Ref<SceneObject> m_ui;

private:
    Darkness m_darkness = Darkness::none;
    friend class CinemaPlayer;
};
