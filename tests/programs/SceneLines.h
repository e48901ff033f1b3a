#pragma once

#include <map>
#include <string>
#include <vector>

// Where each scene stands in content/scenes, for whoever mends what was seen in it.
class SceneLines {
public:
    SceneLines();

    struct Line {
        std::string place;        // content/scenes/1-1.scene:12: Pip climbs out of Well
        bool isEntrance = false;  // he comes out of something
        bool ofAnotherPlace =
            false;  // the camera has gone there by itself, and people speak of what it shows
    };
    // What happens to somebody after a line was said and before the next one is; else that line itself.
    [[nodiscard]] Line after(const std::string& scene, const std::string& said, const std::string& who) const;
    [[nodiscard]] const std::string& chapterOf(const std::string& scene) const;  // 1-1

private:
    struct Written {
        int number = 0;
        std::string text;
    };
    struct Scene {
        std::string chapter;
        std::vector<Written> lines;  // from its heading
    };
    std::map<std::string, Scene> m_scenes;  // 110040-2
};
