/*
 * Takes pictures of one page of controls in different states and compares them pixel by pixel, so
 * the checks rest on what is drawn and not on fields. Each test drives the elements below the
 * page, lets time run where a change needs it, and keeps a picture for every state. The gallery
 * page must be instantiated after the test content, which supplies its template, hence the order
 * of the two members.
 */
#include "engine/canvas/rect.h"
#include "stage/stage.h"
#include "stage/test_content.h"
#include "ui/control_looks.h"
#include "ui/skin_switcher.h"
#include "ui/ui_element.h"

// The page with every look of a control and every transition. To look at it:
// WARDKEEPER_PICTURES=folder build/test/wardkeeper_tests --gtest_filter=ControlsGallery*
struct ControlsGalleryTest : Stage {
    TestContent content;
    Weak<SceneObject> page = Instantiate(Content::Get<Template>("GalleryControls")->Root());

    Picture LookAndKeep(const std::string& name) {
        Picture picture = Look();
        picture.Keep("Controls " + name);
        return picture;
    }
    // One pixel whose colour moved by more than 0.1 is enough, and the scan ends there. Both
    // pictures must have the same size, since the height of the first serves both.
    static bool Differs(const Behaviour& tile, const Picture& one, const Picture& other) {
        Box box = Rect::Of(tile.Owner())->World();
        for (int y = int(box.y); y < int(box.y + box.height); y++)
            for (int x = int(box.x); x < int(box.x + box.width); x++) {
                // The box counts its rows from the opposite end of the picture: in one 100 high, y
                // = 0 reads row 99.
                ivec2 pixel(x, one.size.y - 1 - y);
                if (glm::distance(one.At(pixel), other.At(pixel)) > 0.1f) return true;
            }
        return false;
    }
};

TEST_F(ControlsGalleryTest, EveryLookAnswersTheTouchInItsFrame) {
    std::vector<Weak<TransitionButton>> buttons = page->Below<TransitionButton>(false);
    RunSeconds(0.5);
    Picture normal = LookAndKeep("normal");
    for (const Weak<TransitionButton>& button : buttons) button->OnPointerDown({});
    Picture pressed = LookAndKeep("pressed");
    // No pointer up comes before this, so the buttons are disabled while still pressed.
    for (const Weak<TransitionButton>& button : buttons) button->SetInteractable(false);
    RunSeconds(0.3);
    Picture disabled = LookAndKeep("disabled");
    // One visible answer is enough: a button that looks the same when pressed must at least look
    // different when disabled.
    for (const Weak<TransitionButton>& button : buttons)
        EXPECT_TRUE(Differs(*button, normal, pressed) || Differs(*button, normal, disabled)) << button->Owner().Name();
}

TEST_F(ControlsGalleryTest, EveryTransitionIsSeenComingAndGoing) {
    std::vector<Weak<UIElement>> elements = page->Below<UIElement>(false);
    for (const Weak<UIElement>& element : elements) element->Hide();
    RunSeconds(0.5);
    Picture hidden = LookAndKeep("hidden");
    for (const Weak<UIElement>& element : elements) element->Show();
    RunSeconds(0.1);
    Picture coming = LookAndKeep("coming");
    RunSeconds(0.5);
    Picture shown = LookAndKeep("shown");
    // A change that is over within 0.1 seconds differs in the first pair, one that starts later or
    // is still under way differs in the second.
    for (const Weak<UIElement>& element : elements)
        EXPECT_TRUE(Differs(*element, hidden, coming) || Differs(*element, coming, shown)) << element->Owner().Name();
}

TEST_F(ControlsGalleryTest, GradientsHaveAllTheirColoursInEverySkin) {
    for (int skin : {0, 1}) {
        for (const Weak<SkinSwitcher>& switcher : page->Below<SkinSwitcher>(false)) switcher->ActivateSkin(skin);
        Picture picture = LookAndKeep(fmt::format("skin {}", skin));
        for (const char* name : {"Linear gradient", "Radial gradient"}) {
            Box box = Rect::Of(*page->Find(fmt::format("Sheet/{}/Gradient", name)))->World();
            ivec2 middle(box.x + box.width / 2, float(picture.size.y) - box.y - box.height / 2);
            // Three pixels inside the left side at the same height, so a gradient that ran only
            // from top to bottom would fail here.
            ivec2 edge(box.x + 3, middle.y);
            EXPECT_GT(glm::distance(picture.At(middle), picture.At(edge)), 0.1f) << name;
        }
    }
}
