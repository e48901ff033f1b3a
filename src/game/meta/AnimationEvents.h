#pragma once

#include "scene/ComponentType.h"

// Lets marks in a clip play sounds. A mark names an object below this one, whose AudioSource is heard once.
// This kind is for the island's people: it is silent unless a scene plays.
class AnimationEventActivator : public Component {
public:
    void PlayAnimationEventWithObject(std::string_view audio_object);

    static constexpr auto record() { return fields(); }
    static constexpr auto methods() {
        return std::tuple{
            method("PlayAnimationEventWithObject", &AnimationEventActivator::PlayAnimationEventWithObject)};
    }
};

// Lets marks in a clip play sounds, like AnimationEventActivator, but at any time. For everything except the
// island's people.
class AnimationEventActivatorGUI : public Component {
public:
    void PlayAnimationEventWithObject(std::string_view audio_object);

    static constexpr auto record() { return fields(); }
    static constexpr auto methods() {
        return std::tuple{method(
            "PlayAnimationEventWithObject", &AnimationEventActivatorGUI::PlayAnimationEventWithObject)};
    }
};
