#pragma once

#include "IslandRows.h"

#include <span>

// Where the things of an island are, and where people can stand beside them, so that whoever writes a scene only has to say
// "Derov walks to Well".
class IslandPlan {
public:
    explicit IslandPlan(const IslandFile& island);

    struct Item {
        std::string name;
        Point at;
        float width;  // from its middle to each side
        int steps, skins;
        std::vector<Point> inside;  // of a boat: where one can stand in it
    };
    [[nodiscard]] const Item* find(std::string_view name) const;  // only what changes as the story goes on
    [[nodiscard]] std::vector<std::string> names() const;

    // To the left or right of a thing and a little before it; nobody covers anybody else or stands behind something.
    [[nodiscard]] Point placeBeside(const Item& item, std::span<const Point> taken) const;
    [[nodiscard]] static Point placeBehind(const Item& item);
    [[nodiscard]] static Point placeIn(const Item& item, std::span<const Point> taken);
    // Where somebody begins who is seen coming to a place.
    [[nodiscard]] Point wayTo(Point place) const;

private:
    struct Obstacle {
        Point at;
        float radius;  // in units of the world
    };
    [[nodiscard]] bool ground(Point place) const;
    [[nodiscard]] bool free(Point place) const;  // with room around
    template <class Cost>
    [[nodiscard]] Point cheapest(Point around, Cost cost) const;

    std::vector<Item> m_items;
    std::vector<std::vector<Point>> m_ground, m_rocks;
    std::vector<Obstacle> m_obstacles;
};
