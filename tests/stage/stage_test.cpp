#include "stage/stage.h"

#include "engine/content/content.h"
#include "engine/controls/button.h"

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
    Tap("OK");
    EXPECT_EQ(clicks, 1);
    Picture picture = Look();
    EXPECT_NE(picture.At(picture.size / 2), picture.At({5, 5}));

    EXPECT_THAT(WhyNot([&] { Tap("Cancel"); }), HasSubstr("There is no 'Cancel'. The screen says: "));
    Weak<SceneObject> shade = Instantiate(Content::Get<Template>("Popup")->Root());
    EXPECT_THAT(WhyNot([&] { Tap("OK"); }), HasSubstr("'OK' can't be touched"));
}
