#pragma once

#include "scene/ComponentType.h"

#include <vector>

class MetaCharacterController;

// Part of something that comes to its place from elsewhere, or leaves it: whoever stands on its
// decks there is seen going along. He himself is there all the time.
class Passengers : public Component {
public:
    bool awaited = false;  // what carries them waits at its place until somebody is in it
    RECORD(Passengers, awaited)

    void setRest();  // where it is now, it is at its place
    // He rides round in it, and is down where one doesn't see far.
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
