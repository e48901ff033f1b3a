#include "popups/PopupComponents.h"

#include "popups/ButtonForwarder.h"
#include "popups/ExitScreen.h"
#include "popups/FlyingMessage.h"
#include "popups/PopupCloseCtrl.h"
#include "popups/PopupController.h"
#include "popups/PopupsManager.h"
#include "ui/Layout.h"
#include "widgets/DrawnSize.h"
#include "widgets/Flights.h"
#include "widgets/HorizontalScrollPages.h"
#include "widgets/KeyBoardPluginComponent.h"
#include "widgets/ListEnds.h"
#include "widgets/LivesDisplay.h"
#include "widgets/LongList.h"
#include "widgets/PressedLook.h"
#include "widgets/ProgressBars.h"
#include "widgets/PurchaseItemCost.h"
#include "widgets/RepeatingButton.h"
#include "widgets/ScreenFitting.h"
#include "widgets/ScrollToDownItem.h"
#include "widgets/SmallComponents.h"
#include "widgets/TextHelpers.h"
#include "widgets/TouchControl.h"
#include "widgets/WhiteboardBindings.h"
#include "widgets/WorldToCameraPositon.h"

void addPopupComponents(ComponentTypes& types) {
    types.add<ButtonForwarder, ClickButton, DarkPanelManagerComponent, ExitScreen, FlyingMessage,
        HorizontalScrollPages, TouchControl, KeyBoardPluginComponent, ListEnds, LongList, LTAnimation,
        MainUIController, PopupCloseCtrl, PopupController, PopupsManagerComponent,
        PopupsManagerComponentOnEnable, PressedLook, RepeatingButton>();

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
