#pragma once

#include "render/Mesh.h"
#include "scene/ComponentType.h"

#include <functional>
#include <string>
#include <vector>

// Sits on the bubble in which Pip says a lesson's sentence. Whoever opens the bubble gives it the text,
// and the places that it must not cover:
//
//     SceneObject* popup = assets.OpenPopup(TutorialBubble::key);  // none while another one is open
//     popup->need<TutorialBubble>().say("Tap the pearl!", [&pearl] { return std::vector{boundsOf(pearl)}; });
//
class TutorialBubble : public Component {
public:
    static constexpr std::string_view key = "Assets/Bundles/Quest/TutorialBlocker/TutorialBuble";

    // Shows the text in the player's language. The places lie in the world, as seen by the camera that shows
    // the bubble. The bubble stands as near to the first place as it can without covering any; without a
    // place it stands in the middle. It asks for the places again and again, and follows the first one.
    using Places = std::function<std::vector<Bounds>()>;
    void say(std::string_view text, Places keepsClearOf = {});
    // Shows a template of "Quest/TutorialBlocker" in place of the text.
    void showPicture(std::string_view name);
    // Calls `goOn` at a press anywhere, or at the back key, but not before the player can have seen
    // the bubble.
    void onPress(std::function<void()> goOn);

protected:
    void wake() override;
    void lateFrame() override;

private:
    void write();
    void place();

    std::string m_text;  // in English
    Places m_keepsClearOf;
    // For which the bubble was placed: the middle of the first of these places, and the size of the canvas.
    glm::vec2 m_first{0}, m_room{0};
};

// Sits on objects that lessons show. While there is such an object, the board gives no hints of its own.
class LevelTutorialUIExistence : public Component {
protected:
    void wake() override;
    void destroy() override;
};
