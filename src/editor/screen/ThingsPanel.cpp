#include "screen/ThingsPanel.h"

#include "input/Input.h"
#include "ui/Button.h"
#include "ui/PointerName.h"

#include <fmt/format.h>

using enum EPieceType;

ThingsPanel::ThingsPanel(const Desk& desk, PointerTools& tools) : m_desk(desk), m_tools(tools) {
    makeThings();
    constexpr std::size_t tile = 10;
    takeUp(tile, 0);
}

void ThingsPanel::makeThings() {
    constexpr int columns = 7;
    constexpr float step = 47, title = 26;
    SceneObject& holder = m_desk.part("Things/Groups");
    std::string_view group;
    glm::vec2 at{0, 0};
    int column = columns;
    const std::span<const tools::Family> families = tools::families();
    for (std::size_t i = 0; i < families.size(); ++i) {
        const tools::Family& family = families[i];
        if (std::exchange(group, family.group) != family.group) {
            if (i > 0) at.y += step;
            m_desk.makeText(holder, {4, at.y}, {300, title}, group);
            at.y += title;
            column = 0;
        } else if (column == columns) {
            at.y += step;
            column = 0;
        }
        SceneObject& button = m_desk.make("Tool", holder, {static_cast<float>(column++) * step, at.y});
        button.setName(std::string(family.name));
        const std::string key = family.key ? fmt::format(" ({})", static_cast<char>(family.key - 32)) : "";
        button.need<PointerName>().text = std::string(family.name) + key;
        m_desk.showTool(button.need("Picture"), family);
        button.need<Button>().OnClick.connect(*this, [this, i] { takeUp(i, m_lastKinds[i]); });
        m_buttons.emplace_back(button);
    }
    m_lastKinds.resize(families.size());
}

void ThingsPanel::takeUp(std::size_t family, std::size_t kind) {
    if (m_tools.isPressed()) return;
    const std::vector<std::string> kinds = tools::kindsOf(tools::families()[family]);
    kind = std::min(kind, kinds.size() - 1);
    constexpr std::size_t colours = 6;
    if (kinds.size() == colours)  // a colour is chosen for all families with colours at once
        for (std::size_t other = 0; other < m_lastKinds.size(); ++other)
            if (tools::kindsOf(tools::families()[other]).size() == colours) m_lastKinds[other] = kind;
    m_lastKinds[family] = kind;
    if (family != m_family) m_familyBefore = std::exchange(m_family, family);
    std::string tool = kinds[kind];
    if (isPinmap(tools::stringToEPieceType(tool).type)) tool = fmt::format("PINMAP{}_{}", kind, m_pins);
    m_tools.setSelectedTool(std::move(tool));
    showHand();
    OnChange();
}

void ThingsPanel::emptyHand() {
    m_tools.setSelectedTool("");
    showHand();
    OnChange();
}

void ThingsPanel::showHand() {
    const tools::Family& family = tools::families()[m_family];
    const std::vector<std::string> kinds = tools::kindsOf(family);
    const bool empty = m_tools.GetSelectedTool().empty();
    for (std::size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i]->need("Chosen").setActive(!empty && i == m_family);
    SceneObject &picture = m_desk.part("Things/Hand/Picture"), &holder = m_desk.part("Things/Hand/Kinds");
    Desk::clear(picture);
    Desk::clear(holder);
    m_desk.write("Things/Hand/Name", empty ? "An empty hand" : std::string(family.name));
    m_desk.write("Things/Hand/Use", "");
    if (empty) return;
    const EPieceType held = tools::stringToEPieceType(kinds[m_lastKinds[m_family]]).type;
    if (held != UNKNOWN)
        m_desk.showPiece(picture, held);
    else
        m_desk.showTool(picture, family);
    const bool map = isPinmap(tools::stringToEPieceType(kinds.front()).type);
    m_desk.write(
        "Things/Hand/Use", map ? fmt::format("{} pins: keys 1 to 7", m_pins) : std::string(family.use));
    const std::size_t count = kinds.size() > 1 ? kinds.size() : 0;
    for (std::size_t i = 0; i < count; ++i) {
        SceneObject& button = m_desk.make("Tool", holder, {static_cast<float>(i) * 45, 0});
        button.setName(kinds[i]);
        m_desk.showPiece(button.need("Picture"), tools::stringToEPieceType(kinds[i]).type);
        button.need<PointerName>().text = fmt::format("{}", i + 1);
        button.need("Chosen").setActive(i == m_lastKinds[m_family]);
        button.need<Button>().OnClick.connect(*this, [this, i] { takeUp(m_family, i); });
    }
}

void ThingsPanel::keys(const Input& input) {
    if (input.wentDown(Key::tab)) takeUp(m_familyBefore, m_lastKinds[m_familyBefore]);
    for (std::size_t family = 0; family < tools::families().size(); ++family)
        if (const char key = tools::families()[family].key; key && input.wentDown(Key(key)))
            takeUp(family, m_lastKinds[family]);
    const bool map = isPinmap(tools::stringToEPieceType(m_tools.GetSelectedTool()).type);
    for (int digit = 0; digit < 7; ++digit) {
        if (!input.wentDown(Key('1' + digit))) continue;
        if (map) m_pins = digit;
        takeUp(m_family, map ? m_lastKinds[m_family] : static_cast<std::size_t>(digit));
    }
}
