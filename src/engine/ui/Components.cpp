#include "ui/Components.h"

#include "input/BoxCollider.h"
#include "text/WorldText.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/CanvasGroup.h"
#include "ui/InputField.h"
#include "ui/Layout.h"
#include "ui/RectMask.h"
#include "ui/ScrollView.h"
#include "ui/Slider.h"
#include "ui/Toggle.h"

void addUiComponents(ComponentTypes& types) {
    types.add<BoxCollider>("BoxCollider");
    types.add<Button>("Button");
    types.add<Canvas>("Canvas");
    types.add<CanvasGroup>("CanvasGroup");
    types.add<GridLayout>("GridLayout");
    types.add<Image>("Image");
    types.add<InputField>("InputField");
    types.add<LayoutElement>("LayoutElement");
    types.add<ListLayout>("ListLayout");
    types.add<RectMask>("RectMask");
    types.add<ScrollView>("ScrollView");
    types.add<Slider>("Slider");
    types.add<Text>("Text");
    types.add<Toggle>("Toggle");
    types.add<ToggleGroup>("ToggleGroup");
    types.add<WorldText>("WorldText");
}
