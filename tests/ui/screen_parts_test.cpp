/*
 * Puts single screen parts on bare objects and drives them with clicks, drags and time, as a
 * designer's screen would. New() makes the objects and gives them their size, mostly right under
 * the manager's area for screens. Parts are wired by hand through their fields, then shown or
 * clicked, and the result is read after enough frames or seconds for tweens and handlers to do
 * their work. Where several parts share an object, showing its GenericElementsContainer is what
 * sets the handlers beside it going.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/particles.h"
#include "engine/canvas/rect.h"
#include "engine/content/register.h"
#include "engine/controls/scroll_view.h"
#include "engine/input/pointer_event.h"
#include "stage/test_content.h"
#include "ui/element_handlers.h"
#include "ui/layout_elements.h"
#include "ui/screen_buttons.h"
#include "ui/tween_elements.h"
#include "ui/ui_test.h"

using testing::ElementsAre;

// What designers put screens together from.
namespace {

// Remembers what it was last shown with; -1 marks a panel that has been hidden since, so a test
// can tell a reused panel from a stale one.
struct Panel : ElementOf<int> {
    int number = 0;
    void OnShow(const int& context) override { number = context; }
    void OnHide(TransitionMode) override { number = -1; }
};

struct ScreenPartsTest : UiTest {
    ScreenPartsTest() { Register<Panel>(); }
    TestContent content;
    // Without a parent the object goes right under the manager's area, where its anchors keep
    // their defaults and sizeDelta is its size.
    Weak<SceneObject> New(const char* name, vec2 size, SceneObject* parent = nullptr) {
        Weak<SceneObject> made = SceneObject::New(name, parent ? parent : &*Manager().expandedSafe);
        made->Add<Rect>()->sizeDelta = size;
        return made;
    }
    // Calls the button's handlers directly, so it works wherever the button lies and whatever
    // covers it. Tests about what the pointer hits use Tap and Drag instead.
    static void Click(Button& button) {
        button.OnPointerDown({});
        button.OnPointerUp({});
        button.OnPointerClick({});
    }
};

}  // namespace

TEST_F(ScreenPartsTest, GridHasAsManyPanelsAsAskedFor) {
    Weak<SceneObject> root = New("grid", {1000, 2000});
    Weak<GridBuilder> grid = root->Add<GridBuilder>();
    grid->contentRoot = Rect::Of(*root);
    grid->sourceTemplate = TemplateOf<UIElement>(Content::Get<Template>("TestPanel"));
    EXPECT_EQ(grid->GetTotalHeight(), 0);
    grid->Build(1);
    EXPECT_EQ(grid->GetTotalHeight(), 696);
    auto panels = grid->Build(7);
    // The numbers fit three panels to a row: seven need two rows more than one does, which adds
    // 990 units, or 495 a row. The fifth panel is then the middle one of the second row.
    EXPECT_EQ(grid->GetTotalHeight(), 1686);
    Box fifth = Rect::Of(panels[4]->Owner())->World(), all = Rect::Of(*root)->World();
    float pixels = Canvas::PixelsPerUnit();
    EXPECT_NEAR((fifth.x - all.x) / pixels, 350, 1);
    // World y grows upwards, so the distance from the top is taken between the two upper edges.
    // Dividing by the pixels per unit turns it back into units.
    EXPECT_NEAR((all.y + all.height - fifth.y - fifth.height) / pixels, 686, 1);
    EXPECT_THAT(grid->Build(2), ElementsAre(panels[0], panels[1]));
    // A smaller grid keeps its first panels and destroys the rest, which empties the weak pointers
    // to them.
    EXPECT_FALSE(panels[2]);
}

TEST_F(ScreenPartsTest, ListKeepsItsPanelsForLater) {
    Weak<SceneObject> root = New("list", {1000, 2000});
    struct List : PanelsLayoutElement<Panel, int> {};
    Weak<List> list = root->Add<List>();
    list->template_ = TemplateOf<Panel>(Content::Get<Template>("TestPanel"));
    list->panelsRoot = root;
    list->Show(std::vector{1, 2, 3, 4, 5});
    list->Show(std::vector{6, 7, 8});
    auto panels = list->Panels();
    // Three values after five leave five panels: the first three are filled anew, so the third
    // holds 8, and the other two are switched off but kept.
    EXPECT_EQ(panels.size(), 5u);
    EXPECT_EQ(panels[2]->number, 8);
    EXPECT_FALSE(panels[3]->Owner().Active() || panels[3]->IsShowing());
    list->Show(std::vector{1, 2, 3, 4, 5, 6});
    EXPECT_EQ(list->Panels().size(), 6u);
    // Six values wake the two resting panels and add just one, so the fifth is the same object as
    // before.
    EXPECT_EQ(list->Panels()[4], panels[4]);
    EXPECT_TRUE(panels[4]->Owner().Active());
}

TEST_F(ScreenPartsTest, ButtonTakesAListToItsEnd) {
    Weak<SceneObject> view = New("view", {500, 600}), content = New("content", {500, 2000}, view.Get());
    Weak<ScrollToBottom> down = view->Add<ScrollToBottom>();
    down->scroll = view->Add<ScrollView>();
    down->scroll->content = down->content = Rect::Of(*content);
    down->button = view->Add<Button>();
    // Hung from its upper edge, the content has a y that equals the distance scrolled. The end is
    // then 2000 - 600 = 1400.
    Rect::Of(*content)->anchorMin = Rect::Of(*content)->anchorMax = Rect::Of(*content)->pivot = {0.5f, 1};
    RunFrames(2);
    Click(*down->button);
    RunSeconds(0.2);
    // Scrolling by hand is off while the button moves the content, so the two do not pull at it
    // together.
    EXPECT_FALSE(down->scroll->Enabled());
    Click(*down->button);  // it is on its way
    RunSeconds(0.2);
    // A second click that started the way anew would leave scrolling off here, as 0.2 seconds
    // after the first click it still was.
    EXPECT_TRUE(down->scroll->Enabled());
    EXPECT_NEAR(Rect::Of(*content)->position.y, 1400, 1);
}

TEST_F(ScreenPartsTest, LessonTakesAButtonFromItsScreen) {
    Weak<SceneObject> object = New("button", {100, 100});
    Weak<ShowElementsButton> opener = object->Add<ShowElementsButton>();
    opener->button = object->Add<Button>();
    opener->elementType = UiElementType::QuitGame;
    opener->contextMode = ContextMode::Int;
    opener->context = 5;
    int context = 0;
    EXPECT_TRUE(opener->GetContext().Get(context) && context == 5);
    opener->SetTutorialMode(true);
    // The switch takes some frames to hold, so a click right after it would prove nothing.
    RunFrames(3);
    Click(*opener->button);
    RunSeconds(0.2);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::QuitGame));
    // The first click comes before the change has taken hold, the second after it; the screen has
    // to be open at the end.
    opener->SetTutorialMode(false);
    Click(*opener->button);  // holds from two frames later on
    RunFrames(3);
    Click(*opener->button);
    RunSeconds(0.2);
    EXPECT_TRUE(Manager().IsShowing(UiElementType::QuitGame));
}

TEST_F(ScreenPartsTest, DecorationRestsWhileItIsHidden) {
    Weak<SceneObject> object = New("heart", {100, 100});
    Weak<ScaleTween> beat = object->Add<ScaleTween>();
    beat->duration = 1;
    RunSeconds(0.5);
    float half = object->Scale().x;
    EXPECT_NEAR(half, 1.1f, 0.02f);
    beat->Hide();
    RunSeconds(3);
    // Compared exactly: three seconds in hiding must not move the scale at all.
    EXPECT_EQ(object->Scale().x, half);
    beat->Show();
    RunSeconds(0.3);
    // The tween goes on from where it stopped. It had grown by 0.1 in half a second, so 0.3
    // seconds more add 0.06; a start from the beginning would fall short of that.
    EXPECT_NEAR(object->Scale().x, half + 0.06f, 0.02f);
}

TEST_F(ScreenPartsTest, DecorationSwingsThereAndBack) {
    Weak<SceneObject> object = New("sign", {100, 100});
    Weak<UIGradientSimple> gradient = object->Add<UIGradientSimple>();
    Weak<GradientTween> colours = object->Add<GradientTween>();
    colours->gradient = gradient;
    colours->color1 = Color(0, 1, 1, 1);
    Weak<RotationPingPong> turn = object->Add<RotationPingPong>();
    turn->targetRotation = {0, 0, 90};
    turn->ease = Ease::Linear;
    // One way takes a second, so the steps of half a second end in the middle, at the far end and
    // in the middle again. Red falls from 1 to 0 while the angle goes from 0 to 90, and both
    // tolerances are a tenth of the way.
    for (float way : {0.5f, 1.f, 0.5f}) {
        RunSeconds(0.5);
        EXPECT_NEAR(gradient->color1.r, 1 - way, 0.1f);
        EXPECT_NEAR(glm::degrees(glm::angle(object->Rotation())), 90 * way, 9);
    }
}

TEST_F(ScreenPartsTest, SparksFlyWhileTheyAreShown) {
    Weak<SceneObject> object = New("sparks", {100, 100});
    Weak<Particles> sparks = object->Add<Particles>();
    sparks->SetEnabled(false);
    sparks->rate = 50;
    // Shorter than the half second waited below, so the last sparks are gone by the time the
    // hidden element is checked.
    sparks->life = 0.2f;
    Weak<ParticlesElement> element = object->Add<ParticlesElement>();
    element->particles = sparks;
    for (bool shown : {false, true, false}) {
        if (shown) element->Show();
        else element->Hide();
        RunSeconds(0.5);
        EXPECT_EQ(!sparks->Live().empty(), shown);
    }
}

TEST_F(ScreenPartsTest, OneScreenBringsAnotherOrTakesItsPlace) {
    Weak<SceneObject> object = New("button", {100, 100});
    Weak<HideAndShowButton> change = object->Add<HideAndShowButton>();
    change->button = object->Add<Button>();
    change->hideElement = UiElementType::Settings;
    change->showElement = UiElementType::QuitGame;
    object->Add<UiElementTypeShowHideHandler>()->uiElementType = UiElementType::Settings;
    Weak<GenericElementsContainer> screen = object->Add<GenericElementsContainer>();
    // Showing the container makes the handler beside it open Settings, which the button then
    // exchanges for the other screen.
    screen->Show();
    RunSeconds(0.2);
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Settings));
    Click(*change->button);
    RunSeconds(0.2);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::Settings));
    EXPECT_TRUE(Manager().IsShowing(UiElementType::QuitGame));
}

TEST_F(ScreenPartsTest, ScreenHearsClicksAndNoDragsOfAPartThatBlocksThem) {
    struct Hears : Behaviour, IChildClickHandler<ChildPointerClickHandler>, IPointerDrag {
        int clicks = 0, drags = 0;
        void OnChildClick(ChildPointerClickHandler&) override { clicks++; }
        void OnDrag(PointerEvent) override { drags++; }
    };
    Weak<SceneObject> screen = New("screen", {800, 800}), part = New("part", {400, 400}, screen.Get());
    Weak<Hears> hears = screen->Add<Hears>();
    // Gives the part something that the pointer can hit.
    part->Add<Image>();
    part->Add<ChildPointerClickHandler>();
    RunFrames(1);
    Tap("part");
    Drag("part", {0, 60});
    // One click after a tap and a drag: the drag passes through to the screen above but does not
    // count as a click.
    EXPECT_EQ(hears->clicks, 1);
    EXPECT_GT(hears->drags, 0);
    hears->drags = 0;
    part->Add<DragBlocker>();
    Drag("part", {0, 60});
    EXPECT_EQ(hears->drags, 0);
}

TEST_F(ScreenPartsTest, TilesLiveWhileTheyAreInTheFrame) {
    Weak<SceneObject> frame = New("frame", {400, 400}), tile = New("tile", {100, 100}),
                      inside = New("inside", {10, 10});
    Weak<OverlapTarget> target = tile->Add<OverlapTarget>();
    target->targets = {inside};
    Weak<OverlapShowHideHandler> handler = frame->Add<OverlapShowHideHandler>();
    handler->frame = Rect::Of(*frame);
    handler->targets = {target};
    Weak<GenericElementsContainer> screen = frame->Add<GenericElementsContainer>();
    screen->Show();
    // Frame and tile share a centre at 0, so their edges meet at 200 + 50 = 250. At 249 one unit
    // still overlaps; at 250 they merely touch, which does not count as seen.
    for (auto [x, seen] : {std::pair(0.f, true), {249.f, true}, {250.f, false}, {-260.f, false}, {100.f, true}}) {
        Rect::Of(*tile)->position.x = x;
        RunFrames(2);
        EXPECT_EQ(inside->Active(), seen) << x;
    }
    screen->Hide();
    // The tile still lies within the frame at 100, but hiding the screen switches its contents off
    // at once, without another frame.
    EXPECT_FALSE(inside->Active());
}

TEST_F(ScreenPartsTest, QuickTapSkipsNothing) {
    Weak<SceneObject> object = New("reward", {100, 100});
    Weak<DelayedHideElementShowHideHandler> handler = object->Add<DelayedHideElementShowHideHandler>();
    handler->hideButton = object->Add<Button>();
    handler->delay = 2;
    Weak<GenericElementsContainer> screen = object->Add<GenericElementsContainer>();
    screen->Show();
    RunSeconds(1);
    // One second after showing is within the delay of two, so this click is dropped and not saved
    // up; the one at three seconds closes the screen.
    Click(*handler->hideButton);
    EXPECT_TRUE(screen->IsShowing());
    RunSeconds(2);
    Click(*handler->hideButton);
    EXPECT_FALSE(screen->IsShowing());
}
