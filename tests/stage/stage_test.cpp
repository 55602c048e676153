/*
 * Tests the stage itself: that touches reach what can be read, that a step which can't be done
 * says why, and that drawing copes with idle frames, odd window sizes and a lost context. The
 * fixture turns a thrown Error into a string, so that a test can match its words. Objects are made
 * from templates of the content and watched through Weak references.
 */
#include "stage/stage.h"

#include <SDL.h>

#include "engine/content/content.h"
#include "engine/controls/button.h"
#include "engine/engine.h"
#include "engine/system/window.h"
#include "engine/world/camera.h"
#include "stage/test_window.h"

using testing::HasSubstr;

struct StageTest : Stage {
    static std::string WhyNot(const std::function<void()>& step) {
        try {
            step();
        } catch (const Error& error) {
            return error.what();
        }
        return "It went well.";
    }
};

TEST_F(StageTest, TapsWhatItReadsAndSaysWhatIsInTheWay) {
    Weak<SceneObject> popup = Instantiate(Content::Get<Template>("Popup")->Root());
    Weak<SceneObject> key = Instantiate(Content::Get<Template>("KeyButton")->Root(), {.parent = popup.Get()});
    int clicks = 0;
    Subscription subscription = key->Add<Button>()->OnClick().Subscribe([&] { clicks++; });
    Tap("KeyButton");
    EXPECT_EQ(clicks, 1);
    Picture picture = Look();
    EXPECT_NE(picture.At(picture.size / 2), picture.At({5, 5}));

    EXPECT_THAT(WhyNot([&] { Tap("Cancel"); }), HasSubstr("There is no 'Cancel'. The screen says: "));
    // The second popup lies over the key: its name is still found, but the touch would land on the
    // shade.
    Weak<SceneObject> shade = Instantiate(Content::Get<Template>("Popup")->Root());
    EXPECT_THAT(WhyNot([&] { Tap("KeyButton"); }), HasSubstr("'KeyButton' can't be touched"));
}

TEST_F(StageTest, AFrameStaysUntilSomethingLooksDifferent) {
    Engine::DrawOnRequest(false);
    Weak<SceneObject> popup = Instantiate(Content::Get<Template>("Popup")->Root());
    RunFrames(10);  // the first test of a program still gathers its pictures
    int frames = 0;
    Subscription drawn = Window::OnDrawn().Subscribe([&] { frames++; });
    RunFrames(10);
    EXPECT_EQ(frames, 1);
    // Hiding the popup costs one more drawn frame; the other nine show the same and aren't drawn.
    popup->SetActive(false);
    RunFrames(10);
    EXPECT_EQ(frames, 2);
}

TEST_F(StageTest, SurvivesEveryWindowAndALostContext) {
    Weak<SceneObject> camera = SceneObject::New("Camera");
    camera->SetLocal({vec3(-250, 353.55f, -250), Turn({45, 45, 0})});
    camera->Add<Camera>()->size = 15;
    for (const char* name : {"KitchenHall", "Cook"}) Instantiate(Content::Get<Template>(name)->Root());
    Instantiate(Content::Get<Template>("Popup")->Root());
    RunSeconds(1);
    ivec2 size = Window::Size();
    std::vector<uint8_t> before = Look().pixels;
    // The first size comes last, so that the pictures before and after have equally many bytes and
    // can be compared.
    for (ivec2 other : {ivec2(1, 1), ivec2(2000, 1), ivec2(1, 2000), size}) {
        SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), other.x, other.y);
        RunFrames(3);
        EXPECT_EQ(Window::Size(), other);
    }
    EXPECT_EQ(Look().pixels.size(), before.size());
    // OpenTestWindow returns at once for the size that it opened last, so the detour over another
    // size is what makes a new window and loses the context.
    OpenTestWindow(size + 1);
    OpenTestWindow(size);
    Picture after = Look();
    int different = 0;
    for (size_t i = 0; i < before.size(); i++) different += std::abs(before[i] - after.pixels[i]) > 40;
    EXPECT_LT(different, int(before.size()) / 50);
}
