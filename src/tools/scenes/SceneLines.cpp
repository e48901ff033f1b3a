#include "SceneLines.h"

#include "OwnFolders.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

bool isSaid(const std::string& line) {
    return line.find(": ") != line.npos && line.find(" calls: ") == line.npos &&
           !line.starts_with("dark screen");
}

// Whether a line is about somebody. Scenes have other names for some people.
bool names(const std::string& line, const std::string& who) {
    const std::string word = who == "Baby Seal" ? "Seal" : who;
    return line.find(word) != line.npos || (who == "Stonemason" && line.find("Ugo") != line.npos);
}

// Whether a line of a scene says that somebody moves or builds: the camera then shows that place.
bool movesSomebody(const std::string& line) {
    constexpr std::string_view deeds[] = {
        " is at ", " are at ", " is in ", " are in ", " come", " walk", " run", " build", " dig"};
    return std::ranges::any_of(deeds, [&](std::string_view deed) { return line.find(deed) != line.npos; });
}

}  // namespace

SceneLines::SceneLines() {
    for (const auto& file : std::filesystem::directory_iterator(contentFolder() / "scenes")) {
        if (file.path().extension() != ".scene") continue;
        std::map<std::string, int> steps;
        Scene* scene = nullptr;
        int number = 0;
        for (const std::string& text : splitLines(readTextFile(file.path()).value_or(""))) {
            ++number;
            const std::string line(trim(std::string_view(text).substr(0, text.find("//"))));
            if (line.starts_with("# ")) {
                const std::string quest = line.substr(2, line.find(' ', 2) - 2);
                scene = &m_scenes[fmt::format("{}-{}", quest, ++steps[quest])];
                scene->chapter = file.path().stem();
            }
            if (scene && !line.empty()) scene->lines.push_back({number, line});
        }
    }
}

SceneLines::Line SceneLines::after(
    const std::string& scene, const std::string& said, const std::string& who) const {
    const auto& [chapter, lines] = m_scenes.at(scene);
    auto found = std::ranges::find_if(
        lines, [&](const Written& line) { return !said.empty() && line.text.ends_with(": " + said); });
    if (found == lines.end()) found = lines.begin();
    for (auto line = found + 1; line != lines.end() && !isSaid(line->text); ++line)
        if (names(line->text, who)) {
            found = line;
            break;
        }
    const auto leadsAway = [](const Written& line) { return line.text.starts_with("look at "); };
    const auto looks = std::find_if(std::reverse_iterator(found + 1), lines.rend(), [&](const Written& line) {
        return leadsAway(line) || (!isSaid(line.text) && movesSomebody(line.text));
    });
    return {.place = fmt::format("content/scenes/{}.scene:{}: {}", chapter, found->number, found->text),
        .ofAnotherPlace = looks != lines.rend() && leadsAway(*looks)};
}

const std::string& SceneLines::chapterOf(const std::string& scene) const {
    return m_scenes.at(scene).chapter;
}
