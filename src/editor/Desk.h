#pragma once

#include "base/Event.h"
#include "board_view/ObjectsProvider.h"
#include "model/Tools.h"
#include "ui/Presses.h"
#include "ui/Text.h"

// Receives presses that no control takes: those with the right mouse button, and those on a control that is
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

// The editor's screen, for the panels on it. Existing parts are found by their paths, new ones are made from
// templates. Places are measured from the upper left corner, to the right and down.
class Desk {
public:
    Desk(SceneObject& root, AssetStore& assets, ObjectsProvider& pieces)
        : m_root(root), m_assets(assets), m_pieces(pieces) {}

    [[nodiscard]] SceneObject& root() const { return *m_root; }
    [[nodiscard]] SceneObject& part(std::string_view path) const;  // throws if there is no such part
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

    // Shows the piece as it looks on the board, fitted into the box.
    void showPiece(SceneObject& box, EPieceType type) const;
    void showGoal(SceneObject& box, EPieceType goal) const;  // as players see it among a level's goals
    void showTool(SceneObject& box, const tools::Family& family) const;
    [[nodiscard]] Asset<Sprite> picture(std::string_view name) const;  // one of the editor's own pictures

private:
    static void show(SceneObject& box, const Template& look);

    Ref<SceneObject> m_root;
    AssetStore& m_assets;
    ObjectsProvider& m_pieces;
};
