#include "catalogue/Coordinates.h"

#include <fmt/format.h>

Vec2& Vec2::vmove(EDirection direction, float distance) {
    switch (direction) {
    case EDirection::LEFT: x -= distance; break;
    case EDirection::RIGHT: x += distance; break;
    case EDirection::UP: y -= distance; break;
    case EDirection::DOWN: y += distance; break;
    case EDirection::UNDEFINED: break;
    }
    return *this;
}

std::string Vec2::ToString() const { return fmt::format("({},{})", x, y); }
std::string Vec2i::ToString() const { return fmt::format("({},{})", x, y); }
