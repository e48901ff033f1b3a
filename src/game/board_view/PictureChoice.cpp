#include "board_view/PictureChoice.h"

#include "scene/Motion.h"

#include <fmt/format.h>

namespace {

void setPicture(SceneObject& object, const std::vector<Asset<Sprite>>& pictures, int number) {
    auto* const renderer = object.get<SpriteRenderer>();
    const auto place = static_cast<std::size_t>(number);
    renderer->setVisible(place < pictures.size() && pictures[place]);
    if (renderer->visible()) renderer->setSprite(pictures[place]);
}

SceneObject* leafOf(const SceneObject& object, int place) {
    return object.find(fmt::format("Leaf{}", place));
}

// Turns an object round. Half-way it is seen from its edge, so that its picture can change unnoticed.
void turnRound(SceneObject& object, Seconds over, std::function<void()> halfWay) {
    turnTo(object, {0, 90, 0}, {.over = over / 2, .ease = Ease::inQuad, .onEnd = std::move(halfWay)});
    turnTo(object, {0, 0, 0}, {.over = over / 2, .after = over / 2, .ease = Ease::outQuad});
}

void growIn(SceneObject& leaf) {
    constexpr Seconds over = 0.4;
    constexpr float small = 0.3f;
    const glm::vec3 full = leaf.localScale();
    leaf.setLocalScale(full * small);
    scaleTo(leaf, full, {.over = over, .ease = Ease::outBack});
}

}  // namespace

void PictureChoice::Show(int number) {
    if (SceneObject* shown = on.empty() ? &object() : object().find(on))
        setPicture(*shown, pictures, number - first);
}

void ColorChanger::ChangeColor(int color) {
    turnRound(object(), TransitionTimeInSeconds, [this, color] { setPicture(object(), pictures, color); });
}

void LeafByLeaf::ShowLeaf(int place) {
    SceneObject* const leaf = leafOf(object(), place);
    if (!leaf) return;
    leaf->setActive(true);
    growIn(*leaf);
}

void ColorChangerJellyFishTank::ChangeColor(int color) {
    constexpr Seconds over = 0.5;
    m_color = color;
    for (int place = m_shown; SceneObject* free = leafOf(object(), place); ++place) {
        const auto show = [this, free, place] {
            if (place >= m_shown) setPicture(*free, places, m_color);
        };
        if (free->need<SpriteRenderer>().sprite())
            turnRound(*free, over, show);
        else
            show();  // at the beginning of the level the place shows nothing yet that could turn
    }
}

void ColorChangerJellyFishTank::ShowJellyFish(int place) {
    SceneObject* const fish = leafOf(object(), place);
    if (!fish) return;
    m_shown = std::max(m_shown, place + 1);
    setPicture(*fish, jellyfish, m_color);
    growIn(*fish);
}
