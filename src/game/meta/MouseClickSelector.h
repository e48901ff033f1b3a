#pragma once

#include "meta/ItemsSelectionSkins.h"
#include "ui/Presses.h"

class BoxCollider;
class MetaGame;
class MetagameItem;

// Answers touches on the island's things. A tap squashes what it meets. A long press on something that is
// built opens the choice of its skins: each is shown at once, and those that the player doesn't have yet cost
// gold. A touch on an area that isn't open yet says so.
class MouseClickSelector : public Component, public HandlesDown, public HandlesUp {
public:
    // The lesson about skins hears what happens: 1 the choice opened, 2 it closes, 3 a finger came
    // down, 4 it went up.
    std::function<void(SceneObject* canvas, int step)> TutorialSkinSelectionHandler;
    // The thing with the dearest look that the player could buy now, if there is one.
    [[nodiscard]] const MetagameItem* withLookToBuy() const;

    void pointerDown(const PressEvent& press) override;
    void pointerUp(const PressEvent& press) override;

protected:
    void start() override;
    void frame() override;
    void destroy() override;

private:
    void tell(int step);
    [[nodiscard]] std::vector<ItemSkin> looksOf(const MetagameItem& item) const;
    [[nodiscard]] MetagameItem* choosableAt(const PressEvent& press) const;
    [[nodiscard]] int skinOf(const MetagameItem& item) const;
    void playAnimation(std::string_view clip);

    void initiateCanvasTimer();
    void removeCanvasTimer();
    void callOnLongPress();

    void showPopUp();
    void initPopUp();
    void closePopUp();
    void handleToggleChanged(int skin);
    void handleButtonClicked(const std::string& button);
    void showBuble(int skin);
    [[nodiscard]] bool isSkinAlreadyAvaliable(const MetagameItem& item, int skin) const;
    [[nodiscard]] bool applySelectionClick();

    [[nodiscard]] bool isOpen(const SceneObject& touched) const;
    void showPopupAreaExplorationTip(const PressEvent& press);

    Ref<MetaGame> m_metagame;
    ItemsSelectionSkins m_itemSelectionSkins;
    PressEvent m_pointerData;
    Ref<SceneObject> m_pressed;   // is squashed when the finger goes up
    bool m_mousePressed = false;  // on something whose skins may be chosen
    Seconds m_pressTime = 0;
    Ref<SceneObject> m_timerAsset, m_ui;
    float m_covered = 0;  // part of the screen that `m_ui` covers
    Ref<MetagameItem> m_selectedMetagameItem;
    int m_selectedSkinIndex = -1;
    std::optional<Seconds> m_tipShown;
    Ref<SceneObject> m_tip;
};

// Takes presses on the object's picture.
class PictureCollider : public Component {
protected:
    void wake() override;
};

// For a thing that leads away from the island: a tap on it opens the map, once the player knows the map.
class MapShowActivator : public Component, public HandlesClick {
public:
    int Island = 1;
    bool CheckAvalability = true;
    void pointerClick(const PressEvent& press) override;
    [[nodiscard]] bool takesClicks() const override;  // while the display's buttons do
    RECORD(MapShowActivator, Island, CheckAvalability)
};

// For a prop: a tap on it plays its own clip, and its sound.
class MouseClickAnimator : public Component, public HandlesClick {
public:
    std::string TapReactionAnimation = "SquashStretch";
    void pointerClick(const PressEvent& press) override;
    RECORD(MouseClickAnimator, TapReactionAnimation)
};
