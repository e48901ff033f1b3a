#include "ui/Text.h"

#include "scene/Scene.h"
#include "ui/Canvas.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>

bool Text::fits() const { return layout(object(), object().size()).fits; }

glm::vec2 Text::preferredSize(std::optional<float> width) const { return preferred(object(), width); }

std::optional<float> Text::advance(char32_t character) const {
    const Asset<Font>& used = shaped(object()).font();
    const std::optional<float> each = used ? used->advance(character) : std::nullopt;
    return each ? std::optional(*each * size) : std::nullopt;
}

glm::vec2 Text::caret(std::size_t character) const {
    return layout(object(), object().size()).caret(shaped(object()), character) + object().lowerLeft();
}

std::size_t Text::characterAt(const glm::vec2& local) const {
    return layout(object(), object().size()).characterAt(shaped(object()), local - object().lowerLeft());
}

void Text::draw(DrawList& list) {
    const glm::mat4 fromLowerLeft = glm::translate(object().worldMatrix(), {object().lowerLeft(), 0});
    const TextInk ink = m_flat ? TextInk{.weight = std::min(weight, 1.f)} : *this;
    drawText(list, look(nullptr), object(),
        {object().size(), fromLowerLeft, Canvas::pointsPerUnit(list.screen())}, ink,
        m_flat ? m_flat->withAlpha(m_flat->a * colour().a) : colour());
}
