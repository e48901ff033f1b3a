#pragma once

#include "base/Event.h"
#include "board_view/DrawParams.h"
#include "board_view/ObjectsProvider.h"
#include "model/PointerTools.h"
#include "render/Camera.h"
#include "ui/Presses.h"

#include <map>

// The board on the desk: it shows the level as it is drawn, with the game's own pictures, and
// brings the pointer to the tools. What lies over it, a list or a question, takes its presses.
class DeskBoard : public Component, public HandlesDown, public HandlesUp {
public:
    void Init(
        LEMain& main, PointerTools& tools, ObjectsProvider& templates, AssetStore& assets, Camera& camera);

    void show();  // after any change of the level or of the tool
    void ShowPortalLines(bool on);
    [[nodiscard]] glm::vec2 screenPlaceOf(Point cell) const;
    // A number on the board, or the picture beside a blanket's: a press on it asks for another.
    struct Number {
        Vec2 at;
        Point cell;  // of the piece that it belongs to, or of the blanket
        bool isOfBlanket = false;
        float reach = 0.24f;  // of a press, in cells
    };
    Event<const Number&> OnNumber;

    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& press) override;

protected:
    void frame() override;

private:
    using Key = std::string;  // all that decides how one thing looks
    void want(const Key& key, const std::function<SceneObject*()>& make);
    SceneObject& place(const Template& original, float x, float y, float z);
    SceneObject* mark(std::string_view name, float x, float y, float z, float size = 1);
    void label(const Key& key, const Number& number, const std::string& text);
    void line(const Key& key, Point from, Point to);
    void showTray();
    void showPieces();
    void showJoined();
    void showOutlook();
    [[nodiscard]] Vec2 placeUnder(const glm::vec2& screen) const;
    [[nodiscard]] Point cellUnderPointer() const;
    [[nodiscard]] bool isUnderPointer() const;

    LEMain* m_main = nullptr;
    PointerTools* m_tools = nullptr;
    ObjectsProvider* m_templates = nullptr;
    AssetStore* m_assets = nullptr;
    Ref<Camera> m_camera;
    Quorb::DrawParams m_drawParams;
    std::map<Key, Ref<SceneObject>> m_shown, m_wanted;
    std::vector<Number> m_numbers;
    std::string m_outlook;
    std::string m_refusal;  // why the last stroke did nothing, and where it ended
    Point m_refusedAt = Point::None;
    bool m_showsPortalLines = true;
};
