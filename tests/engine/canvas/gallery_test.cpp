#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/content/content.h"
#include "engine/controls/button.h"
#include "stage/stage.h"
#include "stage/test_content.h"

// Every part of the interface in its states. To look at it, in windows of three forms:
// WARDKEEPER_PICTURES=folder build/test/wardkeeper_tests --gtest_filter=*Gallery*
class GalleryTest : public Stage, public testing::WithParamInterface<ivec2> {
protected:
    GalleryTest() : Stage(GetParam()) {}

    Picture Show(const std::string& screen) {
        Weak<SceneObject> shown = Instantiate(Content::Get<Template>(screen)->Root());
        for (const Weak<Button>& button : shown->Below<Button>(false))
            if (button->Owner().Name().ends_with("Pressed")) button->OnPointerDown({});
        RunFrames(5);
        if (SceneObject* sheet = shown->Find("Sheet")) {
            vec2 part = Rect::Of(*shown)->Size() / Rect::Of(*sheet)->Size();
            sheet->SetScale(vec3(std::min(part.x, part.y)));
        }
        Picture picture = Look();
        picture.Keep(screen);
        Destroy(*shown);
        return picture;
    }

private:
    TestContent content;
};

TEST_P(GalleryTest, DrawsEveryPart) {
    Show("Gallery");
    EXPECT_LT(Interface::DrawCalls(), 40);  // a few for each portrait, and for large panels without a graphics card
}

TEST_P(GalleryTest, ShowsWholeScreens) {
    for (const char* screen : {"GalleryQuestion", "GalleryStaff", "GalleryCards", "GalleryGame"}) Show(screen);
}

// One small window is enough to see that all of it works.
static std::vector<ivec2> Windows() {
    if (!Picture::AreWanted()) return {{270, 480}};
    return {{540, 960}, {1080, 1920}, {1920, 1080}};
}
INSTANTIATE_TEST_SUITE_P(Windows, GalleryTest, testing::ValuesIn(Windows()));
