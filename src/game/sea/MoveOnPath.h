#pragma once

#include "clips/Animation.h"
#include "platform/AudioSource.h"
#include "scene/Values.h"
#include "time/Tweens.h"

// Travels over a map from point to point. The points behind it were won, and their chests stand open; those
// before it are still to come. It shows a won point, opens the chest that waits there, and goes on to the
// next point.
//
// The map lists its points from the farthest on, which is the highest. The traveller lies among
// them: those that are farther are drawn behind it.
//
// The traveller has the size of the point where it is. It looks towards the next point: it is mirrored if its
// point is.
class MoveOnPath : public Component {
public:
    int curMapPoint = 1;  // the point where the traveller is; to be set before the first frame

    void WinCurrentPoint();
    void MoveToNextPoint();
    [[nodiscard]] bool finishedMoving() const { return m_move == noTween; }

    // A curve from the first point to the last one; the points between pull it towards them.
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

    // Where a point is, with its size. There is none beyond the last point.
    struct Place {
        glm::vec3 position, size;
    };
    [[nodiscard]] virtual std::optional<Place> placeOf(int point) const;
    // The way from a point to the next one, by parts from 0 to 1; empty when the map lacks some of it.
    [[nodiscard]] virtual std::function<glm::vec3(float)> wayFrom(int point) const;

private:
    struct PathPart {
        Ref<SceneObject> point_start, point_anchor1, point_anchor2, point_anchor3, point_end;
        RECORD(PathPart, point_start, point_anchor1, point_anchor2, point_anchor3, point_end)
    };
    struct MapChest {
        int point = 0;  // the chest opens when this point is won
        Ref<SceneObject> open, closed;
        Ref<Animation> anim;     // plays as the chest opens
        Ref<AudioSource> sound;  // null: the sound of all chests
        RECORD(MapChest, point, open, closed, anim, sound)
    };

    void InitAtCurPoint();
    void setPlace(const Place& place);

    Ref<AudioSource> pointAppear, chestOpen, movingToNextPoint;
    Ref<Animation> mainAnimObject;  // plays when the traveller arrives
    std::vector<MapChest> chests;
    std::vector<Ref<SceneObject>> showObject;  // what each point shows once it is won
    float moveOnPath_time = 2;
    std::vector<PathPart> my_pathPart;
    TweenId m_move = noTween;
};
