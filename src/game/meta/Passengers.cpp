#include "meta/Passengers.h"

#include "meta/MetaCharacterController.h"
#include "meta/PaperPuppet.h"
#include "scene/Scene.h"

void Passengers::wake() { m_rest = object().worldMatrix(); }

void Passengers::lateFrame() { show(object().worldMatrix() * glm::inverse(m_rest)); }
void Passengers::disable() { show(glm::mat4(1)); }

void Passengers::show(const glm::mat4& motion) const {
    constexpr float aboard = 2.6f;
    for (const MetaCharacterController* person : scene().getAll<MetaCharacterController>()) {
        const glm::vec3 place = person->object().position();
        const auto* look = person->object().get<PaperPuppet>();
        if (look && look->puppet && glm::distance(place, glm::vec3(m_rest[3])) < aboard)
            look->puppet->setPosition(motion * glm::vec4(place, 1));
    }
}
