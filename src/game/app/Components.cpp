#include "app/Components.h"

#include "clips/Animation.h"
#include "render/Components.h"
#include "ui/Components.h"

ComponentTypes gameComponents() {
    ComponentTypes types;
    addClipComponents(types);
    addRenderComponents(types);
    addUiComponents(types);
    return types;
}
