#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "stage/engine_test.h"
#include "stage/picture.h"

// The gallery shows every part of the interface. To look at it: WARDKEEPER_PICTURES=folder ./wardkeeper_tests
// --gtest_filter=Gallery*
class GalleryTest : public EngineTest {
protected:
    GalleryTest() {
        static const bool registered = (Engine::RegisterTypes(), true);
        (void)registered;
        std::filesystem::path root = std::filesystem::read_symlink("/proc/self/exe");
        while (!exists(root / "tests/content")) root = root.parent_path();
        Content::SetFolders({root / "content", root / "tests/content"});
        Interface::Start();
    }
    ~GalleryTest() override { Content::SetFolders({}); }
    void Show(const std::string& screen) {
        for (ivec2 window : {ivec2(540, 960), ivec2(1080, 1920), ivec2(1920, 1080)}) {
            Picture::OfNextFrame(window);  // opens it
            Weak<SceneObject> shown = Instantiate(Content::Get<Template>(screen)->Root());
            if (SceneObject* sheet = shown->Find("Sheet")) {
                vec2 room = Rect::Of(*shown)->Size();
                sheet->SetScale(vec3(vec2(std::min(room.x / 2160, room.y / 3250)), 1));
            }
            Picture picture = Picture::OfNextFrame(window);
            EXPECT_EQ(Interface::DrawCalls(), 1);
            if (const char* folder = std::getenv("WARDKEEPER_PICTURES"))
                picture.Save(fmt::format("{}/{} {}x{}.png", folder, screen, window.x, window.y));
            Destroy(*shown);
        }
    }
};

TEST_F(GalleryTest, ShowsAllPartsInOneDrawCall) { Show("Gallery"); }
TEST_F(GalleryTest, AsksAQuestion) { Show("GalleryQuestion"); }
