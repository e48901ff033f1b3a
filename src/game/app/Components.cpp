#include "app/Components.h"

#include "render/Components.h"
#include "ui/Components.h"

ComponentTypes gameComponents() {
    ComponentTypes types;
    addRenderComponents(types);
    addUiComponents(types);
    return types;
}
