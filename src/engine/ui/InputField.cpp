#include "ui/InputField.h"

#include "scene/Scene.h"
#include "text/Text.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Seconds blink = 0.5;
constexpr float caretWidth = 3;

std::size_t units(std::u32string_view text) {  // of 16 bits
    return text.size() +
           static_cast<std::size_t>(std::ranges::count_if(text, [](char32_t c) { return c > 0xffff; }));
}

}  // namespace

void InputField::setText(std::string text) {
    if (text == text_) return;
    setTextQuietly(std::move(text));
    const Ref<InputField> self = this;
    callAll(boundChange_);
    if (self) OnChange(text_);
}

void InputField::setTextQuietly(std::string text) {
    text_ = std::move(text);
    caret_ = toCodePoints(text_).size();
    show();
}

void InputField::pointerClick(const PressEvent& press) {
    if (press.finger == Input::rightButton || !interactable()) return;
    beginWriting();
    if (!shown_) return;
    caret_ = shown_->characterAt(shown_->object().toLocal(press.world));
    show();
}

void InputField::beginWriting() {
    if (writing_ || !interactable()) return;
    writing_ = true;
    lastKey_ = scene().clock().real();
    caret_ = toCodePoints(text_).size();
    scene().shared<Presses>().select(&object());
    scene().shared<Input>().askForText(true);
    show();
}

void InputField::endWriting() {
    if (!writing_) return;
    writing_ = false;
    composing_.clear();
    scene().shared<Input>().askForText(false);
    show();
    const Ref<InputField> self = this;
    callAll(boundEnd_);
    if (self) OnEnd(text_);
}

void InputField::frame() {
    if (!writing_) return;
    if (scene().shared<Presses>().selected() != &object() || !interactable()) return endWriting();
    const Input& input = scene().shared<Input>();
    const std::vector<Input::Typed> all(input.typed().begin(), input.typed().end());
    for (const Input::Typed& each : all)
        if (!apply(each)) return;
    if (composing_ != input.composing()) composing_ = input.composing(), show();
}

bool InputField::apply(const Input::Typed& typed) {
    lastKey_ = scene().clock().real();
    const std::size_t length = toCodePoints(text_).size();
    const Ref<InputField> self = this;
    if (!typed.text.empty()) return insert(typed.text), self && writing_;
    switch (typed.key) {
    case Key::backspace:
        if (caret_ > 0) erase(caret_ - 1, 1);
        return self && writing_;
    case Key::remove:
        if (caret_ < length) erase(caret_, 1);
        return self && writing_;
    case Key::left: caret_ -= caret_ > 0 ? 1 : 0; break;
    case Key::right: caret_ = std::min(caret_ + 1, length); break;
    case Key::home: caret_ = 0; break;
    case Key::end: caret_ = length; break;
    case Key::enter:
    case Key::escape:
    case Key::back:
        typed.key == Key::enter ? OnDone() : OnCancel();
        if (self) endWriting();
        return false;
    default: return true;
    }
    show();
    return true;
}

void InputField::insert(std::string_view typed) {
    std::u32string characters = toCodePoints(text_);
    for (const char32_t c : toCodePoints(typed)) {
        if (c < U' ' || c == U'\x7f' || (accepts && !accepts(c))) continue;
        const std::size_t more = c > 0xffff ? 2 : 1;
        if (mostCharacters > 0 && units(characters) + more > static_cast<std::size_t>(mostCharacters)) break;
        characters.insert(caret_++, 1, c);
    }
    change(std::move(characters));
}

void InputField::erase(std::size_t from, std::size_t count) {
    std::u32string characters = toCodePoints(text_);
    characters.erase(from, count);
    caret_ = from;
    change(std::move(characters));
}

void InputField::change(std::u32string characters) {
    std::string text = toUtf8(characters);
    if (text == text_) return;
    text_ = std::move(text);
    show();
    const Ref<InputField> self = this;
    callAll(boundChange_);
    if (self) OnChange(text_);
}

void InputField::show() {
    if (hint_) hint_->setActive(text_.empty() && !writing_);
    if (!shown_) return;
    shown_->marks = false;
    shown_->wrap = false;
    std::u32string characters = toCodePoints(text_);
    characters.insert(std::min(caret_, characters.size()), toCodePoints(composing_));
    shown_->setText(toUtf8(characters));
    if (!object().scene()) return;
    // What is longer than the field slides along, so that the caret stays in sight.
    SceneObject& line = shown_->object();
    const float right = line.lowerLeft().x + line.size().x, caret = caretPlace().x;
    const glm::vec2 at = line.anchoredPosition();
    const float slide = writing_ ? std::min(right - caretWidth - caret, 0.f) : 0;
    if (at.x != slide) line.setAnchoredPosition({slide, at.y});
}

glm::vec2 InputField::caretPlace() const { return shown_->caret(caret_ + toCodePoints(composing_).size()); }

void InputField::leave(DrawList& list) {
    const Seconds since = object().scene()->clock().real() - lastKey_;
    if (!writing_ || !shown_ || std::fmod(since, 2 * blink) >= blink) return;
    const glm::vec2 at = caretPlace();
    const float size = shown_->size;
    std::array<Vertex, 4> corners{};
    const std::array<glm::vec2, 4> parts{{{0, -0.2f}, {0, 0.85f}, {1, 0.85f}, {1, -0.2f}}};
    for (std::size_t i = 0; i < 4; ++i) {
        corners[i].position = {at + parts[i] * glm::vec2(caretWidth, size), 0};
        corners[i].colour = vertexColour(shown_->colour());
    }
    list.add({}, corners, quadTriangles(1), shown_->object().worldMatrix());
}
