#include "engine/canvas/canvas.h"
#include "engine/canvas/rect.h"
#include "engine/world/camera.h"
#include "engine/world/click_area.h"
#include "screens/hospital_test.h"

// By a tap beside them, that is; × and the back key have tests of their own.
TEST_F(HospitalTest, PopupsAndRoomsCloseByATapBesideThem) {
    for (UiElementType popup : {UiElementType::QuitGame, UiElementType::VipCampaign}) {
        Manager().ShowUiElement(popup);
        Wait(0.5);
        Tap(vec2(135, 240));  // not by one on the panel
        Wait(0.5);
        EXPECT_TRUE(Manager().IsShowing(popup)) << NameOf(popup);
        Tap(vec2(5, 240));
        Wait(0.5);
        EXPECT_FALSE(Manager().IsShowing(popup)) << NameOf(popup);
    }

    Open("Kitchen");
    EXPECT_TRUE(Manager().IsShowing(UiElementType::ModuleAvailableOrUnderConstruction));
    for (vec2 pixel(4, 200); pixel.y < 400; pixel.y += 10) {
        Weak<SceneObject> hit = ClickArea::Under(Camera::Newest()->PixelRay(pixel));
        if (Canvas::Pick(pixel) || hit->Name() != "Ground") continue;
        Tap(pixel);
        break;
    }
    Wait(0.5);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::ModuleAvailableOrUnderConstruction));
}

struct WideWindowTest : HospitalTest {
    WideWindowTest() : HospitalTest({640, 360}) {}
};

TEST_F(WideWindowTest, FullScreensCloseByATapBesideTheirColumn) {
    Tap("Patients");
    Wait(0.5);
    Tap(vec2(320, 20));
    Wait(0.5);
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Patients));
    Tap(vec2(40, 180));
    Wait(0.5);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::Patients));
}

TEST_F(WideWindowTest, ScreensCloseInThreeWaysAndLeaveNothingBehind) {
    const std::function<void()> ways[] = {[this] { Tap("Close"); }, [this] { Back(); },
                                          [this] { Tap(vec2(40, 180)); }};  // beside the column
    auto things = [] { return Manager().Owner().Below<Rect>(true).size(); };
    for (UiElementType screen : {UiElementType::Patients, UiElementType::Staff, UiElementType::ModulesList,
                                 UiElementType::Contracts, UiElementType::Schedule, UiElementType::Stats,
                                 UiElementType::Relocation, UiElementType::FAQScreen, UiElementType::Settings}) {
        size_t before = things();
        for (const std::function<void()>& close : ways) {
            Manager().ShowUiElement(screen);
            Wait(0.5);
            EXPECT_TRUE(Manager().IsShowing(screen)) << NameOf(screen);
            close();
            Wait(4);  // then it is freed
            EXPECT_FALSE(Manager().IsLocked()) << NameOf(screen) << " by way " << &close - ways;
            EXPECT_EQ(things(), before) << NameOf(screen);
        }
    }
}
