#include "templates/NeededParts.h"

#include "common/Sources.h"

#include "scene/SceneObject.h"
#include "text/Text.h"

namespace {

constexpr NeededParts rows[] = {
    {"levelui/LevelUI*", "BoostersMain/BoosterHolder04 BoostersMain/BoosterHolder05"},
    {"popup/LocalVideo", "Seconds"},
};

}  // namespace

std::span<const NeededParts> neededParts() { return rows; }

std::vector<std::string> missingParts(std::string_view key, const SceneObject& root) {
    std::vector<std::string> missing;
    for (const auto& [of, parts] : rows)
        if (fitsPattern(key, fmt::format("Assets/Bundles/{}", of)))
            for (const std::string& part : split(parts, ' '))
                if (!root.findPart(part)) missing.push_back(part);
    return missing;
}
