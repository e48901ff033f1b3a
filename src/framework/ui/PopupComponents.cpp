/*
 * Gives component types the names under which templates ask for them. One function adds what
 * popups are built from, the other what shows the player's state, so a caller can take either set.
 * The strings are the link to the templates: a type may be renamed in code, but its string must go
 * on matching what templates write.
 */
#include "ui/PopupComponents.h"

#include "ui/Behaviours.h"
#include "ui/ButtonForwarder.h"
#include "ui/ExitScreen.h"
#include "ui/Flights.h"
#include "ui/HorizontalScrollPages.h"
#include "ui/KeyBoardPluginComponent.h"
#include "ui/Layout.h"
#include "ui/LivesDisplay.h"
#include "ui/PopupCloseCtrl.h"
#include "ui/PopupController.h"
#include "ui/PopupsManager.h"
#include "ui/PressedLook.h"
#include "ui/ProgressBars.h"
#include "ui/PurchaseItemCost.h"
#include "ui/Rewards.h"
#include "ui/ScreenFitting.h"
#include "ui/TextHelpers.h"
#include "ui/TouchControl.h"
#include "ui/WhiteboardBindings.h"
#include "ui/WorldToCameraPositon.h"

// A new component needs its header above and a line here before popup templates can use it through
// this set.
void addPopupComponents(ComponentTypes& types) {
    types.add<ButtonForwarder>("ButtonForwarder");
    types.add<ClickButton>("ClickButton");
    types.add<DarkPanelManagerComponent>("DarkPanelManagerComponent");
    types.add<ExitScreen>("ExitScreen");
    // Its record takes in the fields of ScrollView, so a template sets "content" beside "pages"
    // and "NumberPages" on this one component.
    types.add<HorizontalScrollPages>("HorizontalScrollPages");
    types.add<TouchControl>("TouchControl");
    types.add<KeyBoardPluginComponent>("KeyBoardPluginComponent");
    types.add<LTAnimation>("LTAnimation");
    types.add<MainUIController>("MainUIController");
    types.add<PopupCloseCtrl>("PopupCloseCtrl");
    types.add<PopupController>("PopupController");
    types.add<PopupsManagerComponent>("PopupsManagerComponent");
    types.add<PopupsManagerComponentOnEnable>("PopupsManagerComponentOnEnable");
    // The string is spelled as the class is; correcting one of them alone compiles, but correcting
    // the string cuts off templates that use it.
    types.add<RewardWhitevoardID>("RewardWhitevoardID");
    types.add<PressedLook>("PressedLook");
    // Takes its places from the template's "objects", but the chest comes from code and must be
    // set before start.
    types.add<Rewards>("Rewards");

    types.add<ActiveCallback>("ActiveCallback");
    types.add<CanvasParticleCamera>("CanvasParticleCamera");
    types.add<CanvasSortingGroup>("CanvasSortingGroup");
    types.add<DelayedButtonActive>("DelayedButtonActive");
    types.add<DelayedSelfDestroyedObject>("DelayedSelfDestroyedObject");
    types.add<DestroyAnimEnd>("DestroyAnimEnd");
    types.add<Destroyable>("Destroyable");
    types.add<DynamicUniqueElement>("DynamicUniqueElement");
    types.add<DynamicUniqueElementGroupHolder>("DynamicUniqueElementGroupHolder");
    types.add<LastActivePosition>("LastActivePosition");
    types.add<OnDestroyController>("OnDestroyController");
    types.add<ParticlesKill>("ParticlesKill");
    types.add<ScaleToAudioController>("ScaleToAudioController");
    types.add<ScrollContentController>("ScrollContentController");
    types.add<ScrollToTopItem>("ScrollToTopItem");
    types.add<SlidingKnob>("SlidingKnob");
    types.add<TemplateSpawner>("TemplateSpawner");

    // Adds nothing to Text but a name of its own, by which a template says that the text isn't to
    // be translated.
    types.add<ExplicitTextComponent>("ExplicitTextComponent");
    types.add<GlobalPosition>("GlobalPosition");
    types.add<GlowParameters>("GlowParameters");
    // What a template writes into this one is the English key, so changing the wording there also
    // changes which translation is found.
    types.add<LocalizationTextComponent>("LocalizationTextComponent");
    types.add<TextLayoutElementCorrector>("TextLayoutElementCorrector");
    types.add<Touchable>("Touchable");

    types.add<FrameAnimation>("FrameAnimation");
    types.add<ProgressBar>("ProgressBar");
    types.add<ProgressBarAnimation>("ProgressBarAnimation");
    types.add<StarAnimation>("StarAnimation");
    types.add<UI_Bounce>("UI_Bounce");
    types.add<UI_CoinFlyToTarget>("UI_CoinFlyToTarget");
    types.add<UI_StarFlyToButton>("UI_StarFlyToButton");
    types.add<UI_StarFlyToTarget>("UI_StarFlyToTarget");
    types.add<UI_TwoStepFlyToTarget>("UI_TwoStepFlyToTarget");
    types.add<UI_TwoStepFlyToTarget2>("UI_TwoStepFlyToTarget2");

    types.add<AspectRatio>("AspectRatio");
    types.add<CustomRatioController>("CustomRatioController");
    types.add<GuiPositionAdjuster>("GuiPositionAdjuster");
    types.add<PanelPositionAdjusment>("PanelPositionAdjusment");
    types.add<SafeAreaPanel>("SafeAreaPanel");
    types.add<UIOrientationOffset>("UIOrientationOffset");
}

void addStateComponents(ComponentTypes& types) {
    // CountdownText has no entry, being abstract: only subclasses that supply text() can be made.
    // This one shows nothing of its own until code calls setEnd.
    types.add<Countdown>("Countdown");
    types.add<InfiniteLifeActivity>("InfiniteLifeActivity");
    // Listens to the event that LivesTime raises, so the two work together although templates name
    // them separately.
    types.add<InfiniteLifeComponent>("InfiniteLifeComponent");
    types.add<LanternsTime>("LanternsTime");
    // Besides writing text it announces when infinite lives begin and end, so taking it out of a
    // template can silence that news for others.
    types.add<LivesTime>("LivesTime");
    types.add<PurchaseItemCost>("PurchaseItemCost");
    types.add<WhiteboardObjectActivator>("WhiteboardObjectActivator");
    types.add<WhiteboardStandardTimer>("WhiteboardStandardTimer");
    types.add<WhiteboardTextValue>("WhiteboardTextValue");
    types.add<WhiteboardTimedTextValue>("WhiteboardTimedTextValue");
    types.add<WorldToCameraPositon>("WorldToCameraPositon");
}
