/*
 * Registers the user interface classes that content may name, grouped by what they are for. It
 * holds no state and decides nothing: a single function goes through lists of types given as
 * template arguments. All the headers are needed because the templates are instantiated here. The
 * engine's headers stand among them because some element headers, such as those of the transitions
 * and the timer, only declare classes like `Image` or `Label` that their fields point to.
 */
#include "ui/types.h"

#include "core/register_type.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/particles.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/sound/sound.h"
#include "ui/angry_smile.h"
#include "ui/audio.h"
#include "ui/bubbles.h"
#include "ui/click_triggers.h"
#include "ui/counting_number.h"
#include "ui/effects_manager.h"
#include "ui/element_handlers.h"
#include "ui/input_controller.h"
#include "ui/input_object.h"
#include "ui/input_states.h"
#include "ui/interface_effects.h"
#include "ui/layout_elements.h"
#include "ui/lesson_tags.h"
#include "ui/loading_screen.h"
#include "ui/magnet.h"
#include "ui/message_box.h"
#include "ui/pager.h"
#include "ui/pager_navigation.h"
#include "ui/player_hands.h"
#include "ui/progress_bars.h"
#include "ui/radio_buttons.h"
#include "ui/rich_text.h"
#include "ui/safe_area.h"
#include "ui/screen_buttons.h"
#include "ui/selection_indicator.h"
#include "ui/skin_switcher.h"
#include "ui/tab_scroll.h"
#include "ui/tap_guard.h"
#include "ui/technical_message.h"
#include "ui/timer_text.h"
#include "ui/transition_handlers.h"
#include "ui/tween_elements.h"
#include "ui/ui_manager.h"
#include "ui/ui_states.h"
#include "ui/waypoints_effect.h"

