#pragma once

#include <map>
#include <string>
#include <vector>

// Where each scene stands in content/scenes, for whoever mends what was seen in it.
class SceneLines {
public:
    SceneLines();

    // What happens to somebody after a line was said and before the next one is, else that line itself: "content/scenes/1-1.scene:12:
    // Pip climbs out of Well".
    [[nodiscard]] std::string after(
        const std::string& scene, const std::string& said, const std::string& who) const;
    [[nodiscard]] const std::string& chapterOf(const std::string& scene) const;  // 1-1

private:
    struct Line {
        int number = 0;
        std::string text;
    };
    struct Scene {
        std::string chapter;
        std::vector<Line> lines;  // from its heading
    };
    std::map<std::string, Scene> m_scenes;  // 110040-2
};
