#pragma once

#include "scene/SceneObject.h"

class AssetManager;

// What somebody on the island says: a bubble beside his head that goes where he goes. It is there as long as
// this object.
class SpeechBubble {
public:
    enum class Tail { towardsHim, right, left };
    SpeechBubble(
        AssetManager& assets, SceneObject& speaker, const std::string& text, Tail tail = Tail::towardsHim);
    SpeechBubble(AssetManager& assets, SceneObject& speaker);  // shows only three dots
    SpeechBubble(SpeechBubble&&) noexcept = default;
    SpeechBubble& operator=(SpeechBubble&& other) noexcept;
    ~SpeechBubble() { close(); }

    void follow();        // to be called once a frame
    void keepOnScreen();  // even if the speaker isn't on the screen

private:
    struct Kind;
    SpeechBubble(AssetManager& assets, SceneObject& speaker, const Kind& kind, Tail tail);
    void close();
    Ref<SceneObject> m_speaker, m_canvas;
    glm::vec3 m_offset{0, 0, 0};
};

// Where a character's bubbles hang, measured from his place, when he stands in the left or the right half of
// the screen. Characters without this have the usual places.
class BubbleCharacterController : public Component {
public:
    glm::vec3 LeftBubbleOffset3Dots{0, 0, 0}, RightBubbleOffset3Dots{0, 0, 0}, LeftBubbleOffsetDlg{0, 0, 0},
        RightBubbleOffsetDlg{0, 0, 0};
    RECORD(BubbleCharacterController, LeftBubbleOffset3Dots, RightBubbleOffset3Dots, LeftBubbleOffsetDlg,
        RightBubbleOffsetDlg)
};
