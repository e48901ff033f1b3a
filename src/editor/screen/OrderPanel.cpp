#include "screen/OrderPanel.h"

#include "ui/Button.h"
#include "ui/NumberField.h"

OrderPanel::OrderPanel(const Desk& desk, LEMain& main, DeskBoard& board) : m_desk(desk), m_main(main) {
    const auto close = [this] { m_desk.part("Settings").setActive(false); };
    desk.press("Settings", *this, close);
    for (const char* path : {"Settings/Panel/Count/Number", "Settings/Panel/Order/Number"}) {
        auto& field = desk.part<NumberField>(path);
        field.OnNumber.connect(*this, [this](int) { apply(); });
        field.OnDone.connect(*this, close);
        field.OnCancel.connect(*this, close);
    }
    for (std::size_t i = 0; i < Quorb::Editor::TYPES_OF_BLANKET_GOAL.size(); ++i) {
        SceneObject& colour =
            desk.make("Tool", desk.part("Settings/Panel/Colours"), {static_cast<float>(i) * 52, 0});
        desk.showPiece(colour.need("Picture"), Quorb::Editor::TYPES_OF_BLANKET_GOAL[i]);
        colour.need<Button>().OnClick.connect(*this, [this, i, close] {
            m_colour = Quorb::Editor::TYPES_OF_BLANKET_GOAL[i];
            apply();
            close();
        });
    }
    board.OnNumber.connect(*this, [this](const DeskBoard::Number& number) { open(number); });
}

void OrderPanel::open(const DeskBoard::Number& number) {
    const Quorb::Editor& editor = m_main.GetEditor();
    m_asked = number;
    int count = 0, order = 0;
    if (number.isOfBlanket) {
        const Quorb::Editor::Blanket& blanket = *editor.blanketAt(number.cell);
        count = blanket.m_goalCount;
        order = blanket.m_order;
        m_colour = blanket.m_pieceGoalType;
    } else {
        for (const Quorb::Editor::Piece& piece : editor.slot(number.cell)->pieces) {
            if (isSuperColorRocket(piece.type)) {
                count = piece.GoalCount;
                order = piece.Order;
            }
            if (piece.index > 0) order = piece.index;
        }
    }
    m_desk.part("Settings").setActive(true);
    m_desk.part("Settings/Panel/Count").setActive(count > 0);
    m_desk.part("Settings/Panel/Colours").setActive(number.isOfBlanket);
    m_desk.part<NumberField>("Settings/Panel/Count/Number").setNumber(count);
    m_desk.part<NumberField>("Settings/Panel/Order/Number").setNumber(order);
    auto& first =
        m_desk.part<NumberField>(count > 0 ? "Settings/Panel/Count/Number" : "Settings/Panel/Order/Number");
    first.beginWriting();
    first.chooseAll();
}

void OrderPanel::apply() {
    Quorb::Editor& editor = m_main.GetEditor();
    const int count = m_desk.part<NumberField>("Settings/Panel/Count/Number").number();
    const int order = m_desk.part<NumberField>("Settings/Panel/Order/Number").number();
    if (m_asked.isOfBlanket) {
        editor.changeBlanket(m_asked.cell, m_colour, count, order);
    } else if (const Quorb::Editor::Slot* slot = editor.slot(m_asked.cell)) {
        for (Quorb::Editor::Piece piece : std::vector(slot->pieces)) {
            if (isSuperColorRocket(piece.type)) {
                piece.GoalCount = count;
                piece.Order = order;
            }
            if (piece.index > 0) piece.index = order;
            editor.change(m_asked.cell, piece);
        }
    }
    m_main.saveNeeded();
}
