#pragma once

#include "clips/Animation.h"
#include "platform/AudioSource.h"
#include "scene/Values.h"
#include "time/Tweens.h"

// Travels over a map from point to point. Behind it lie the points that were won and the chests that stand open; before it,
// what is still to come. It shows a won point, opens the chest that waits there, and goes on to the next one.
//
// It lies among its points, which are listed from the farthest on, the highest on the map: these are behind it.
//
// It has the size of the point where it is, and looks the way that leads on from there: the other way round where the point is
// mirrored.
class MoveOnPath : public Component {
public:
    int curMapPoint = 1;  // where it is; whoever makes the map sets it before the first frame

    void WinCurrentPoint();
    void MoveToNextPoint();
    [[nodiscard]] bool finishedMoving() const { return m_move == noTween; }

    // From the first point to the last one; those between pull it their way.
    static glm::vec3 GetQuinticBezierPoint(float t, const std::array<glm::vec3, 5>& points);

    static constexpr auto record() {
        using M = MoveOnPath;
        return fields(field(&M::curMapPoint, "curMapPoint"), field(&M::pointAppear, "pointAppear"),
            field(&M::chestOpen, "chestOpen"), field(&M::movingToNextPoint, "movingToNextPoint"),
            field(&M::mainAnimObject, "mainAnimObject"), field(&M::chests, "chests"),
            field(&M::showObject, "showObject"), field(&M::moveOnPath_time, "moveOnPath_time"),
            field(&M::my_pathPart, "my_pathPart"));
    }

protected:
    void start() override { InitAtCurPoint(); }
    void destroy() override;

    // Where a point is, with its size; none beyond the last one.
    struct Place {
        glm::vec3 position, size;
    };
    [[nodiscard]] virtual std::optional<Place> placeOf(int point) const;
    // The way from there to the next one, by parts from 0 to 1; none when it isn't whole.
    [[nodiscard]] virtual std::function<glm::vec3(float)> wayFrom(int point) const;

private:
    struct PathPart {
        Ref<SceneObject> point_start, point_anchor1, point_anchor2, point_anchor3, point_end;
        RECORD(PathPart, point_start, point_anchor1, point_anchor2, point_anchor3, point_end)
    };
    struct MapChest {
        int point = 0;  // whose win opens it
        Ref<SceneObject> open, closed;
        Ref<Animation> anim;     // as it opens
        Ref<AudioSource> sound;  // none: that of all chests
        RECORD(MapChest, point, open, closed, anim, sound)
    };

    void InitAtCurPoint();
    void setPlace(const Place& place);

    Ref<AudioSource> pointAppear, chestOpen, movingToNextPoint;
    Ref<Animation> mainAnimObject;  // when it arrives
    std::vector<MapChest> chests;
    std::vector<Ref<SceneObject>> showObject;  // what each point shows once it is won
    float moveOnPath_time = 2;
    std::vector<PathPart> my_pathPart;
    TweenId m_move = noTween;
};
