#pragma once

#include "Feature.h"
#include "scene/Component.h"
#include "scene/SceneObject.h"

// A button that a feature has put on the shelf at the edge of the island's display. It is hidden at first,
// and its template is read only when it is shown.
class ShelfButton {
public:
    // What the button says besides its picture. Anything that isn't given is left out.
    struct Says {
        std::optional<int> endsAt = {};      // until when, by the game's clock
        std::optional<float> progress = {};  // how far the ring around it is filled
        int place = 0;                       // the player's place among others, on a medal
        // Whether the event's results are known. Then the button shows a word for that instead of the time.
        bool results = false;
        int waiting = 0;  // how much is there for the player to take
    };
    void show(const Says& says);
    void show() { show(Says()); }
    void hide();
    void gain(int amount);  // "+12" appears on the button for a moment

    [[nodiscard]] SceneObject* object() const { return m_object.get(); }  // null before it was first shown

private:
    friend class Shelf;
    bool refresh();  // true if this has shown or hidden the button

    std::string m_asset;
    int m_order = 0;
    std::optional<Says> m_says;  // while it is shown
    int m_gained = 0;            // not shown yet
    Ref<SceneObject> m_object;
    class Shelf* m_shelf = nullptr;
};

// The buttons at the left edge of the island's display, which features add from templates of their
// own: these extend `kit/ShelfButton`. The buttons stand in their order, three below one another;
// hidden ones leave no gap.
class Shelf : public Feature {
public:
    explicit Shelf(Heart& game) : m_game(game) {}

    // Adds a button; the lowest order comes first. The object is named like its template, and so is the
    // button in `Hud`.
    template <class... Handler>
    ShelfButton& add(std::string_view asset, int order, Handler&&... pressed) {
        ShelfButton& button = place(asset, order);
        m_game.hud.button(nameOf(asset), std::forward<Handler>(pressed)...);
        return button;
    }

    // Moves a button that is there already onto the shelf.
    ShelfButton& take(SceneObject& made, int order);

    Event<> OnOthersShown;  // buttons have come or gone

private:
    friend class ShelfButton;
    friend class ShelfPlace;
    void update();
    ShelfButton& place(std::string_view asset, int order);
    [[nodiscard]] static std::string_view nameOf(std::string_view asset);
    bool make(ShelfButton& button);  // makes the button's object if there is none; true if it did
    void arrange(const ShelfButton& button);

    Heart& m_game;
    std::vector<std::unique_ptr<ShelfButton>> m_buttons;  // in their order
    Ref<SceneObject> m_holder;                            // null before the island is there
    bool m_changed = false;
};

// Sits on the object of the island's display that holds the shelf's buttons, and updates them. While the
// display is hidden, changes wait.
class ShelfPlace : public Component {
protected:
    void wake() override;
    void frame() override;

private:
    [[nodiscard]] Shelf* shelf() const;
};
