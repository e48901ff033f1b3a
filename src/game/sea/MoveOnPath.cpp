/*
 * Moves a traveller over the points of a map and shows what has been won there. At the start the
 * map is laid out for `curMapPoint` at once; later a win shows what belongs to the point, and a
 * move runs a tween to the next one. Places and ways come from `placeOf` and `wayFrom`, which a
 * derived class can replace while the rest stays as it is. While `m_move` holds a tween, further
 * wins and moves are ignored, and `curMapPoint` grows only when that tween ends.
 */
#include "sea/MoveOnPath.h"

#include "base/Log.h"
#include "scene/Scene.h"

namespace {

void show(const Ref<SceneObject>& part, bool shown = true) {
    if (part) part->setActive(shown);
}
void play(const Ref<AudioSource>& sound) {
    if (sound) sound->Play();
}

}  // namespace

glm::vec3 MoveOnPath::GetQuinticBezierPoint(float t, const std::array<glm::vec3, 5>& p) {
    const float u = 1 - t;
    return u * u * u * u * p[0] + 4 * u * u * u * t * p[1] + 6 * u * u * t * t * p[2] +
           4 * u * t * t * t * p[3] + t * t * t * t * p[4];
}

// The tween's callbacks use this component, so the tween must not outlive it.
void MoveOnPath::destroy() { scene().tweens().cancel(m_move); }

// ---- Where it is --------------------------------------------------------------------------------

std::optional<MoveOnPath::Place> MoveOnPath::placeOf(int point) const {
    const int parts = static_cast<int>(my_pathPart.size());
    if (point < 1 || point > parts + 1 || parts == 0) return std::nullopt;
    // Four parts make five points: 1 to 4 are the starts of the parts, and 5 is the end of the
    // fourth, so both 4 and 5 lead to index 3.
    const auto part = static_cast<std::size_t>(std::min(point, parts) - 1);
    const SceneObject* at =
        (point > parts ? my_pathPart[part].point_end : my_pathPart[part].point_start).get();
    return at ? std::optional(Place{at->position(), at->localScale()}) : std::nullopt;
}

std::function<glm::vec3(float)> MoveOnPath::wayFrom(int point) const {
    if (point < 1 || point > static_cast<int>(my_pathPart.size())) return {};
    const PathPart& part = my_pathPart[static_cast<std::size_t>(point - 1)];
    std::array<glm::vec3, 5> points;
    std::size_t number = 0;
    for (const Ref<SceneObject>* each :
        {&part.point_start, &part.point_anchor1, &part.point_anchor2, &part.point_anchor3, &part.point_end}) {
        // A single missing point makes the whole way empty, and then `MoveToNextPoint` doesn't set
        // out.
        if (!*each) return {};
        points[number++] = (*each)->position();
    }
    // The positions are copied, so the curve stays as it was at the start of the move, whatever
    // happens to the objects.
    return [points](float t) { return GetQuinticBezierPoint(t, points); };
}

void MoveOnPath::setPlace(const Place& place) {
    constexpr float own = 75;  // points that are less than this above the traveller are drawn in front of it
    object().setPosition(place.position);
    object().setLocalScale(place.size);
    const SceneObject* const map = object().parent();
    if (!map) return;
    // Counts the children that come before the traveller. With the traveller at y = 100 and others
    // at 400, 250 and 170, the count ends at 170, which isn't above 175, and the traveller gets
    // index 2. It skips itself, or it would count as one of those behind.
    std::size_t behind = 0;
    for (const auto& each : map->children()) {
        if (each.get() == &object()) continue;
        if (each->localPosition().y <= object().localPosition().y + own) break;
        ++behind;
    }
    if (object().siblingIndex() != behind) object().setSiblingIndex(behind);
}

// Shows everything that was won before as it looks at the end of its animation, without playing that.
void MoveOnPath::InitAtCurPoint() {
    for (const MapChest& chest : chests) {
        const bool won = chest.point < curMapPoint;
        show(chest.open, won);
        show(chest.closed, !won);
        if (won && chest.anim) chest.anim->showEnd(chest.anim->defaultClip());
    }
    int point = 0;
    for (const Ref<SceneObject>& each : showObject) {
        // Points are numbered from 1, and the current one isn't won yet: at `curMapPoint` 3 the
        // first two objects are shown.
        const bool won = ++point < curMapPoint;
        show(each, won);
        if (auto* opens = each && won ? each->getBelow<Animation>() : nullptr)
            opens->showEnd(opens->defaultClip());
    }
    if (const std::optional<Place> place = placeOf(curMapPoint)) return setPlace(*place);
    logError("curMapPoint {} is out of bounds!", curMapPoint);
}

// ---- Onward -------------------------------------------------------------------------------------

void MoveOnPath::WinCurrentPoint() {
    // During a move `curMapPoint` is still the point that the traveller is leaving, so a win would
    // go to the wrong one.
    if (!finishedMoving() || !placeOf(curMapPoint)) return;
    play(pointAppear);
    if (const auto point = static_cast<std::size_t>(curMapPoint - 1); point < showObject.size())
        show(showObject[point]);  // the flower's own animation opens it
    for (const MapChest& chest : chests) {
        if (chest.point != curMapPoint) continue;
        show(chest.open);
        show(chest.closed, false);
        if (!chest.anim) continue;  // the star at the end and some chests have no animation
        chest.anim->play();
        play(chest.sound ? chest.sound : chestOpen);
    }
}

void MoveOnPath::MoveToNextPoint() {
    const auto way = wayFrom(curMapPoint);
    const std::optional<Place> from = placeOf(curMapPoint), to = placeOf(curMapPoint + 1);
    // At the last point there is no place to go to, and the traveller stays.
    if (!finishedMoving() || !way || !from || !to) return;
    play(movingToNextPoint);
    // The traveller turns only when it has arrived.
    const glm::vec3 there = glm::sign(from->size) * glm::abs(to->size);
    // If x goes from -1 to 0.8, `there` has -0.8: the size changes without passing through 0, and
    // `onEnd` sets the real 0.8.
    m_move = scene().tweens().start({.over = moveOnPath_time,
                                        .ease = Ease::inOutCubic,
                                        .onUpdate =
                                            [this, way, from = from->size, there](float t) {
                                                setPlace({way(t), glm::mix(from, there, t)});
                                            },
                                        .onEnd =
                                            [this, to = *to] {
                                                // Cleared first, so that `finishedMoving` already
                                                // holds when the arrival is shown.
                                                m_move = noTween;
                                                ++curMapPoint;
                                                setPlace(to);
                                                if (mainAnimObject) mainAnimObject->play();
                                            }},
        this);
}
