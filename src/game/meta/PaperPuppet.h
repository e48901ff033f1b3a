#pragma once

#include "scene/ComponentType.h"
#include "time/Clock.h"

// Shows somebody who can look anywhere by flat pictures: a front and a back, both also mirrored (billboards).
// The puppet faces the viewer, whichever way its object is turned, and is thin for a moment when it
// turns round.
class PaperPuppet : public Component {
public:
    Ref<SceneObject> puppet;                    // holds all of the pictures
    std::vector<Ref<SceneObject>> front, back;  // the parts that are seen from one side only

    RECORD(PaperPuppet, puppet, front, back)

    // Turns him left or right. Somebody who has his back to the viewer keeps it so.
    void lookAt(const glm::vec3& place);
    // Whether he will look to the left once he has turned this far.
    [[nodiscard]] bool looksLeftAt(float yaw) const;
    // Shows this face instead of the one in the clip. With "" the clip decides again.
    void showFace(std::string face) { m_face = std::move(face); }

protected:
    void start() override;
    void lateFrame() override;

private:
    struct View {
        bool fromBehind = false, mirrored = false;
        friend bool operator==(const View&, const View&) = default;
    };
    [[nodiscard]] View wanted(float viewerYaw) const;
    [[nodiscard]] static View viewAt(float heading, View before);
    void show(View view);

    Ref<SceneObject> m_viewer;
    View m_shown, m_next;
    Seconds m_steady = 0;  // how long `m_next` has stayed the same
    float m_width = 1;
    std::string m_face;
};
