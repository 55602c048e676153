/*
 * Checks what a Renderer gathers from the objects below it, what copies share, when Refresh
 * reports a change and how bounds are measured.
 */
#include "engine/world/model.h"
#include "engine/world/world_test.h"

using RendererTest = WorldTest;

namespace {
const Shape cube{.color = "#FF0000"};
const Shape coat{.size = {2, 2, 2}, .color = "cloth"};

Weak<SceneObject> Child(SceneObject& parent, Shape shape) {
    Weak<SceneObject> child = SceneObject::New("Child", &parent);
    // The shapes sit one level below the child, so a Renderer added to the child takes them over
    // from the one above.
    Ref<SceneObject> body = SceneObject::Build("Body");
    body->Add<Shapes>()->shapes = {shape};
    SceneObject::Enter(body, child.Get());
    return child;
}

size_t PartCount(Renderer& renderer) {
    // Changes in the tree reach the body only through Refresh. Without a body the count is 0.
    renderer.Refresh();
    return renderer.Body() ? renderer.Body()->PartCount() : 0;
}
}  // namespace

TEST_F(RendererTest, DrawsAllShapesBelowDownToTheNextRenderer) {
    Weak<Renderer> person = Put({cube}), other = Put({cube});
    Weak<SceneObject> hat = Child(person->Owner(), cube), tool = Child(person->Owner(), cube);
    EXPECT_EQ(PartCount(*person), 3u);
    tool->Add<Renderer>();
    EXPECT_EQ(PartCount(*person), 2u);
    hat->SetActive(false);
    EXPECT_EQ(PartCount(*person), 1u);
    hat->SetActive(true);
    hat->SetParent(&other->Owner(), Keep::Local);
    EXPECT_EQ(PartCount(*person), 1u);
    EXPECT_EQ(PartCount(*other), 2u);
    Destroy(*hat);
    EXPECT_EQ(PartCount(*other), 1u);
}

TEST_F(RendererTest, CopiesShareTheirModelButNotTheirColors) {
    Weak<Renderer> red = Put({coat}), blue = Put({coat});
    red->Paint({{"cloth", {1, 0, 0, 1}}});
    blue->Paint({{"cloth", {0, 0, 1, 1}}});
    red->Refresh(), blue->Refresh();
    // Equal shapes give one model, while the colors lie in the rows of each Renderer.
    EXPECT_EQ(red->Body(), blue->Body());
    EXPECT_NE(red->Rows()[0], blue->Rows()[0]);

    // Nothing changed since the last call. Paint and a move each make the next Refresh report
    // true, and only once.
    EXPECT_FALSE(red->Refresh());
    red->Paint({{"cloth", {1, 1, 0, 1}}});
    EXPECT_TRUE(red->Refresh());
    red->Owner().SetPosition({1, 0, 0});
    EXPECT_TRUE(red->Refresh());
    EXPECT_FALSE(red->Refresh());
}

TEST_F(RendererTest, MeasuresItselfAlsoWhileOff) {
    Weak<Renderer> thing = Put({{.size = {2, 4, 2}, .at = {0, 2, 0}, .color = "#FFFFFF"}}, {10, 0, 0});
    thing->Owner().SetScale(vec3(2));
    thing->Owner().SetActive(false);
    Bounds bounds = thing->WorldBounds();
    // The scale doubles size and offset, so the center is at 2 * 2 = 4 in y, but the object's own
    // place at x = 10 stays.
    EXPECT_EQ(bounds.center, vec3(10, 4, 0));
    EXPECT_EQ(bounds.size, vec3(4, 8, 4));
}
