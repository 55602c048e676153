/*
 * Checks how controls tell their state to the parts that draw it: buttons to their looks, toggles
 * and radio buttons to listeners, and a skin switcher to its reactors. Most tests attach a few
 * components to one object, drive them with pointer events or direct calls, and compare the
 * recorded notifications or the resulting colours and materials. Order and number of notifications
 * count as much as the final state, since repeated or missing ones are what the listeners would
 * notice.
 */
#include "ui/control_looks.h"

#include "engine/canvas/rect.h"
#include "stage/engine_test.h"
#include "ui/radio_buttons.h"
#include "ui/skin_switcher.h"

using testing::ElementsAre;

namespace {

// Records each state it is told, in order, so that tests can see repeated and missing calls and
// not just the last look.
struct Look : TransitionHandler {
    std::vector<ButtonState> shown;
    void Show(ButtonState state) override { shown.push_back(state); }
};

struct ControlLooksTest : EngineTest {
    ControlLooksTest() { StartTweens(); }
    // Sends the whole sequence of a tap, because a button may react to the press and the release
    // as well as to the click.
    static void Click(Button& button) {
        button.OnPointerDown({});
        button.OnPointerUp({});
        button.OnPointerClick({});
    }
    Weak<SceneObject> object = SceneObject::New("control");
    Weak<Graphic> graphic = object->Add<Graphic>();
};

using enum ButtonState;

}  // namespace

TEST_F(ControlLooksTest, ButtonTellsAllLooksBelowIt) {
    Weak<Look> own = object->Add<Look>(), below = SceneObject::New("below", object.Get())->Add<Look>();
    Weak<TransitionButton> button = object->Add<TransitionButton>();
    // Forgets whatever was told while the button was being added, so that the list holds only the
    // three steps below.
    own->shown.clear();
    button->OnPointerDown({});
    button->SetInteractable(false);
    button->SetInteractable(true);
    EXPECT_THAT(own->shown, ElementsAre(Pressed, Disabled, Normal));
    EXPECT_EQ(below->shown.back(), Normal);

    // A look that sits under a nested button belongs to that button; the press on the outer object
    // must not reach it.
    Weak<SceneObject> inner = SceneObject::New("a button in it", object.Get());
    Weak<Look> other = inner->Add<Look>();
    inner->Add<TransitionButton>();
    Weak<PointerDownUpBehaviour> outer = object->Add<PointerDownUpBehaviour>();
    other->shown.clear();
    outer->OnPointerDown({});
    EXPECT_EQ(own->shown.back(), Pressed);
    EXPECT_TRUE(other->shown.empty());
}

TEST_F(ControlLooksTest, QuickTapEndsInTheNormalColour) {
    Weak<ColorTransition> look = object->Add<ColorTransition>();
    look->target = graphic;
    look->colors.pressed = Color(0, 1, 0, 1);
    look->Show(Pressed);
    // Two frames are too few for the change to the pressed colour to finish. Its remainder must
    // not overwrite the normal colour afterwards.
    RunFrames(2);
    look->Show(Normal);
    RunSeconds(0.3);
    EXPECT_EQ(graphic->color, White);
    look->Show(Disabled);  // not authored: stays as it is
    RunSeconds(0.3);
    EXPECT_EQ(graphic->color, White);
}

TEST_F(ControlLooksTest, SwitchTellsEachClickOnce) {
    Weak<Look> look = object->Add<Look>();
    Weak<OnOffButton> toggle = object->Add<OnOffButton>();
    toggle->button = object->Add<Button>();
    toggle->transitionHandlers = {look};
    RunFrames(1);
    std::vector<bool> told;
    Subscription subscription = toggle->OnSelected().Subscribe([&](bool on) { told.push_back(on); });
    // Setting the state from code tells no listener: three clicks give exactly three messages, the
    // first of them true. The looks get one entry more, the "off" shown before the first click.
    toggle->SetSelected(false);
    for (int click = 0; click < 3; click++) Click(*toggle->button);
    EXPECT_THAT(told, ElementsAre(true, false, true));
    EXPECT_THAT(look->shown, ElementsAre(Disabled, Normal, Disabled, Normal));
}

