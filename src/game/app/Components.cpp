#include "app/Components.h"

#include "app/LivesDisplay.h"
#include "app/LoadingProgress.h"
#include "app/WhiteboardBindings.h"
#include "board_view/Components.h"
#include "clips/Animation.h"
#include "level/Components.h"
#include "meta/Components.h"
#include "platform/AudioComponents.h"
#include "render/Components.h"
#include "shop/PurchaseItemCost.h"
#include "ui/Components.h"
#include "ui/PopupComponents.h"

static void addStateComponents(ComponentTypes& types) {
    types.add<InfiniteLifeActivity>("InfiniteLifeActivity");
    types.add<InfiniteLifeComponent>("InfiniteLifeComponent");
    types.add<LanternsTime>("LanternsTime");
    types.add<LivesTime>("LivesTime");
    types.add<WhiteboardObjectActivator>("WhiteboardObjectActivator");
    types.add<WhiteboardStandardTimer>("WhiteboardStandardTimer");
    types.add<WhiteboardTextValue>("WhiteboardTextValue");
    types.add<WhiteboardTimedTextValue>("WhiteboardTimedTextValue");
}

ComponentTypes gameComponents() {
    ComponentTypes types;
    addClipComponents(types);
    addRenderComponents(types);
    addUiComponents(types);
    addPopupComponents(types);
    addStateComponents(types);
    types.add<LoadingProgress>("LoadingProgress");
    types.add<PurchaseItemCost>("PurchaseItemCost");
    addBoardViewComponents(types);
    addAudioComponents(types);
    addLevelComponents(types);
    addMetaComponents(types);
    return types;
}
