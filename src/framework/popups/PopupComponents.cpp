#include "popups/PopupComponents.h"

#include "popups/ButtonForwarder.h"
#include "popups/ExitScreen.h"
#include "popups/PopupCloseCtrl.h"
#include "popups/PopupController.h"
#include "popups/PopupsManager.h"
#include "ui/DrawnSize.h"
#include "ui/Flights.h"
#include "ui/HorizontalScrollPages.h"
#include "ui/KeyBoardPluginComponent.h"
#include "ui/Layout.h"
#include "ui/ListEnds.h"
#include "ui/LivesDisplay.h"
#include "ui/LongList.h"
#include "ui/PressedLook.h"
#include "ui/ProgressBars.h"
#include "ui/PurchaseItemCost.h"
#include "ui/RepeatingButton.h"
#include "ui/ScreenFitting.h"
#include "ui/ScrollToDownItem.h"
#include "ui/SmallComponents.h"
#include "ui/TextHelpers.h"
#include "ui/TouchControl.h"
#include "ui/WhiteboardBindings.h"
#include "ui/WorldToCameraPositon.h"

void addPopupComponents(ComponentTypes& types) {
    types.add<ButtonForwarder, ClickButton, DarkPanelManagerComponent, ExitScreen, HorizontalScrollPages,
        TouchControl, KeyBoardPluginComponent, ListEnds, LongList, LTAnimation, MainUIController,
        PopupCloseCtrl, PopupController, PopupsManagerComponent, PopupsManagerComponentOnEnable, PressedLook,
        RepeatingButton>();

    types.add<ActiveCallback, CanvasParticleCamera, CanvasSortingGroup, DelayedButtonActive,
        DelayedSelfDestroyedObject, DestroyAnimEnd, Destroyable, DrawnSize, DynamicUniqueElement,
        DynamicUniqueElementGroupHolder, LastActivePosition, OnDestroyController, ParticlesKill,
        ScaleToAudioController, ScrollContentController, ScrollToDownItem, ScrollToTopItem, SlidingKnob,
        TemplateSpawner>();

    types.add<ExplicitTextComponent, GlobalPosition, GlowParameters, LocalizationTextComponent,
        TextLayoutElementCorrector, Touchable>();

    types.add<FlightArrival, FrameAnimation, ProgressBar, ProgressBarAnimation, StarAnimation, UI_Bounce,
        UI_CoinFlyToTarget, UI_StarFlyToButton, UI_StarFlyToTarget, UI_TwoStepFlyToTarget,
        UI_TwoStepFlyToTarget2>();

    types.add<AspectRatio, CustomRatioController, GuiPositionAdjuster, PanelPositionAdjusment, SafeAreaPanel,
        UIOrientationOffset>();
}

void addStateComponents(ComponentTypes& types) {
    types.add<Countdown, InfiniteLifeActivity, InfiniteLifeComponent, LanternsTime, LivesTime,
        PurchaseItemCost, WhiteboardObjectActivator, WhiteboardStandardTimer, WhiteboardTextValue,
        WhiteboardTimedTextValue, WorldToCameraPositon>();
}
