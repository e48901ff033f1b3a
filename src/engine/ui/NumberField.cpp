#include "ui/NumberField.h"

#include "scene/Scene.h"

#include <charconv>
#include <cmath>

void NumberField::wake() {
    accepts = [](char32_t c) { return c >= U'0' && c <= U'9'; };
    pressChoosesAll = true;
    mostCharacters = static_cast<int>(std::to_string(most).size());
    OnCancel.connect(*this, [this] { setNumber(m_number); });
    OnEnd.connect(*this, [this](const std::string&) { ended(); });
    setNumber(m_number);
}

void NumberField::setNumber(int number) {
    m_number = number;
    setTextQuietly(std::to_string(number));
}

std::optional<int> NumberField::written() const {
    int number = 0;
    const char* const end = text().data() + text().size();
    const auto [read, error] = std::from_chars(text().data(), end, number);
    const bool whole = error == std::errc() && read == end;
    return whole && number >= least && number <= most ? std::optional(number) : std::nullopt;
}

void NumberField::ended() {
    const int before = m_number;
    setNumber(written().value_or(before));
    if (m_number != before) OnNumber(m_number);
}

void NumberField::pointerClick(const PressEvent& press) {
    if (!interactable()) return;
    if (press.finger == Input::rightButton) return OnRightClick();
    InputField::pointerClick(press);
}

void NumberField::wheelTurns(float lines) {
    if (!isWriting() || lines == 0) return;
    const int number = written().value_or(m_number) + (lines > 0 ? 1 : -1);
    setText(std::to_string(std::clamp(number, least, most)));
    chooseAll();
}

NumberField::Look NumberField::look() const {
    if (!interactable()) return kept;
    if (isWriting()) return written() || text().empty() ? used : wrong;
    return m_number == 0 ? nothing : plain;
}

bool NumberField::enter(DrawList& /*list*/) {
    const Look now = look();
    if (std::exchange(m_shownLook, now) == now) return true;
    if (Image* image = object().get<Image>(); image && now < m_looks.size())
        image->setShownInstead(m_looks[now]);
    for (Text* text : object().getAllBelow<Text>())
        text->setShownFlat(now == nothing || now == kept ? m_faint : std::nullopt);
    return true;
}
