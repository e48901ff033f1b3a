#pragma once

#include "scene/ComponentType.h"

#include <vector>

class MetaCharacterController;

// For a part of something that comes to its place from elsewhere, or leaves it. People who stand on
// its decks at that place are seen going along, though they stay there all the time.
class Passengers : public Component {
public:
    bool awaited = false;  // what carries them waits at its place until somebody is in it
    RECORD(Passengers, awaited)

    void setRest();  // takes where it is now for its place
    // Whether somebody rides round in it and is at its low end, from where one doesn't see far.
    [[nodiscard]] bool carriesBelow(const MetaCharacterController& person) const;

protected:
    void wake() override;
    void lateFrame() override;
    void disable() override;

private:
    [[nodiscard]] std::vector<Ref<MetaCharacterController>> thoseAboard() const;
    void waitForThem();
    glm::mat4 m_rest{1};
    std::vector<Ref<MetaCharacterController>> m_carried;  // in the last frame
};
