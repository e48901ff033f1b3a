#pragma once

#include "platform/RewardedVideos.h"
#include "popups/OwnedPopup.h"

// Stands in for a video on this machine: a panel that counts down. A player who closes it early earns
// nothing. The setting `localVideos` turns it on.
class LocalVideos : public RewardedVideos {
public:
    explicit LocalVideos(Scene& scene) : m_scene(scene) {}
    [[nodiscard]] bool available() const override { return !m_panel.isOpen(); }
    void show() override;

private:
    void count(int left);

    Scene& m_scene;
    OwnedPopup m_panel;
};
