#include "meta/Passengers.h"

#include "meta/MetaCharacterController.h"
#include "meta/PaperPuppet.h"
#include "scene/Scene.h"

void Passengers::wake() { m_place = object().position(); }

void Passengers::lateFrame() { show(object().position() - m_place); }
void Passengers::disable() { show({0, 0, 0}); }

void Passengers::show(const glm::vec3& away) const {
    constexpr float aboard = 2;
    for (const MetaCharacterController* person : scene().getAll<MetaCharacterController>()) {
        const glm::vec3 place = person->object().position();
        const auto* look = person->object().get<PaperPuppet>();
        if (look && look->puppet && glm::distance(place, m_place) < aboard)
            look->puppet->setPosition(place + away);
    }
}
