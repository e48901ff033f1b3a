/*
 * Turns a path into a table of evenly spaced points with their distances from the start, and looks
 * up places in it. The table is filled at the first question and then kept until `SetUp` runs
 * again. `MoveOnPath_` answers the questions of `MoveOnPath` from it.
 */
#include "sea/UISplinePath2D.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

void UISplinePath2D::SetUp() {
    m_points = path.GetEquidistancePoints(spacing, resolution);
    m_distances = {0};
    for (std::size_t i = 1; i < m_points.size(); ++i)
        m_distances.push_back(m_distances.back() + glm::distance(m_points[i - 1], m_points[i]));
}

float UISplinePath2D::GetLenght() {
    if (m_points.empty()) SetUp();
    return m_distances.back();
}

glm::vec3 UISplinePath2D::GetPointByPercent(float percent, bool loop) {
    return GetPointByDistance((percent > 1 ? glm::fract(percent) : percent) * GetLenght(), loop);
}

glm::vec3 UISplinePath2D::GetPointByDistance(float dist, bool loop) {
    const float length = GetLenght();
    if (dist > length) dist = loop && length > 0 ? length * glm::fract(dist / length) : length;
    const auto next =
        static_cast<std::size_t>(std::ranges::lower_bound(m_distances, dist) - m_distances.begin());
    // A distance of 0 or less gives the first point, one past the table the last.
    if (next == 0 || next == m_points.size()) return object().toWorld(m_points[next == 0 ? 0 : next - 1]);
    // The entry before is less than `dist` and this one isn't, so `gap` is above 0. With distances
    // 0, 1, 2 and `dist` 1.25 it mixes the last two points by 0.25.
    const float from = m_distances[next - 1], gap = m_distances[next] - from;
    return object().toWorld(glm::mix(m_points[next - 1], m_points[next], (dist - from) / gap));
}

std::optional<MoveOnPath::Place> MoveOnPath_::placeOf(int point) const {
    if (!path || point < 1 || point > static_cast<int>(pathPoint.size())) return std::nullopt;
    return Place{
        path->GetPointByPercent(pathPoint[static_cast<std::size_t>(point - 1)]), object().localScale()};
}

std::function<glm::vec3(float)> MoveOnPath_::wayFrom(int point) const {
    if (!path || point < 1 || point >= static_cast<int>(pathPoint.size())) return {};
    const auto place = static_cast<std::size_t>(point - 1);
    // The reference is tested at each call, as the path may go away during the move.
    return [way = path, from = pathPoint[place], to = pathPoint[place + 1]](
               float t) { return way ? way->GetPointByPercent(glm::mix(from, to, t)) : glm::vec3(0); };
}
