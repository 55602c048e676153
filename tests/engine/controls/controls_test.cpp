/*
 * Drives controls as a player would: Press, Release, Tap, Drag and Wheel act on an object found by
 * its name or text, and the tests then read events, values and positions. ControlsTest sets up one
 * canvas with a Raycaster, and Place puts named pictures on it for the pointer to hit. ButtonTest
 * and ScrollViewTest add a ready control and count what it tells. Positions count from the middle
 * of the parent, with y upwards.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/dropdown.h"
#include "engine/controls/scroll_view.h"
#include "engine/controls/slider.h"
#include "engine/controls/toggle.h"
#include "stage/stage.h"

using testing::ElementsAre;

namespace {

// Records the states a button is asked to show instead of showing them.
struct ShowingButton : Button {
    void DoStateTransition(ButtonState state) override { states.push_back(state); }
    std::vector<ButtonState> states;
};

// The engine at a unit a pixel.
struct ControlsTest : Stage {
    ControlsTest() : Stage({1080, 1920}) {
        root->Add<Rect>();
        root->Add<Canvas>();
        root->Add<Raycaster>();
    }
    Weak<SceneObject> Place(std::string name, SceneObject& parent, vec2 position, vec2 size) {
        Weak<SceneObject> made = SceneObject::New(name, &parent);
        Weak<Rect> rect = made->Add<Rect>();
        rect->position = position;
        rect->sizeDelta = size;
        // Gives the pointer something to hit; the root has no picture and is not picked.
        made->Add<Image>();
        return made;
    }
    Weak<SceneObject> root = SceneObject::New("screen");
};

struct ButtonTest : ControlsTest {
    ButtonTest() {
        subscriptions += button->OnClick().Subscribe([this] { clicks++; });
        // Drops what was recorded while the button was set up, so the tests see just their own
        // changes.
        button->states.clear();
    }
    Weak<SceneObject> object = Place("Buy", *root, {0, 0}, {400, 120});
    Weak<ShowingButton> button = object->Add<ShowingButton>();
    Subscriptions subscriptions;
    int clicks = 0;
};

}  // namespace

TEST_F(ButtonTest, ShowsThePressAndClicks) {
    Press("Buy");
    EXPECT_THAT(button->states, ElementsAre(ButtonState::Pressed));
    Release();
    EXPECT_THAT(button->states, ElementsAre(ButtonState::Pressed, ButtonState::Normal));
    EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonTest, PressEndsWithoutClickWhenItIsSwitchedOffOrCancelled) {
    Press("Buy");
    button->SetInteractable(false);
    // Switching it back on does not bring the press back, so the release adds neither a state nor
    // a click.
    button->SetInteractable(true);
    Release();
    Press("Buy");
    button->CancelPress();
    Release();
    EXPECT_EQ(clicks, 0);
    EXPECT_THAT(button->states, ElementsAre(ButtonState::Pressed, ButtonState::Disabled, ButtonState::Normal,
                                            ButtonState::Pressed, ButtonState::Normal));
}

TEST_F(ButtonTest, FadingGroupMakesItDeafButKeepsItsLook) {
    Weak<CanvasGroup> group = root->Add<CanvasGroup>();
    // The group stops the click without sending the button to Disabled. With blocksPointer off,
    // the pointer no longer finds the button and Tap throws.
    group->interactable = false;
    Tap("Buy");
    EXPECT_EQ(clicks, 0);
    EXPECT_TRUE(button->states.empty());
    group->interactable = true;
    group->blocksPointer = false;
    EXPECT_THROW(Tap("Buy"), Error);
}

TEST_F(ControlsTest, CanvasesTakeThePointerInTheirOrder) {
    // Without an order the object stays on the root canvas, where a later sibling lies on top:
    // popup goes before store. With one it gets a canvas of its own, and the higher order wins
    // regardless of when it was made.
    auto place = [&](const char* name, std::optional<int> order) {
        Weak<SceneObject> made = Place(name, *root, {0, 0}, {400, 400});
        if (!order) return made;
        made->Add<Canvas>()->sortingOrder = order;
        made->Add<Raycaster>();
        return made;
    };
    Weak<SceneObject> lifted = place("lifted control", 10000), tutorial = place("tutorial message", 200),
                      gems = place("gem counter", 15), store = place("store", {}), popup = place("chest popup", {});
    auto top = [] { return Canvas::Pick({540, 960})->Name(); };
    for (const Weak<SceneObject>& next : {lifted, tutorial, gems, popup, store}) {
        EXPECT_EQ(top(), next->Name());
        Destroy(*next);
    }
    EXPECT_FALSE(Canvas::Pick({540, 960}));
}

TEST_F(ControlsTest, TogglesOfAGroupExcludeEachOther) {
    root->Add<ToggleGroup>();
    Weak<SceneObject> one = Place("one", *root, {0, 200}, {100, 100}), two = Place("two", *root, {0, 0}, {100, 100});
    Weak<Toggle> first = one->Add<Toggle>(), second = two->Add<Toggle>();
    first->mark = Place("mark", *one, {0, 0}, {50, 50});
    std::vector<bool> heard;
    Subscription subscription = first->OnChange().Subscribe([&](bool on) { heard.push_back(on); });
    Tap("one");
    // Tapping the one that is on leaves it on and tells nobody; the false in heard comes from
    // tapping two.
    Tap("one");
    EXPECT_TRUE(first->value && Sees("mark"));
    Tap("two");
    EXPECT_TRUE(second->value && !Sees("mark"));
    first->value = true;  // silent, but seen
    RunFrames(1);
    EXPECT_TRUE(Sees("mark"));
    EXPECT_THAT(heard, ElementsAre(true, false));
}

TEST_F(ControlsTest, SliderFollowsTheFingerInWholeNumbers) {
    Weak<Slider> slider = Place("days", *root, {0, 0}, {400, 50})->Add<Slider>();
    slider->maximum = 10;
    slider->wholeNumbers = true;
    slider->handle = Place("handle", slider->Owner(), {0, 0}, {50, 50})->Get<Rect>();
    // The drag starts in the middle: (200 + 83) / 400 * 10 = 7.075, rounded to 7. The handle takes
    // the rounded place, not the finger's. The drag of 900 runs past the end and stops at 10.
    Drag("days", {83, 0});
    EXPECT_EQ(slider->value, 7);
    EXPECT_FLOAT_EQ(slider->handle->anchorMin.x, .7f);
    Drag("days", {900, 0});
    EXPECT_EQ(slider->value, 10);
}

TEST_F(ControlsTest, DropdownOpensItsListAndTakesTheTappedText) {
    Weak<Dropdown> dropdown = Place("language", *root, {0, 500}, {400, 100})->Add<Dropdown>();
    dropdown->options = {"English", "Deutsch"};
    dropdown->caption = Place("caption", dropdown->Owner(), {0, 0}, {400, 100})->Add<Label>();
    dropdown->list = Place("list", *root, {0, 0}, {400, 400});
    // Stacks the entries made from item; left in one place they would cover each other.
    dropdown->list->Add<LayoutGroup>()->axis = Axis::Y;
    dropdown->list->SetActive(false);
    Weak<SceneObject> item = Place("item", *dropdown->list, {0, 0}, {400, 100});
    item->SetActive(false);
    dropdown->item = item->Add<Toggle>();
    Place("text", *item, {0, 0}, {400, 100})->Add<Label>();
    RunFrames(1);
    // The list and the item it copies are hidden, so the caption is the one text to be seen.
    EXPECT_THAT(Texts(), ElementsAre("English"));
    Tap("language");
    EXPECT_TRUE(Find<Toggle>("English").value);
    Tap("Deutsch");
    RunFrames(1);
    EXPECT_EQ(dropdown->value, 1);
    EXPECT_THAT(Texts(), ElementsAre("Deutsch"));
}

namespace {
// A view of 400 with 1000 to see, at its top.
struct ScrollViewTest : ControlsTest {
    ScrollViewTest() {
        // The page's top is at -300 + 500 = 200, the view's own top. With 1000 - 400 = 600 to
        // scroll, y runs from -300 at the top to 300 at the bottom.
        view->content = Place("page", view->Owner(), {0, -300}, {400, 1000})->Get<Rect>();
        moving = view->OnMove().Subscribe([this] { moves++; });
    }
    Weak<ScrollView> view = Place("list", *root, {0, 0}, {400, 400})->Add<ScrollView>();
    Subscription moving;
    int moves = 0;
};

struct PriceButton : Behaviour, IPointerPress, IPointerClick {
    void OnPointerDown(PointerEvent) override { heard.push_back("down"); }
    void OnPointerExit(PointerEvent) override { heard.push_back("exit"); }
    void OnPointerUp(PointerEvent) override { heard.push_back("up"); }
    void OnPointerClick(PointerEvent) override { heard.push_back("click"); }
    std::vector<std::string> heard;
};
}  // namespace

TEST_F(ScrollViewTest, DragOnAButtonMovesTheListAndDoesNotClick) {
    // 300 above the page's middle is the middle of the view.
    Weak<PriceButton> button = Place("price", view->content->Owner(), {0, 300}, {200, 100})->Add<PriceButton>();
    Drag("price", {30, 50});
    EXPECT_THAT(button->heard, ElementsAre("down", "exit", "up"));
    // At least -300 + 50 = -250, as the page may swing on after the release.
    EXPECT_GE(view->content->position.y, -250);
    EXPECT_EQ(view->content->position.x, 0);
}

TEST_F(ScrollViewTest, TellsOfItsMovesAndTwiceWhenEnabled) {
    RunFrames(5);
    EXPECT_EQ(moves, 2);
    view->content->position.y += 10;
    RunFrames(3);
    EXPECT_EQ(moves, 3);
    view->SetEnabled(false);
    view->SetEnabled(true);
    RunFrames(5);
    EXPECT_EQ(moves, 5);
}

TEST_F(ScrollViewTest, PlayerStaysInTheRangeAndCodeMayLeaveIt) {
    EXPECT_EQ(view->NormalizedPosition(), vec2(0, 1));
    Drag("list", {0, -100});
    EXPECT_EQ(view->NormalizedPosition(), vec2(0, 1));
    Wheel("list", -1);
    EXPECT_LT(view->NormalizedPosition().y, 1);
    Wheel("list", -100);
    EXPECT_EQ(view->content->position.y, 300);
    view->SetNormalizedPosition({0, .5f});
    EXPECT_EQ(view->content->position.y, 0);
    // Code may put the page 100 beyond the end. From there the player can pull it back, to 400 -
    // 50 = 350 or less, but not farther out.
    view->content->position.y = 400;
    RunFrames(5);
    EXPECT_EQ(view->content->position.y, 400);
    Drag("list", {0, 50});
    EXPECT_EQ(view->content->position.y, 400);
    Drag("list", {0, -50});
    EXPECT_LE(view->content->position.y, 350);
}

TEST_F(ScrollViewTest, SwingsOnAfterTheDragUntilItIsDisabled) {
    Drag("list", {0, 120});
    float released = view->content->position.y;
    RunFrames(10);
    EXPECT_GT(view->content->position.y, released + 20);
    // Disabling ends the swing for good; enabling again does not resume it.
    view->SetEnabled(false);
    float stopped = view->content->position.y;
    view->SetEnabled(true);
    RunFrames(10);
    EXPECT_EQ(view->content->position.y, stopped);
}
