#pragma once

#include "scene/Component.h"
#include "scene/Values.h"
#include "ui/Image.h"
#include "ui/Text.h"

// Shows how far the player has got with each goal of the running level.
class OutOfMovesObjective : public Component {
public:
    std::vector<Ref<Image>> ImageGoals;  // each in a slot of its own
    std::vector<Ref<Text>> m_textCurrent, m_textRequired;
    RECORD(OutOfMovesObjective, ImageGoals, m_textCurrent, m_textRequired)

protected:
    void start() override;
};
