#pragma once

#include "scene/Component.h"
#include "scene/Values.h"
#include "ui/Image.h"
#include "ui/Text.h"

// How far the player has got with each goal of the running level.
class OutOfMovesObjective : public Component {
public:
    std::vector<Ref<Image>> ImageGoals;  // each in a slot of its own
    std::vector<Ref<Text>> m_textCurrent, m_textRequired;
    static constexpr auto record() {
        using O = OutOfMovesObjective;
        return fields(field(&O::ImageGoals, "ImageGoals"), field(&O::m_textCurrent, "m_textCurrent"),
            field(&O::m_textRequired, "m_textRequired"));
    }

protected:
    void start() override;
};