// A new class that content is to name needs its header above and a place in one of these lists.
// Only classes that can be put on an object as they are belong here: shared bases such as
// `TweenElement` and `TweenComponent` are left out, and so are the transition structs that
// handlers keep in their own lists. Handlers with and without V2 are different classes, so each
// has its own entry, and neither stands in for the other.
void RegisterUiTypes() {
    RegisterAll<UiManager, PlayerHands, TechMessageScreen, ReleaseHideHandler, GenericElementsContainer, Audio,
                LoadingScreenInScene, LoadingScreen, LoadingPanel, LoadingProgressPanel, DownloadProgressPanel,
                LoadingTips, ColorsLibrary>();

    // What makes elements come and go
    RegisterAll<
        SimpleShowHandler, SimpleHideHandler, SendShowScreenEventShowHandler, WorldObjectShowHandler,
        WorldObjectHideHandler, WorldObjectsShowHideHandler, WorldObjectsShowHideHandlerV2, UiParticlesShowHideHandler,
        DestroyHideHandler, CanvasShowHideHandler, CanvasShowHandler, CanvasHideHandler, BehavioursEnablerShowHandler,
        BehavioursDisablerHideHandler, UiGradientShowHandler, RebuildLayoutShowHandler, OverlapTarget,
        OverlapShowHideHandler, HideOnBackButton, HideOnAnyClick, BackOnTapBeside, ReplaceShowHandler, BlockBackButton,
        UiElementTypeShowHideHandler, DelayedHideElementShowHideHandler, HideIntentionHandler,
        CanvasGroupShowHideHandler, CanvasGroupShowHideHandlerV2, AlphaShowHideHandler, ScaleShowHideHandler,
        TweenConstructorShowHideHandler, AnchorsTransitionShowHideHandler, AudioShowHideHandler, VcaShowHideHandler>();

    // What moves
    RegisterAll<TweenConstructorBehaviour, AnchorsPositionTweenComponent, AnchorsTweenComponent,
                CanvasGroupTweenComponent, ScaleTweenComponent, ShakeTweenComponent, CountingNumber, GradientTween,
                RotationPingPong, RotationTween, PositionTween, ScaleTween, ParticlesElement>();

    // What lessons do
    RegisterAll<AwaitForUiElementHideStep, AwaitForUiElementShowStep, MuteSoundStep>();

    // Controls and their looks
    RegisterAll<TransitionButton, PointerDownUpBehaviour, OnOffButton, RadioButton, RadioButtonsGroup, AlphaTransition,
                ColorTransition, TintTransition, FontMaterialTransition, MoveTargetTransition, RectTransition,
                ScaleTransition, SiblingTransition, SpriteSwapTransition, ToggleImageTransition, EffectModeTransition,
                AudioTransition, AudioClickHandler, ShowElementsButton, HideAndShowButton, HideInvoker,
                GenericInputHandler, ChildButton, ChildPointerClickHandler, DragBlocker>();

    // What shows values
    RegisterAll<StretchProgressBar, RoundedProgressBar, FillImageProgressBar, FacilitiesProgressBar,
                AnimationProgressBar, TimerText, SelectionIndicator>();

    // What has happened
    RegisterAll<EffectsManager, WorldSpaceEffect, KeepsSignsAway, WorldVisualEffect, SimpleTextVisualEffectHandler,
                FacilityUpgradeEffect, SimpleParticlesEffect, MoveByWaypointsEffect, EffectClickHandler,
                MagnetCashEffect, MagnetParticles, MagnetParticlesTarget, AngrySmileEffect>();

    // What explains
    RegisterAll<MessageBoxPopup, BubbleService, BubbleInvoker, BubbleAlignBehaviour, ArrowPositionHandler,
                OuterContentFitter>();
    // Goes through RegisterType, not through RegisterAll like its neighbours, so it can't simply
    // be moved into the list above.
    RegisterType<BubbleMasterFrameService>();

    // Long pages, and those that are turned
    RegisterAll<AxisTabScroll, VerticalTabScroll, VerticalBoundsDetector, AxisBoundsDetector, AutoRebuildLayoutHandler,
                FlexibleScrollingAxisTab, InfinityScrollingAxisTab, NavigationPanelScrollingModule,
                PointNavigationPanelModule, ArrowScrollingModule>();

    // Panels
    RegisterAll<SkinSwitcher, AnchoredPositionSkinReactor, SizeDeltaSkinReactor, CanvasGroupSkinReactor,
                ColorSkinReactor, EffectModeSkinReactor, FontMaterialSkinReactor, TextAlignSkinReactor,
                ImageSkinReactor, GradientColorsSkinReactor, LinearGradientSkinReactor, RadialGradientSkinReactor,
                LocalizationSkinReactor, LinearGradientDrawer, RadialGradientDrawer, AngularGradientDrawer,
                WorldObjectSkinReactor, ToggleSkinReactor, UIGradientSimple, UIGradientComplex, PreferMaxSize,
                ScrollToBottom, GridBuilder, OnePixelLine, ColumnWidth, RichLocalizableText, SafeAreaFitter,
                SafeAreaBottomFitter, SafeAreaExtender, DraftTopOffseter, SafeAreaRoot, SafeAreaTopRoot,
                SafeAreaBottomRoot>();

    // What is touched
    RegisterAll<TapGuard, GuardMovedButtons>();
    // From here on, most types have a call of their own. No call takes an argument or uses the
    // result of an earlier one.
    Register<TutorialObjectsTags>();
    Register<InputController>();
    RegisterAll<DisableInput, EnableInput, InteractWithObject>();
    Register<ButtonInputObject>();
    Register<ClickInputObject>();
    Register<PointerClickTrigger>();
    // Not the same type as `ClickWithinThresholdDispatcher` further down, in spite of the similar
    // name; both entries are needed.
    Register<ObservablePointerClickWithinThresholdTrigger>();
    Register<ObservableStickClickTrigger>();
    Register<ClickWithinThresholdDispatcher>();
}
