#pragma once

#include "scene/ComponentType.h"

// The sounds of a snail, which its clips ask for. Snails that move together are heard once.
class SyncedSnailAudio : public Component {
public:
    void AnimationEvent_SnailFold();
    void AnimationEvent_SnailHit1();
    void AnimationEvent_SnailHit2();
    void AnimationEvent_SnailHit3();

    static constexpr auto record() { return fields(); }
    static constexpr auto methods() {
        using S = SyncedSnailAudio;
        return std::tuple{method("AnimationEvent_SnailFold", &S::AnimationEvent_SnailFold),
            method("AnimationEvent_SnailHit1", &S::AnimationEvent_SnailHit1),
            method("AnimationEvent_SnailHit2", &S::AnimationEvent_SnailHit2),
            method("AnimationEvent_SnailHit3", &S::AnimationEvent_SnailHit3)};
    }
};
