#pragma once

#include "render/Sprite.h"
#include "scene/ComponentType.h"
#include "text/TextLayout.h"

// Reads the widths of borders: [left, bottom, right, top], or one number for all.
void readValue(const RecordReader& reader, const Json& json, Borders& value);

// The wishes of an object for the layout in which it lies.
class LayoutElement : public Component {
public:
    float minWidth = 0, minHeight = 0;
    float share = 0;       // its share of the free room along a list
    bool ignored = false;  // the layout doesn't move it
    float clear = 0;       // lists with `givesWay` keep this distance from the object
    RECORD(LayoutElement, minWidth, minHeight, share, ignored, clear)
};

// Places the active children of its object in their order. It does so before each picture, and at once
// when asked.
class LayoutGroup : public Component {
public:
    Borders padding;
    Alignment alignment = Alignment::upperLeft;  // of the children together
    bool fitsWidth = false, fitsHeight = false;  // its rectangle takes the size of its content
    // The group grows no wider than its parent, and ends before objects with a `clear` distance.
    bool givesWay = false;

    // Lays out this group and all below it: every place and size is right when this returns.
    void layOutNow();
    [[nodiscard]] virtual glm::vec2 preferredSize() const = 0;

    RECORD(LayoutGroup, padding, alignment, fitsWidth, fitsHeight, givesWay)

protected:
    void lateFrame() override;

    struct Item {
        SceneObject* object;
        glm::vec2 size;
        float share;
    };
    using Items = std::vector<Item>;
    [[nodiscard]] Items& items() const;
    // Sets the width of the children first, since the height of wrapped texts depends on it.
    void widen();
    [[nodiscard]] virtual bool givesWidth() const { return false; }
    virtual void place(Items& items) = 0;
    // Puts a child at this place: to the right and down from the group's upper left corner.
    void put(const Item& item, const glm::vec2& at) const;
    [[nodiscard]] glm::vec2 room() const;  // inside the padding
    // The place at which content of this size begins, by the alignment.
    [[nodiscard]] glm::vec2 begin(const glm::vec2& all) const;

private:
    [[nodiscard]] float mostWidth() const;
    static void layOutBelow(const SceneObject& object);
    mutable Items m_items;  // kept, so that a resting layout allocates nothing
};

// Children one beside the other, or one below the other.
class ListLayout : public LayoutGroup {
public:
    bool vertical = false;
    float spacing = 0;
    bool stretch = false;  // children fill the list's whole width; in a horizontal list its height

    [[nodiscard]] glm::vec2 preferredSize() const override;

    static constexpr auto record() {
        return fields(fieldsOf<LayoutGroup>(), field(&ListLayout::vertical, "vertical"),
            field(&ListLayout::spacing, "spacing"), field(&ListLayout::stretch, "stretch"));
    }

protected:
    [[nodiscard]] bool givesWidth() const override { return vertical && stretch; }
    void place(Items& items) override;
};

// Children in rows of equal cells, or in columns.
class GridLayout : public LayoutGroup {
public:
    glm::vec2 cell{100, 100};
    glm::vec2 spacing{0, 0};
    int columns = 0;  // 0: as many as fit
    int rows = 0;     // if set, the columns are filled one after another

    [[nodiscard]] glm::vec2 preferredSize() const override;

    static constexpr auto record() {
        return fields(fieldsOf<LayoutGroup>(), field(&GridLayout::cell, "cell"),
            field(&GridLayout::spacing, "spacing"), field(&GridLayout::columns, "columns"),
            field(&GridLayout::rows, "rows"));
    }

protected:
    void place(Items& items) override;

private:
    [[nodiscard]] std::size_t columnsFor(std::size_t items) const;
    [[nodiscard]] glm::vec2 sizeFor(std::size_t items) const;
};
