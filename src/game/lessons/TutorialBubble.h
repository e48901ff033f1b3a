#pragma once

#include "render/Mesh.h"
#include "scene/ComponentType.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

// On the bubble in which Pip tells a lesson's sentence. Whoever opens it says what, and what it may not cover:
//
//     SceneObject* popup = assets.OpenPopup(TutorialBubble::key);  // none while another one is open
//     popup->get<TutorialBubble>()->say("Tap the pearl!", {boundsOf(pearl)});
//
class TutorialBubble : public Component {
public:
    static constexpr std::string_view key = "Assets/Bundles/Quest/TutorialBlocker/TutorialBuble";

    // The text is shown in the player's language. The places lie in the world, seen by the camera that shows the bubble; it
    // stands as near to the first as it can without covering any. Without one it stands in the middle.
    void say(std::string_view text, std::span<const Bounds> keepsClearOf = {});
    // In place of the text: a template of "Quest/TutorialBlocker".
    void showPicture(std::string_view name);
    // A press anywhere goes on, or the back key: not before the player can have seen it.
    void onPress(std::function<void()> goOn);

protected:
    void wake() override;
    void lateFrame() override;

private:
    void write();
    void place();

    std::string m_text;  // in English
    std::vector<Bounds> m_keepsClearOf;
    glm::vec2 m_room{0};  // of the canvas in which it has found its place
};

// On what lessons show, for as long as it is there the board gives no hints of its own.
class LevelTutorialUIExistence : public Component {
protected:
    void wake() override;
    void destroy() override;
};
