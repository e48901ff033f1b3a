#include "IslandPlan.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float roomToStand = 0.35f;  // between somebody and a thing
constexpr float personWidth = 85, personHeight = 170;
constexpr float comesFrom = 3.5f;  // units of the world

bool holds(const std::vector<Point>& outline, Point point) {
    bool inside = false;
    for (std::size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
        const Point a = outline[i], b = outline[j];
        if ((a.down > point.down) != (b.down > point.down) &&
            point.right < (b.right - a.right) * (point.down - a.down) / (b.down - a.down) + a.right)
            inside = !inside;
    }
    return inside;
}

}  // namespace

IslandPlan::IslandPlan(const IslandFile& island) {
    for (const Area& area : island.areas) {
        const Point middle = seen(area.at);
        const auto add = [middle](std::vector<std::vector<Point>>& to, std::vector<Point> outline) {
            for (Point& corner : outline) corner = corner + middle;
            to.push_back(std::move(outline));
        };
        for (const auto& outline : area.walk) add(m_ground, outline);
        for (const auto& leg : legsOf(area.way)) add(m_ground, leg);
        for (const auto& outline : area.rocks) add(m_rocks, outline);
        for (const Thing& thing : area.things) {
            const ThingKind kind = island.kindOf(thing.drawing);
            const Point at = thing.at + middle;
            const float foot = kind.foot * thing.size;
            if (foot > 0) m_obstacles.push_back({at, foot});
            if (kind.steps == 0 && !kind.named) continue;
            m_items.push_back(
                {nameOf(thing.drawing), at, foot > 0 ? foot * unit : personWidth, kind.steps, kind.skins});
            if (kind.named)
                for (const Point place : kind.way) m_items.back().inside.push_back(at + place * thing.size);
        }
    }
}

const IslandPlan::Item* IslandPlan::find(std::string_view name) const {
    const auto found = std::ranges::find(m_items, name, &Item::name);
    return found == m_items.end() ? nullptr : &*found;
}

std::vector<std::string> IslandPlan::names() const {
    std::vector<std::string> names;
    for (const Item& item : m_items) names.push_back(item.name);
    return names;
}

bool IslandPlan::ground(Point place) const {
    const auto here = [place](const std::vector<Point>& outline) { return holds(outline, place); };
    return std::ranges::any_of(m_ground, here) && std::ranges::none_of(m_rocks, here);
}

bool IslandPlan::free(Point place) const {
    constexpr float margin = 50;
    return ground(place + Point{margin, 0}) && ground(place - Point{margin, 0}) &&
           ground(place + Point{0, margin / depth}) && ground(place - Point{0, margin / depth}) &&
           std::ranges::none_of(m_obstacles, [place](const Obstacle& thing) {
               return distance(place, thing.at) < thing.radius + roomToStand;
           });
}

template <class Cost>
Point IslandPlan::cheapest(Point around, Cost cost) const {
    constexpr float reach = 700, step = 20;
    Point best = around;
    float least = 1e9f;
    for (float right = -reach; right <= reach; right += step)
        for (float down = -reach / depth; down <= reach / depth; down += step / depth) {
            const Point place = around + Point{right, down};
            if (const float price = cost(place); price < least && free(place)) best = place, least = price;
        }
    return best;
}

Point IslandPlan::placeBeside(const Item& item, std::span<const Point> taken) const {
    constexpr float covered = 800, inTheWay = 150;
    return cheapest(item.at, [&](Point place) {
        const Point from = place - item.at;
        const float aside = std::abs(from.right) - item.width - personWidth * 0.7f;
        float cost = std::hypot(aside, (from.down - item.width * 0.2f - 10) * depth);
        if (aside < -personWidth && from.down > 0) cost += inTheWay;
        for (const Point& other : taken)
            if (std::abs(place.right - other.right) < personWidth &&
                std::abs(place.down - other.down) < personHeight)
                cost += covered;
        for (const Obstacle& thing : m_obstacles)
            if (const Point before = thing.at - place;
                before.down > 0 && before.down < personHeight && std::abs(before.right) < thing.radius * unit)
                cost += covered;
        return cost;
    });
}

Point IslandPlan::placeBehind(const Item& item) {
    return item.at - Point{0, (item.width + roomToStand * unit) / depth};
}

Point IslandPlan::placeIn(const Item& item, std::span<const Point> taken) {
    const auto isFree = [taken](Point place) {
        return std::ranges::none_of(
            taken, [place](Point other) { return distance(place, other) < roomToStand; });
    };
    const auto found = std::ranges::find_if(item.inside, isFree);
    return found == item.inside.end() ? item.at : *found;
}

Point IslandPlan::wayTo(Point place) const {
    return cheapest(place, [place](Point from) { return std::abs(distance(from, place) - comesFrom); });
}
