/*
 * Helps texts and the things around them keep their measures. The corrector measures its sample
 * formats once at start, then picks a width by text length.
 */
#include "widgets/TextHelpers.h"

#include "scene/Scene.h"
#include "text/Text.h"
#include "ui/Layout.h"
#include "ui/Presses.h"

void TextLayoutElementCorrector::start() {
    if (!m_text || !m_layoutElement) return setEnabled(false);
    m_defaultWidth = m_layoutElement->minWidth;
    const std::string before = m_text->text();
    for (const std::string& format : formats) {
        m_text->setText(format);
        // Keyed by length in UTF-16 units, so of two formats with the same length the later one
        // counts.
        m_formatLength[toUtf16(format).size()] = m_text->preferredWidth();
    }
    m_text->setText(before);
}

void TextLayoutElementCorrector::frame() {
    if (!m_text || !m_layoutElement) return;
    const std::size_t length = toUtf16(m_text->text()).size();
    // "11:11" and "08:45" have the same length, so a running timer doesn't make its neighbours
    // tremble.
    if (length == m_length) return;
    m_length = length;
    const auto known = m_formatLength.find(length);
    m_layoutElement->minWidth = known == m_formatLength.end() ? m_defaultWidth : known->second;
}

void Touchable::wake() {
    Text::wake();
    m_left = SelfDestructDelay;
    if (!Button) return;
    object().setAnchoredPosition(Button->object().anchoredPosition());
    object().setSizeDelta(Button->object().sizeDelta());
}

void Touchable::frame() {
    const auto time = static_cast<float>(scene().clock().frame());
    m_locked -= time;
    // A delay of 0 or less means that the object stays.
    if (m_left <= 0) return;
    m_left -= time;
    if (m_left <= 0) object().destroy();
}

void Touchable::ClickButton() {
    if (m_locked <= 0 && Button) scene().shared<Presses>().click(Button->object());
}

void GlobalPosition::frame() { trans = object().position(); }

int UIExtensionMethods::CalculateEndOTextPosition(const Text& text) {
    const auto place = static_cast<int>(text.alignment) % 3;  // left, centre, right
    const float space = text.advance(' ').value_or(0);
    if (place == 2) return static_cast<int>(2 * space);
    // With a space of 5 and characters adding up to 30, left gives 25, centre 17 (half of 35, cut
    // off) and right 10, whatever the text.
    float end = place == 0 ? -space : space;
    for (const char32_t character : toCodePoints(text.text())) end += text.advance(character).value_or(0);
    return static_cast<int>(place == 1 ? end / 2 : end);
}
