#include "widgets/Parts.h"

#include "ui/Text.h"
#include "widgets/LTAnimation.h"

void writePart(const SceneObject& in, std::string_view part, std::string text) {
    const SceneObject* found = in.findPart(part);
    if (Text* shown = found ? found->getBelow<Text>() : nullptr) shown->setText(std::move(text));
}

void showPart(const SceneObject& in, std::string_view part, bool shown) {
    if (SceneObject* found = in.findPart(part)) found->setActive(shown);
}

Seconds playMotions(const SceneObject& in, std::string_view id, SceneObject::Which which) {
    Seconds longest = 0;
    for (LTAnimation* each : in.getAllBelow<LTAnimation>(which)) {
        if (each->id != id) continue;
        each->play();
        longest = std::max<Seconds>(longest, each->delay + each->duration);
    }
    return longest;
}
