#include "lessons/PointedOut.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "lessons/TutorialBubble.h"
#include "lessons/TutorialPanelUICtrl.h"
#include "render/Visuals.h"
#include "ui/Canvas.h"
#include "ui/Graphic.h"

namespace {

constexpr std::string_view DARK_AREA_PANEL = "Assets/Bundles/CoreTutorial/DarkAreaPanel";
constexpr std::string_view HAND = "Assets/Bundles/metagameui/CanvasArrowTutorial";

}  // namespace

// Returns the box between two opposite corners of a control. The camera looks down at the control, so a box
// around all four corners would cover more than is seen.
Bounds PointedOut::placeOf(const SceneObject& shown) {
    const auto corners = shown.worldCorners();
    Bounds place;
    place.min = corners[0];
    place.max = corners[2];
    return place;
}

PointedOut::PointedOut(AssetManager& assets, SceneObject* screen, SceneObject& control)
    : m_assets(assets), m_screen(screen), m_control(control) {
    if (screen) {
        m_dark = assets.instantiate(DARK_AREA_PANEL, screen);
        if (auto* shade = m_dark ? m_dark->get<Graphic>() : nullptr) shade->setTakesPresses(true);
        TutorialPanelUICtrl::HighlightBtn(control);
    }
    m_hand = assets.instantiate(HAND, &control);
    if (m_hand) keepOnScreen(*m_hand);
}

// The hand comes from the right, or from the left where there is no room.
void PointedOut::keepOnScreen(SceneObject& hand) {
    const auto* canvas = hand.getAbove<Canvas>();
    const SceneObject* picture = hand.find("Picture");
    if (!canvas || !picture) return;
    const float right = canvas->worldToScreen(placeOf(*picture).max).x;
    if (right > static_cast<float>(hand.scene()->shared<Visuals>().screen.x)) hand.setLocalScale({-1, 1, 1});
}

void PointedOut::say(std::string text, SceneObject& beside, std::vector<Bounds> keepsClearOf) {
    constexpr Seconds untilRest = 0.5;
    if (text.empty()) return;
    Heart::of(*beside.scene())
        ->engine.tweens.call(
            untilRest,
            [this, text = std::move(text), beside = Ref(beside), places = std::move(keepsClearOf)]() mutable {
                m_bubble = beside ? m_assets.OpenPopup(TutorialBubble::key) : nullptr;
                if (!m_bubble) return;
                std::vector<Ref<SceneObject>> controls = whatIsRead();
                controls.insert(controls.begin(), beside);
                m_bubble->need<TutorialBubble>().say(
                    text, [controls = std::move(controls), places = std::move(places)] {
                        std::vector<Bounds> all;
                        for (const Ref<SceneObject>& control : controls)
                            if (control) all.push_back(placeOf(*control));
                        std::ranges::copy(places, std::back_inserter(all));
                        return all;
                    });
            },
            this);
}

// What the player should be able to read, or see, beside the bubble.
std::vector<Ref<SceneObject>> PointedOut::whatIsRead() const {
    std::vector<Ref<SceneObject>> parts;
    // If the hand comes from the left, there is enough room for a bubble that doesn't cover it.
    if (m_hand && m_hand->localScale().x < 0) parts.emplace_back(m_hand->find("Picture"));
    for (const char* read : {"Panel/Ribbon/Band", "Panel/popup/ImageBg",
             "Panel/PanelHolder/Shown/Strip/HolderQuests/Chapter/TextMissionName"})
        if (SceneObject* shown = m_screen ? m_screen->find(read) : nullptr) parts.emplace_back(shown);
    return parts;
}

PointedOut::~PointedOut() {
    if (m_control && m_dark) TutorialPanelUICtrl::RemoveHighlightFromUIElement(*m_control);
    for (const Ref<SceneObject>& each : {m_dark, m_hand})
        if (each) each->destroy();
    if (m_bubble) m_assets.ClosePopup(m_bubble->name(), *m_bubble);
}
