#pragma once

#include "model/LEMain.h"
#include "model/Tools.h"

// Turns movements of the pointer over the board into changes of the level, with the chosen tool. Places are
// in cells, with fractions. A fast pointer may pass several cells between two frames. All cells on its way
// belong to the stroke.
class PointerTools {
public:
    explicit PointerTools(LEMain& main) : m_main(main) {}

    [[nodiscard]] const std::string& GetSelectedTool() const { return m_selectedTool; }
    void setSelectedTool(std::string tool);

    enum class Hand { lays, takesAway };
    void press(Vec2 at, Hand hand);
    void move(Vec2 to);
    void release(std::optional<Vec2> at);  // nothing: released outside the board
    [[nodiscard]] bool isPressed() const { return m_hand.has_value(); }

    // The cells that a press on a cell would change. If it can't change them, `why` has the reason.
    struct Outlook {
        std::vector<Point> cells;
        std::string why;
        bool isOfStroke = false;  // `cells` and `why` are about the stroke since the press
    };
    [[nodiscard]] Outlook outlook(Point cell) const;
    // The cells of the present stroke: the entrance of a portal, or the cells of a blanket.
    [[nodiscard]] const std::vector<Point>& stroke() const { return m_stroke; }

    // Returns the cell at this place. A place exactly between two cells belongs to the one with the
    // even number.
    [[nodiscard]] static Point createSelectedSlotPos(Vec2 at);

private:
    void handle(Point cell);
    [[nodiscard]] Outlook outlookOfPress(Point cell) const;
    [[nodiscard]] std::string whyUnchanged(Point last, Point cell) const;
    bool turnPins(Quorb::Editor& editor, Point cell) const;
    bool ApplyCommandTool(Quorb::Editor& editor, Point cell) const;
    bool ApplyDelete(Quorb::Editor& editor, Point cell) const;

    LEMain& m_main;
    std::string m_selectedTool;
    std::optional<Hand> m_hand;
    Vec2 m_last;
    Point m_selectedSlotPos = Point::None;
    std::vector<Point> m_stroke;
    bool m_hasChanged = false;        // the stroke has changed something
    std::string m_refusal;            // why the stroke couldn't change its last cell
    Point m_refusedAt = Point::None;  // this cell
};