TEST_F(ControlLooksTest, OneOfTheRadioButtonsIsSelected) {
    Weak<RadioButtonsGroup> group = object->Add<RadioButtonsGroup>();
    for (int i = 0; i < 3; i++) {
        Weak<SceneObject> tab = SceneObject::New("tab", object.Get());
        Weak<RadioButton> button = tab->Add<RadioButton>();
        button->button = tab->Add<Button>();
        group->radioButtons.push_back(button);
    }
    RunFrames(1);
    std::vector<int> chosen;
    Subscription subscription = group->OnRadioButtonSelected().Subscribe([&](int index) { chosen.push_back(index); });
    group->SetActiveButton(0);  // without a word
    // Clicking the button that is already selected is not reported, so the first index heard is 2.
    Click(*group->radioButtons[0]->button);
    Click(*group->radioButtons[2]->button);
    group->EmulateClick(1);
    // The group holds the indices 0 to 2; 3 is ignored and leaves button 1 selected.
    group->EmulateClick(3);
    EXPECT_THAT(chosen, ElementsAre(2, 1));
    EXPECT_FALSE(group->radioButtons[0]->Selected() || group->radioButtons[2]->Selected());
}

TEST_F(ControlLooksTest, SkinChangesWhatKnowsIt) {
    Weak<SkinSwitcher> switcher = object->Add<SkinSwitcher>();
    Weak<ColorSkinReactor> color = object->Add<ColorSkinReactor>();
    color->graphic = graphic;
    color->colors = {Color(1, 0, 0, 1), Color(0, 0, 1, 1)};
    Weak<SceneObject> mark = SceneObject::New("mark", object.Get());
    Weak<WorldObjectSkinReactor> toggle = object->Add<WorldObjectSkinReactor>();
    // The place in the list is the skin, so the same mark is off, on and off again for the skins
    // 0, 1 and 2.
    toggle->entries = {{mark, false}, {mark, true}, {mark, false}};
    switcher->reactors = {color, toggle};
    switcher->ActivateSkin(1);
    EXPECT_TRUE(mark->Active());
    // The colour list has just two entries. For skin 2 the mark still follows its own list, while
    // the graphic keeps the blue of skin 1.
    switcher->ActivateSkin(2);
    EXPECT_FALSE(mark->Active());
    EXPECT_EQ(graphic->color, Color(0, 0, 1, 1));
}

TEST_F(ControlLooksTest, EachSkinHasItsOwnText) {
    Weak<Label> text = object->Add<Label>();
    Weak<UIGradientSimple> gradient = object->Add<UIGradientSimple>();
    Weak<FontMaterialSkinReactor> material = object->Add<FontMaterialSkinReactor>();
    material->text = text;
    // An empty material is a valid entry: skin 0 has to put it back after skin 1 has set its own.
    material->materials = {nullptr, Make<FontMaterial>()};
    Weak<TextAlignSkinReactor> alignment = object->Add<TextAlignSkinReactor>();
    alignment->text = text;
    alignment->alignments = {TextAlignment(0), TextAlignment(1)};
    Weak<GradientColorsSkinReactor> colours = object->Add<GradientColorsSkinReactor>();
    colours->gradient = gradient;
    colours->colors = {{}, {Color(1, 0, 0, 1), Color(0, 0, 1, 1)}};
    object->Add<ToggleSkinReactor>()->entries = {{gradient, false}, {gradient, true}};
    Weak<SkinSwitcher> switcher = object->Add<SkinSwitcher>();
    // Skin 1 comes first, so that going back to 0 is a real change. Skin 2 is beyond each list and
    // must leave everything as skin 0 left it, which is why it is compared with the first entries.
    for (int skin : {1, 0, 2}) {  // the last one is unknown
        switcher->ActivateSkin(skin);
        bool isSecond = skin == 1;
        EXPECT_EQ(text->fontMaterial, material->materials[isSecond]);
        EXPECT_EQ(text->alignment, alignment->alignments[isSecond]);
        EXPECT_EQ(gradient->color2, colours->colors[isSecond].color2);
        EXPECT_EQ(gradient->Enabled(), isSecond);
    }
}
