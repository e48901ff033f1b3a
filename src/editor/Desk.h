#pragma once

#include "base/Event.h"
#include "board_view/ObjectsProvider.h"
#include "model/Tools.h"
#include "ui/Presses.h"
#include "ui/Text.h"

// Hears presses that no control takes: those with the mouse's other button, or on something that is
// switched off.
class PressListener : public Component, public HandlesClick {
public:
    Event<> OnClick, OnRightClick;
    void pointerClick(const PressEvent& press) override {
        if (press.finger == Input::rightButton)
            OnRightClick();
        else
            OnClick();
    }
};

// The sheets and bars that one works on, as the panels see them. Parts that are there go by their
// paths, others are made from templates. Places count from the upper left corner, to the right and
// down.
class Desk {
public:
    Desk(SceneObject& root, AssetStore& assets, ObjectsProvider& pieces)
        : m_root(root), m_assets(assets), m_pieces(pieces) {}

    [[nodiscard]] SceneObject& root() const { return *m_root; }
    [[nodiscard]] SceneObject& part(std::string_view path) const;  // throws where there is none
    template <class T>
    [[nodiscard]] T& part(std::string_view path) const {
        return *part(path).getBelow<T>();
    }
    void press(std::string_view path, const Tracked& owner, std::function<void()> then) const;
    void write(std::string_view path, const std::string& text) const { part<Text>(path).setText(text); }
    void enable(std::string_view path, bool on) const;

    SceneObject& make(std::string_view key, SceneObject& parent, const glm::vec2& at = {0, 0}) const;
    Text& makeText(
        SceneObject& parent, const glm::vec2& at, const glm::vec2& size, std::string_view text) const;
    static void clear(SceneObject& holder);

    // Shows all pictures of the piece as it lies on the board, as large as the box.
    void showPiece(SceneObject& box, EPieceType type) const;
    void showTool(SceneObject& box, const tools::Family& family) const;
    [[nodiscard]] Asset<Sprite> picture(std::string_view name) const;  // one of the desk's own

private:
    Ref<SceneObject> m_root;
    AssetStore& m_assets;
    ObjectsProvider& m_pieces;
};
