#pragma once

#include <map>
#include <string>
#include <vector>

// Finds the lines of scenes in content/scenes, so that a fault seen in a scene can be mended there.
class SceneLines {
public:
    SceneLines();

    struct Line {
        std::string place;  // for example: content/scenes/1-1.scene:12: Pip climbs out of Well
        // The camera has gone to another place by itself, and people speak of what it shows.
        bool ofAnotherPlace = false;
    };
    // Finds the line that names `who` between the spoken line `said` and the next spoken line. If there is
    // none, returns the spoken line itself.
    [[nodiscard]] Line after(const std::string& scene, const std::string& said, const std::string& who) const;
    [[nodiscard]] const std::string& chapterOf(const std::string& scene) const;  // for example 1-1

private:
    struct Written {
        int number = 0;
        std::string text;
    };
    struct Scene {
        std::string chapter;
        std::vector<Written> lines;  // from the scene's heading on
    };
    std::map<std::string, Scene> m_scenes;  // by name, for example 110040-2
};
