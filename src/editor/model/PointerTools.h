#pragma once

#include "model/LEMain.h"
#include "model/Tools.h"

// Turns what the pointer does over the board into steps of the level, by the tool that is in the
// hand. Places are those of the board, with fractions. A quick hand moves several cells between two
// looks at the pointer, and what lies on its way belongs to the stroke.
class PointerTools {
public:
    explicit PointerTools(LEMain& main) : m_main(main) {}

    [[nodiscard]] const std::string& GetSelectedTool() const { return m_selectedTool; }
    void setSelectedTool(std::string tool);

    enum class Hand { lays, takesAway };
    void press(Vec2 at, Hand hand);
    void move(Vec2 to);
    void release(std::optional<Vec2> at);  // none: beside the board
    [[nodiscard]] bool isPressed() const { return m_hand.has_value(); }

    // The cells that a press there would take, and why it would do nothing; `why` is empty where it
    // would do something.
    struct Outlook {
        std::vector<Point> cells;
        std::string why;
        bool isOfStroke = false;  // it is about all that was drawn since the press
    };
    [[nodiscard]] Outlook outlook(Point cell) const;
    // The stroke that is under way: the cell where a portal begins, or the cells of a blanket.
    [[nodiscard]] const std::vector<Point>& stroke() const { return m_stroke; }

    [[nodiscard]] static Point createSelectedSlotPos(Vec2 at);  // halves belong to the even cell

private:
    void handle(Point cell);
    bool turnPins(Quorb::Editor& editor, Point cell) const;
    bool ApplyCommandTool(Quorb::Editor& editor, Point cell) const;
    bool ApplyDelete(Quorb::Editor& editor, Point cell) const;

    LEMain& m_main;
    std::string m_selectedTool;
    std::optional<Hand> m_hand;
    Vec2 m_last;
    Point m_selectedSlotPos = Point::None;
    std::vector<Point> m_stroke;
};
