#include "ui/Layout.h"

#include "scene/SceneObject.h"
#include "ui/Text.h"

#include <algorithm>
#include <cmath>

namespace {
bool isPlaced(const SceneObject& child) {
    const auto* element = child.get<LayoutElement>();
    return child.activeSelf() && child.isRectangle() && !(element && element->ignored);
}
}  // namespace

void readValue(const RecordReader& reader, const Json& json, Borders& value) {
    std::array<float, 4> sides{};
    if (json.is_number())
        sides.fill(json.get<float>());
    else
        reader.read(json, sides);
    value = {sides[0], sides[1], sides[2], sides[3]};
}

void LayoutGroup::lateFrame() {
    const SceneObject* parent = object().parent();
    const LayoutGroup* above = parent ? parent->getAbove<LayoutGroup>() : nullptr;
    if (!above || !above->active()) layOutNow();  // otherwise the group above does it
}

void LayoutGroup::layOutNow() {
    widen();
    if (fitsWidth || fitsHeight) {
        glm::vec2 wanted = preferredSize(), size = object().size();
        if (const auto* element = object().get<LayoutElement>())
            wanted = glm::max(wanted, glm::vec2(element->minWidth, element->minHeight));
        if (fitsWidth) size.x = givesWay ? std::min(wanted.x, mostWidth()) : wanted.x;
        if (fitsHeight) size.y = wanted.y;
        if (size != object().size()) object().setSize(size);
    }
    place(items());
    layOutBelow(object());
}

float LayoutGroup::mostWidth() const {
    const SceneObject& ground = *object().parent();
    const float from = object().localPosition().x, part = 1 - object().pivot().x;
    float most = ground.size().x;
    for (const auto& other : ground.children()) {
        const auto* element = other->activeSelf() ? other->get<LayoutElement>() : nullptr;
        if (!element || element->clear <= 0) continue;
        const float begins = other->localPosition().x - other->size().x * other->pivot().x;
        most = std::min(most, (begins - element->clear - from) / part);
    }
    return most;
}

void LayoutGroup::layOutBelow(const SceneObject& object) {
    for (const auto& child : object.children()) {
        if (!child->activeSelf()) continue;
        if (auto* group = child->get<LayoutGroup>(); group && group->active())
            group->layOutNow();
        else
            layOutBelow(*child);
    }
}

void LayoutGroup::widen() {
    for (const auto& child : object().children()) {
        if (!isPlaced(*child)) continue;
        if (const glm::vec2 size = child->size(); givesWidth() && size.x != room().x)
            child->setSize({room().x, size.y});
        if (auto* group = child->get<LayoutGroup>()) group->widen();
    }
}

// The children with their sizes, which are mostly those of their rectangles. There are two exceptions.
// Layouts that fit their content have its size. Texts with a LayoutElement are as wide as their words; where
// the list sets their width, they are as high as the wrapped text.
LayoutGroup::Items& LayoutGroup::items() const {
    m_items.clear();
    for (const auto& child : object().children()) {
        if (!isPlaced(*child)) continue;
        const auto* element = child->get<LayoutElement>();
        Item item{child.get(), child->size(), element ? element->share : 0};
        if (const auto* group = child->get<LayoutGroup>(); group && (group->fitsWidth || group->fitsHeight)) {
            const glm::vec2 wanted = group->preferredSize();
            if (group->fitsWidth) item.size.x = wanted.x;
            if (group->fitsHeight) item.size.y = wanted.y;
        } else if (const auto* text = child->get<Text>(); text && element) {
            if (givesWidth())
                item.size.y = text->preferredSize(item.size.x).y;
            else
                item.size.x = text->preferredWidth();
        }
        if (element) item.size = glm::max(item.size, glm::vec2(element->minWidth, element->minHeight));
        m_items.push_back(item);
    }
    return m_items;
}

glm::vec2 LayoutGroup::room() const {
    return object().size() - glm::vec2(padding.left + padding.right, padding.top + padding.bottom);
}

