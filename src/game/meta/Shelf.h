#pragma once

#include "Feature.h"
#include "scene/Component.h"
#include "scene/SceneObject.h"

// A button that a feature has put on the shelf. It is hidden until it is shown, and its template is
// read only then.
class ShelfButton {
public:
    // What it says besides its picture. What isn't given isn't there.
    struct Says {
        std::optional<int> endsAt = {};      // until when, by the game's clock
        std::optional<float> progress = {};  // how far the ring around it is filled
        int place = 0;                       // among others, on a medal
        bool results = false;                // instead of the time: the word that the template has for it
        int waiting = 0;                     // that much is there for the player
    };
    void show(const Says& says);
    void show() { show(Says()); }
    void hide();
    void gain(int amount);  // "+12" pops up on it, and goes

    [[nodiscard]] SceneObject* object() const { return m_object.get(); }  // none before it was first shown

private:
    friend class Shelf;
    bool refresh();  // whether it has come or gone

    std::string m_asset;
    int m_order = 0;
    std::optional<Says> m_says;  // while it is shown
    int m_gained = 0;            // before there was anything to see
    Ref<SceneObject> m_object;
    class Shelf* m_shelf = nullptr;
};

// The buttons at the left edge of the island's display, which features add from templates of their
// own: they extend `kit/ShelfButton`. They stand in their order, three below one another; who is
// hidden leaves no gap.
class Shelf : public Feature {
public:
    explicit Shelf(Heart& game) : m_game(game) {}

    // The lowest order comes first. The object is named like its template, and so is the button in `Hud`.
    template <class... Handler>
    ShelfButton& add(std::string_view asset, int order, Handler&&... pressed) {
        ShelfButton& button = place(asset, order);
        m_game.hud.button(nameOf(asset), std::forward<Handler>(pressed)...);
        return button;
    }

    // One that is there already: it moves onto the shelf.
    ShelfButton& take(SceneObject& made, int order);

    Event<> OnOthersShown;  // buttons have come or gone

private:
    friend class ShelfButton;
    friend class ShelfPlace;
    void update();
    ShelfButton& place(std::string_view asset, int order);
    [[nodiscard]] static std::string_view nameOf(std::string_view asset);
    bool make(ShelfButton& button);  // unless it is there
    void arrange(const ShelfButton& button);

    Heart& m_game;
    std::vector<std::unique_ptr<ShelfButton>> m_buttons;  // in their order
    Ref<SceneObject> m_holder;                            // none before the island is there
    bool m_changed = false;
};

// Where the shelf is in the island's display. What has changed meanwhile is seen once the display is.
class ShelfPlace : public Component {
protected:
    void wake() override;
    void frame() override;

private:
    [[nodiscard]] Shelf* shelf() const;
};
