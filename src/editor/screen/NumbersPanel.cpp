#include "screen/NumbersPanel.h"

#include "run/Trap.h"
#include "ui/Button.h"
#include "ui/NumberField.h"
#include "ui/PointerName.h"

#include <fmt/format.h>

#include <cmath>

namespace {

constexpr std::size_t kindsOnTheDesk = 9;  // kinds of tiles that are always shown; a press shows the others

std::string nameOf(EPieceType type) {
    for (const tools::Family& family : tools::families())
        for (const std::string& kind : tools::kindsOf(family))
            if (enumName(type) == kind) return std::string(family.name);
    return std::string(enumName(type));
}

}  // namespace

NumbersPanel::NumbersPanel(const Desk& desk, LEMain& main)
    : m_desk(desk), m_main(main), m_goalsTitle(desk.part<Text>("Numbers/GoalsText").text()) {
    field(desk.part("Numbers/Moves"), main.goals.moves);
    field(desk.part("Numbers/Seed"), main.GetEditor().Level.seed);
    makeGoals();
    makePowerUps();
    makeChances(desk.part("Chances/Fields"), kindsOnTheDesk, 132, 61, 36, 6);
    desk.write("Chances/More", fmt::format("+ {}", ChanceCollection::kinds - kindsOnTheDesk));
    desk.press("Chances/More", *this, [this] { showAllChances(); });
}

NumberField& NumbersPanel::shown(SceneObject& object, int& number) {
    auto& field = object.need<NumberField>();
    m_fields.push_back({field, &number});
    return field;
}

// Connects a field with a number. Typing changes the number at once, and records a step if the level
// has changed.
void NumbersPanel::field(SceneObject& object, int& number) {
    shown(object, number).OnNumber.connect(*this, [this, &number](int typed) {
        number = typed;
        m_main.saveNeeded();
    });
}

void NumbersPanel::show(int levelNumber) {
    for (const Field& each : m_fields) {
        if (!each.field) continue;
        if (!each.field->isWriting() && each.field->number() != *each.number)
            each.field->setNumber(*each.number);
        each.field->setInteractable(m_main.editable());
    }
    m_desk.write("Numbers/GoalsText",
        goals() < mostGoals ? m_goalsTitle : fmt::format("Goals: players see only {}", mostGoals));
    for (const Ref<Text>& text : m_usualTries)
        text->setText(fmt::format("tries, as a note (usual: {}). It comes after losses.",
            ChanceCollection::defaultSecondChanceCount(levelNumber)));
}

void NumbersPanel::endWriting() {
    for (const Field& each : std::vector(m_fields))
        if (each.field) each.field->endWriting();
}

void NumbersPanel::makeGoals() {
    constexpr std::size_t columns = 5;
    SceneObject& goals = m_desk.part("Numbers/Goals");
    for (std::size_t i = 0; i < goalKinds().size(); ++i) {
        const GoalKind& kind = goalKinds()[i];
        SceneObject& goal = m_desk.make("Goal", goals, {float(i % columns) * 75, float(i / columns) * 45});
        goal.setName(std::string(enumName(kind.goal)));
        goal.need<PointerName>().text = std::string(kind.name);
        m_desk.showGoal(goal.need("Picture"), kind.goal);
        SceneObject& number = goal.need("Number");
        number.setName("Goal " + goal.name());
        NumberField& field = shown(number, m_main.goals.counts[i]);
        field.OnNumber.connect(*this, [this, i](int typed) { setGoal(i, typed); });
        field.OnRightClick.connect(*this, [this, i, &kind] {
            if (!m_main.editable()) return;
            setGoal(i, GoalsProperty::CalculateBlockerGoalCount(m_main.GetEditor(), kind));
        });
    }
}

std::size_t NumbersPanel::goals() const {
    const auto& goals = m_main.GetEditor().Level.goals;
    return goals ? goals->size() : 0;
}

// Changes a goal. The game shows only a few goals, so no more can be added; the title says why.
void NumbersPanel::setGoal(std::size_t row, int count) {
    int& now = m_main.goals.counts[row];
    if (now == 0 && goals() >= mostGoals) return m_main.OnChange();
    now = count;
    m_main.saveNeeded();
}

