#pragma once

#include "data/NamedEnum.h"

#include <climits>
#include <functional>
#include <string>

// A slot's neighbours are listed in this order.
#define DIRECTIONS(value) value(LEFT, 0) value(RIGHT, 1) value(UP, 2) value(DOWN, 3) value(UNDEFINED, 4)

NAMED_ENUM(EDirection, int, DIRECTIONS)

// A place on the board: x is the column from the left, y the row from the top.
struct Vec2 {
    float x = 0;
    float y = 0;

    [[nodiscard]] bool IsInvalid() const { return x != x && y != y; }
    Vec2& vmove(EDirection direction, float distance);
    [[nodiscard]] std::string ToString() const;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, float factor) { return {a.x * factor, a.y * factor}; }
    friend Vec2 operator/(Vec2 a, float divisor) { return {a.x / divisor, a.y / divisor}; }
    friend bool operator==(Vec2, Vec2) = default;
};

template <>
struct std::hash<Vec2> {
    std::size_t operator()(Vec2 v) const { return std::hash<float>()(v.x) * 31 + std::hash<float>()(v.y); }
};

// A place in the view's space: smaller z is nearer to the player.
struct Vec3 {
    float x = 0;
    float y = 0;
    float z = 0;
};

// A cell that may be missing: without coordinates it is invalid.
struct Vec2i {
    int x = INT_MIN;
    int y = INT_MIN;

    [[nodiscard]] bool IsInvalid() const { return x == INT_MIN || y == INT_MIN; }
    [[nodiscard]] std::string ToString() const;
};

// A distance in cells, as the patterns of power-ups list them.
struct Point {
    int x = 0;
    int y = 0;

    static const Point None;
    friend bool operator==(Point, Point) = default;
};
inline constexpr Point Point::None{INT_MIN, INT_MIN};

template <>
struct std::hash<Point> {
    std::size_t operator()(Point p) const { return static_cast<std::size_t>(p.x ^ p.y); }
};
