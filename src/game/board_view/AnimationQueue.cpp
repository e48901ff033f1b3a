#include "board_view/AnimationQueue.h"

#include "scene/SceneObject.h"
#include "text/Text.h"

#include <algorithm>

void AnimationQueue::wake() {
    m_animation = object().get<Animation>();
    if (!m_first.empty()) AddClipsToQueue(m_first);
}

void AnimationQueue::AddClipsToNotSpeedingList(std::string_view names) {
    std::ranges::move(split(names, ' '), std::back_inserter(m_clipsDontSpeedUP));
}

void AnimationQueue::AddClipsToQueue(std::string_view names) {
    m_pendingClips.push_back(split(names, ' '));
    if (m_animation && m_animation->playing()) setPlayParameters();
}

void AnimationQueue::frame() {
    if (!m_animation || m_animation->playing()) return;
    if (m_currentPlayingClips.empty() && !m_pendingClips.empty()) {
        m_currentPlayingClips = std::move(m_pendingClips.front());
        m_pendingClips.erase(m_pendingClips.begin());
    }
    if (!m_currentPlayingClips.empty()) playNext();
}

void AnimationQueue::playNext() {
    m_currentClip = std::move(m_currentPlayingClips.front());
    m_currentPlayingClips.erase(m_currentPlayingClips.begin());
    setPlayParameters();
    m_animation->play(m_currentClip);
}

void AnimationQueue::setPlayParameters() {
    constexpr float SPEEDUP = 3, DEFAULT_SPEED = 1;
    const Asset<AnimationClip> clip = m_animation->clip(m_currentClip);
    if (!clip) return;
    const bool othersWait = !m_pendingClips.empty();
    const bool hurries =
        othersWait && std::ranges::find(m_clipsDontSpeedUP, m_currentClip) == m_clipsDontSpeedUP.end();
    m_animation->setSpeed(m_currentClip, hurries ? SPEEDUP : DEFAULT_SPEED);
    const bool last = !othersWait && m_currentPlayingClips.empty();
    m_animation->setWrap(m_currentClip, last ? clip->wrap() : ClipWrap::once);
}
