#pragma once

#include "scene/ComponentType.h"
#include "sea/MoveOnPath.h"
#include "sea/SplinePath2D.h"

// A path on a canvas, in units of its object. It gives the place at any part of its length.
class UISplinePath2D : public Component {
public:
    SplinePath2D path;
    float spacing = 0.1f, resolution = 1;

    // Return places in the world. Beyond the end of the path they return its end or, with `loop`, go on from
    // its start.
    [[nodiscard]] glm::vec3 GetPointByPercent(float percent, bool loop = false);  // `percent` from 0 to 1
    [[nodiscard]] glm::vec3 GetPointByDistance(float dist, bool loop = false);
    [[nodiscard]] float GetLenght();
    void SetUp();  // to be called after the path has changed

    RECORD(UISplinePath2D, path, spacing, resolution)

private:
    std::vector<glm::vec3> m_points;
    std::vector<float> m_distances;  // from the start, one for each point
};

// Travels over a map like `MoveOnPath`, but on one long path: each point lies at some part of its length.
class MoveOnPath_ : public MoveOnPath {
public:
    static constexpr auto record() {
        using M = MoveOnPath_;
        return fields(fieldsOf<MoveOnPath>(), field(&M::path, "path"), field(&M::pathPoint, "pathPoint"));
    }

protected:
    [[nodiscard]] std::optional<Place> placeOf(int point) const override;
    [[nodiscard]] std::function<glm::vec3(float)> wayFrom(int point) const override;

private:
    Ref<UISplinePath2D> path;
    std::vector<float> pathPoint;
};
