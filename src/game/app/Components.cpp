#include "app/Components.h"

#include "clips/Animation.h"
#include "render/Components.h"
#include "ui/Components.h"
#include "ui/PopupComponents.h"

ComponentTypes gameComponents() {
    ComponentTypes types;
    addClipComponents(types);
    addRenderComponents(types);
    addUiComponents(types);
    addPopupComponents(types);
    return types;
}
