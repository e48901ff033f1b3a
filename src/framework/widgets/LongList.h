#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"
#include "scene/Template.h"

// Shows a list of any length on a scroll view, with only as many rows as are in sight (a virtual list). A row
// that goes out of sight is filled anew and used at another place. Rows stand below one another, each as wide
// and as far aside as its template says; a row that is anchored to both sides follows the list's width. A
// child called "Below" lies in the middle of the space that the rows leave free. It is as large as fits
// there, and hidden if there is little space.
//
//     list.fill = [this](SceneObject& row, std::size_t place) {
//         writePart(row, "Name", m_friends[place].name);
//     };
//     list.OnPress.connect(*this, [this](std::size_t place, const std::string& button) { ... });
//     list.show(m_friends.size());
class LongList : public Component {
public:
    using Look = Asset<Template>;
    std::function<void(SceneObject& row, std::size_t place)> fill;
    Event<std::size_t, const std::string&> OnPress;  // a button in a row

    void show(std::size_t rows) { show(std::vector<Look>(rows, m_row)); }
    void show(std::vector<Look> rows);  // rows with different templates; the reader's place stays
    void toTop();                       // scrolls to the top, for another list
    void refresh() { m_stale = true; }  // fills the rows anew after their data has changed
    // Keeps this row in sight. While its place lies outside of the view, it stays at the view's edge.
    void pin(std::optional<std::size_t> place);
    [[nodiscard]] SceneObject* rowAt(std::size_t place) const;  // null unless it is in sight
    // Shows a row that is in sight once more, at the same place on another canvas, such as above a
    // shade. The copy can't be pressed.
    SceneObject* showAgain(std::size_t place, SceneObject& on) const;

    static constexpr auto record() {
        return fields(field(&LongList::m_row, "row"), field(&LongList::m_spacing, "spacing"));
    }

protected:
    void lateFrame() override;

private:
    struct Row {
        std::size_t place;
        Look look;
        Ref<SceneObject> object;
    };
    [[nodiscard]] float heightOf(std::size_t place) const;
    Row take(std::size_t place, SceneObject& parent);
    static void put(const Row& row, float top);
    void putAway(Row& row);
    void fillAll();
    void showBetween(float from, float to, SceneObject& content);
    void holdPinned(float from, SceneObject& window);
    void showBelow(glm::vec2 window) const;

    Look m_row;
    float m_spacing = 14;
    std::vector<Look> m_looks;
    std::vector<float> m_tops;  // the upper edge of each row, and the lower one of the last
    std::vector<Row> m_shown, m_spare;
    std::optional<std::size_t> m_pinned;
    std::optional<Row> m_pinnedRow;
    bool m_stale = false;
};
