#pragma once

#include "scene/ComponentType.h"

// Lets a mark in a clip sound: it names an object below this one whose AudioSource is heard once. On the island's people only
// while a scene plays, so that they are quiet when nobody watches them.
class AnimationEventActivator : public Component {
public:
    void PlayAnimationEventWithObject(std::string_view audio_object);

    static constexpr auto record() { return fields(); }
    static constexpr auto methods() {
        return std::tuple{
            method("PlayAnimationEventWithObject", &AnimationEventActivator::PlayAnimationEventWithObject)};
    }
};

// The same at any time.
class AnimationEventActivatorGUI : public Component {
public:
    void PlayAnimationEventWithObject(std::string_view audio_object);

    static constexpr auto record() { return fields(); }
    static constexpr auto methods() {
        return std::tuple{method(
            "PlayAnimationEventWithObject", &AnimationEventActivatorGUI::PlayAnimationEventWithObject)};
    }
};
