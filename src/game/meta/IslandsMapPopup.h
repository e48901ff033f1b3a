#pragma once

#include "scene/SceneObject.h"

#include <optional>

class MetaGame;

// The map of all islands: where the player is, and the way to every area that is open.
class IslandsMapPopup : public Tracked {
public:
    explicit IslandsMapPopup(MetaGame& metaGame) : m_metaGame(metaGame) {}

    void Show(int activeIsland, const glm::vec3& currentCameraPos);  // does nothing while it is open
    void Hide();
    void handleButtons(const std::string& button_name);

    // Where an area is to be seen; none when it lies on another island.
    [[nodiscard]] static std::optional<glm::vec3> placeOf(int area, int island);
    [[nodiscard]] static int islandOf(int area);  // 0: the map knows no such area

private:
    struct AreaData;
    static const AreaData AREAS_DATA[];
    [[nodiscard]] const AreaData& getActiveAreaByCameraPosition(const glm::vec3& camera) const;
    void placeIndicatorToButton(std::string_view holder_name) const;
    void showBadges() const;
    void travelTo(const AreaData& area);
    SceneObject* GetOrCreateLoadingPopup();

    MetaGame& m_metaGame;
    Ref<SceneObject> m_map, m_loadingPopup;
    int m_activeIsland = 1;
};
