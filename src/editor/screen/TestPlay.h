#pragma once

#include "Game.h"
#include "render/Camera.h"
#include "start/ProgramParts.h"

// Plays the level that is being edited, with the real game except for the island. Nothing that is won or
// spent is kept.
class TestPlay : public Tracked {
public:
    TestPlay(Engine& engine, SceneObject& object);

    void start(const Level& level, int number, const Camera::Part& part, const BoosterMap& boosters = {});
    void setPart(const Camera::Part& part);             // the part of the screen where the level is seen
    [[nodiscard]] std::string_view difficulty() const;  // how hard the random tiles are now
    void stop();
    [[nodiscard]] bool runs() const { return m_camera.get() != nullptr; }
    Event<> OnLeft;  // the level has ended, or the user has left it

    [[nodiscard]] AssetManager& assets() const { return *m_parts.assetManager; }
    [[nodiscard]] VantrelPrefs& prefs() const { return *m_parts.prefs; }

private:
    [[nodiscard]] RunningLevel& levels() const;

    ProgramParts m_parts;
    Game m_game;
    Ref<SceneObject> m_camera;
    int m_number = 0;  // number of the level that was played last
};
