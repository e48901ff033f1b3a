/*
 * Keeps what features want of their buttons and applies it once a frame. `show`, `hide` and `gain`
 * only record something and set the shelf's `m_changed`; `ShelfPlace`, which gives the shelf its
 * holder in `wake`, calls `update` in each frame, and that makes missing objects and refreshes the
 * buttons. A template is thus read at the first `update` after its button is shown.
 */
#include "meta/Shelf.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "popups/ButtonForwarder.h"
#include "text/Text.h"
#include "ui/Image.h"
#include "widgets/Countdown.h"
#include "widgets/Parts.h"

void ShelfButton::show(const Says& says) {
    m_says = says;
    m_shelf->m_changed = true;
}

void ShelfButton::hide() {
    m_says.reset();
    m_shelf->m_changed = true;
}

void ShelfButton::gain(int amount) {
    m_gained += amount;
    m_shelf->m_changed = true;
}

// Returns early for a hidden button, so what it gained stays in `m_gained` until it is shown: 5
// and then 7 appear together as "+12".
bool ShelfButton::refresh() {
    if (!m_object) return false;
    const bool changed = m_object->activeSelf() != m_says.has_value();
    m_object->setActive(m_says.has_value());
    if (!m_says) return changed;
    showPart(*m_object, "DayCounter", m_says->endsAt && !m_says->results);
    if (auto* time = m_says->endsAt ? m_object->getBelow<Countdown>() : nullptr)
        time->setEnd(*m_says->endsAt);
    showPart(*m_object, "Result", m_says->results);
    showPart(*m_object, "PlacementLable", m_says->place > 0);
    writePart(*m_object, "PlacementLable", std::to_string(m_says->place));
    showPart(*m_object, "Waiting", m_says->waiting > 0);
    writePart(*m_object, "Waiting", std::to_string(m_says->waiting));
    showPart(*m_object, "BgProgressBar", m_says->progress.has_value());
    if (Image* ring = m_object->find<Image>("BgProgressBar/Fill"))
        ring->setFillAmount(m_says->progress.value_or(0));
    if (m_gained == 0) return changed;
    writePart(*m_object, "Text_get", fillText("+{0}", std::exchange(m_gained, 0)));
    showPart(*m_object, "ScoreIcon");
    playMotions(*m_object, "gain");
    return changed;
}

void Shelf::update() {
    // Cleared before the work, so that a change made by a listener of `OnOthersShown` counts for
    // the next call.
    if (!std::exchange(m_changed, false)) return;
    bool others = false;
    for (const auto& button : m_buttons) {
        // A new object may already be active, and `refresh` then sees no change; `isNew` makes it
        // count.
        const bool isNew = button->m_says && make(*button);
        others |= button->refresh() || isNew;
    }
    if (others) OnOthersShown();
}

// Without a slash, `rfind` gives npos, and adding 1 wraps to 0: the whole name stays.
std::string_view Shelf::nameOf(std::string_view asset) { return asset.substr(asset.rfind('/') + 1); }

ShelfButton& Shelf::place(std::string_view asset, int order) {
    auto button = std::make_unique<ShelfButton>();
    button->m_asset = asset;
    button->m_order = order;
    button->m_shelf = this;
    // Equal orders keep the sequence in which they were added: among 1, 2, 2, 5 a new 2 goes right
    // before the 5.
    const auto behind =
        std::ranges::upper_bound(m_buttons, order, {}, [](const auto& each) { return each->m_order; });
    return **m_buttons.insert(behind, std::move(button));
}

ShelfButton& Shelf::take(SceneObject& made, int order) {
    ShelfButton& button = place(made.name(), order);
    button.m_object = made;
    arrange(button);
    made.setActive(false);
    return button;
}

bool Shelf::make(ShelfButton& button) {
    SceneObject* const made = m_holder && !button.m_object
                                  ? m_game.assetManager.instantiate(button.m_asset, m_holder.get())
                                  : nullptr;
    if (!made) return false;
    made->setName(std::string(nameOf(button.m_asset)));
    button.m_object = *made;
    arrange(button);
    return true;
}

void Shelf::arrange(const ShelfButton& button) {
    if (!m_holder) return;
    button.m_object->setParent(m_holder.get(), false);
    // Buttons without an object have no sibling to count: if the first of three isn't made yet,
    // the third gets index 1.
    std::size_t before = 0;
    for (const auto& each : m_buttons) {
        if (each.get() == &button) break;
        before += each->m_object ? 1 : 0;
    }
    button.m_object->setSiblingIndex(before);
    if (auto* display = button.m_object->getAbove<ButtonForwarder>()) display->addButtons(*button.m_object);
}

void ShelfPlace::wake() {
    if (Shelf* shelf = this->shelf()) shelf->m_holder = object();
}
void ShelfPlace::frame() {
    if (Shelf* shelf = this->shelf()) shelf->update();
}
Shelf* ShelfPlace::shelf() const {
    const Heart* game = Heart::of(scene());
    return game ? game->feature<Shelf>() : nullptr;
}