void NumbersPanel::makePowerUps() {
    SceneObject& holder = m_desk.part("Numbers/PowerUps");
    m_desk.makeText(holder, {0, 50}, {100, 30}, "from tiles");
    m_desk.makeText(holder, {0, 92}, {100, 30}, "charge");
    for (std::size_t i = 0; i < PowerUpsProp::kinds.size(); ++i) {
        const float x = 112 + static_cast<float>(i) * 64;
        SceneObject& picture = m_desk.make("At", holder, {x + 8, 0});
        picture.setSize({44, 44});
        m_desk.showPiece(picture, PowerUpsProp::kinds[i]);
        field(m_desk.make("Number", holder, {x, 50}), m_main.powerUps.pieces[i]);
        field(m_desk.make("Number", holder, {x, 92}), m_main.powerUps.fill[i]);
    }
}

// Makes the fields for the chances of tiles: a column for each kind, and a row for each list of each set.
void NumbersPanel::makeChances(
    SceneObject& holder, std::size_t kinds, float left, float column, float row, std::size_t lists) {
    constexpr std::string_view sets[] = {"", "Second set", "Hard set"};
    const float picture = std::min(row, column) - 4;
    for (std::size_t kind = 0; kind < kinds; ++kind) {
        SceneObject& icon =
            m_desk.make("At", holder, {left + float(kind) * column + (column - picture) / 2 - 1, -row});
        icon.setSize({picture, picture});
        icon.add<Image>().setColour(Colour().withAlpha(0));  // invisible, but it shows a name at the pointer
        const EPieceType piece = ChanceTypeToPieceType(static_cast<EChanceType>(kind + 1));
        icon.add<PointerName>().text = nameOf(piece);
        m_desk.showPiece(icon, piece);
    }
    float y = 0;
    const auto title = [&](std::string_view text) { m_desk.makeText(holder, {0, y}, {left, row - 4}, text); };
    for (std::size_t list = 0; list < lists; ++list) {
        if (list % ChanceCollection::listsOfSet == 0 && list > 0) {
            title(sets[list / ChanceCollection::listsOfSet]);
            if (list == ChanceCollection::listsOfSet) {
                field(m_desk.make("Number", holder, {left, y}), m_main.chances.replaysForChance2);
                m_usualTries.emplace_back(m_desk.makeText(holder, {left + 70, y}, {560, row - 4}, ""));
            }
            y += row;
        }
        title(ChanceCollection::columns()[list].name);
        for (std::size_t kind = 0; kind < kinds; ++kind) {
            SceneObject& number = m_desk.make("Number", holder, {left + float(kind) * column, y});
            number.setName(fmt::format("Chance {} {}", list, kind));
            number.setSize({column - 4, row - 5});
            shown(number, m_main.chances.numbers[list][kind])
                .OnNumber.connect(*this, [this, list, kind](int typed) {
                    m_main.chances.type(list, kind, typed);
                    m_main.saveNeeded();
                });
        }
        y += row;
    }
}

// Shows or hides the sheet with all kinds and lists. The sheet is made when it is first shown.
void NumbersPanel::showAllChances() {
    if (m_allChances) {
        m_allChances->setActive(!m_allChances->activeSelf());
    } else {
        SceneObject& sheet = m_desk.make("Sheet", m_desk.root(), {10, 538});
        sheet.setName("AllChances");
        sheet.setSize({1900, 532});
        sheet.setSiblingIndex(m_desk.part("RenamePanel").siblingIndex());
        SceneObject& holder = m_desk.make("At", sheet, {14, 50});
        constexpr float wide = 1872, titles = 150, row = 38;
        holder.setSize({wide, 470});
        const float column = std::floor((wide - titles) / float(ChanceCollection::kinds));
        makeChances(holder, ChanceCollection::kinds, titles, column, row, ChanceCollection::columns().size());
        SceneObject& less = m_desk.make("Button", sheet, {1790, 486});
        less.setName("Less");
        less.setSize({96, 36});
        less.need<Text>().setText("Less");
        less.need<Button>().OnClick.connect(*this, [this] { showAllChances(); });
        m_allChances = sheet;
    }
    m_main.OnChange();
}
