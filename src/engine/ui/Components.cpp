#include "ui/Components.h"

#include "input/BoxCollider.h"
#include "text/WorldText.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/CanvasGroup.h"
#include "ui/DropDown.h"
#include "ui/InputField.h"
#include "ui/Layout.h"
#include "ui/NumberField.h"
#include "ui/PointerName.h"
#include "ui/PriceTag.h"
#include "ui/RectMask.h"
#include "ui/ScrollView.h"
#include "ui/Slider.h"
#include "ui/Toggle.h"

void addUiComponents(ComponentTypes& types) {
    types.add<BoxCollider, Button, Canvas, CanvasGroup, DropDown, GridLayout, Image, InputField,
        LayoutElement, ListLayout, NumberField, PointerName, PointerNames, PriceTag, RectMask, ScrollView,
        Slider, Text, Toggle, ToggleGroup, WorldText>();
}