glm::vec2 LayoutGroup::begin(const glm::vec2& all) const {
    const int side = static_cast<int>(alignment);
    const glm::vec2 part{static_cast<float>(side % 3) / 2, static_cast<float>(side / 3) / 2};
    return glm::vec2(padding.left, padding.top) + (room() - all) * part;
}

void LayoutGroup::put(const Item& item, const glm::vec2& at) const {
    SceneObject& child = *item.object;
    constexpr Anchors corner{{0, 1}, {0, 1}};
    if (child.anchors() != corner) child.setAnchors(corner);
    if (child.sizeDelta() != item.size) child.setSizeDelta(item.size);
    const glm::vec2 pivot = child.pivot();
    const glm::vec2 place{at.x + item.size.x * pivot.x, -at.y - item.size.y * (1 - pivot.y)};
    if (child.anchoredPosition() != place) child.setAnchoredPosition(place);
}

glm::vec2 ListLayout::preferredSize() const {
    const int along = vertical ? 1 : 0;
    glm::vec2 size{0, 0};
    float gap = 0;
    for (const Item& item : items()) {
        size[along] += item.size[along] + gap;
        size[1 - along] = std::max(size[1 - along], item.size[1 - along]);
        gap = spacing;
    }
    return size + glm::vec2(padding.left + padding.right, padding.top + padding.bottom);
}

void ListLayout::place(Items& items) {
    const int along = vertical ? 1 : 0, across = 1 - along;
    const glm::vec2 inside = room();
    float length = spacing * static_cast<float>(std::max<std::size_t>(items.size(), 1) - 1), shares = 0;
    for (const Item& item : items) {
        length += item.size[along];
        shares += item.share;
    }
    // If the list is too long, texts that may end in dots get shorter. In a list with `givesWay` all
    // texts do.
    for (Item& item : items) {
        const auto* text = vertical || length <= inside.x ? nullptr : item.object->get<Text>();
        if (!text || !(text->dots || givesWay)) continue;
        const float less = std::min(length - inside.x, item.size.x);
        item.size.x -= less;
        length -= less;
    }
    const float free = std::max(inside[along] - length, 0.f);
    if (shares > 0) {
        for (Item& item : items) item.size[along] += free * item.share / shares;
        length += free;
    }
    glm::vec2 all{0, 0};
    all[along] = length;
    float pen = begin(all)[along];
    for (Item& item : items) {
        if (stretch) item.size[across] = inside[across];
        glm::vec2 at = begin(item.size);
        at[along] = pen;
        put(item, at);
        pen += item.size[along] + spacing;
    }
}

std::size_t GridLayout::columnsFor(std::size_t items) const {
    if (rows > 0) return (items + static_cast<std::size_t>(rows) - 1) / static_cast<std::size_t>(rows);
    if (columns > 0) return static_cast<std::size_t>(columns);
    if (fitsWidth) return std::max<std::size_t>(items, 1);
    const float fitting = std::floor((room().x + spacing.x + 0.01f) / std::max(cell.x + spacing.x, 1.f));
    return static_cast<std::size_t>(std::max(fitting, 1.f));
}

glm::vec2 GridLayout::sizeFor(std::size_t items) const {
    if (items == 0) return {0, 0};
    const std::size_t across = columnsFor(items);
    const std::size_t down =
        rows > 0 ? std::min(static_cast<std::size_t>(rows), items) : (items + across - 1) / across;
    const glm::vec2 count{static_cast<float>(std::min(across, items)), static_cast<float>(down)};
    return count * (cell + spacing) - spacing;
}

glm::vec2 GridLayout::preferredSize() const {
    return sizeFor(items().size()) + glm::vec2(padding.left + padding.right, padding.top + padding.bottom);
}

void GridLayout::place(Items& items) {
    const std::size_t line = rows > 0 ? static_cast<std::size_t>(rows) : columnsFor(items.size());
    const glm::vec2 first = begin(sizeFor(items.size()));
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i].size = cell;
        const glm::vec2 place{static_cast<float>(i % line), static_cast<float>(i / line)};
        put(items[i], first + (rows > 0 ? glm::vec2(place.y, place.x) : place) * (cell + spacing));
    }
}
