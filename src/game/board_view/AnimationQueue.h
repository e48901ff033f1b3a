#pragma once

#include "clips/Animation.h"

#include <vector>

// Plays groups of clips one after another. If the last clip loops, it goes on until more is asked for. A clip
// that keeps others waiting plays faster.
class AnimationQueue : public Component {
public:
    void AddClipsToQueue(std::string_view names);            // one group, separated by blanks
    void AddClipsToNotSpeedingList(std::string_view names);  // clips that never play faster

    static constexpr auto record() {
        using Q = AnimationQueue;
        return fields(field(&Q::m_first, "first"), field(&Q::m_clipsDontSpeedUP, "clipsDontSpeedUP"));
    }
    static constexpr auto methods() {
        using Q = AnimationQueue;
        return std::tuple{method("AddClipsToQueue", &Q::AddClipsToQueue),
            method("AddClipsToNotSpeedingList", &Q::AddClipsToNotSpeedingList)};
    }

protected:
    void wake() override;
    void frame() override;

private:
    using Clips = std::vector<std::string>;
    void playNext();
    void setPlayParameters();

    std::string m_first;  // plays as the object appears
    Clips m_clipsDontSpeedUP;
    std::vector<Clips> m_pendingClips;
    Clips m_currentPlayingClips;  // the rest of the running group
    std::string m_currentClip;
    Ref<Animation> m_animation;
};
