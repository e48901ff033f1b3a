#include "widgets/DrawnSize.h"

#include "scene/SceneObject.h"
#include "ui/Image.h"

void DrawnSize::wake() {
    const Image* image = object().get<Image>();
    if (!image || !image->sprite()) return;
    object().setPivot(image->sprite()->pivot());
    object().setSize(image->sprite()->pixels() * times);
}
