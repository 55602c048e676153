/*
 * Checks that an entity finds its counterpart in the scene by type alias and number, and that a
 * starter brings in a second scene. The scene objects sign themselves with a link behaviour, the
 * entities carry a component with the same pair of values, and linking ties both sides together.
 */
#include "core/scene/scene_object_links.h"

#include "core/core_test.h"
#include "core/ecs/entity_bindings.h"
#include "engine/base/name_hash.h"
#include "engine/content/content.h"

namespace {

class SceneObjectLinksTest : public CoreTest {};

TEST_F(SceneObjectLinksTest, AnEntityFindsItsObjectInTheScene) {
    // All three objects have the same alias and number. The first is inactive and must be passed
    // over, so "yard" is the one to be found.
    Author("Center", R"({ "SceneObjectsLinkController": {}, "children": [
        { "name": "off", "active": false, "SceneObjectLinkBehaviour": { "typeAlias": "YardController", "number": 2 } },
        { "name": "yard", "SceneObjectLinkBehaviour": { "typeAlias": "YardController", "number": 2 } },
        { "name": "same", "SceneObjectLinkBehaviour": { "typeAlias": "YardController", "number": 2 } } ] })");
    Author("Yard", R"({ "is": "EntityBuilder", "components": [
        { "is": "SceneObjectLinkComponent", "typeAlias": "YardController", "number": 2 } ] })");
    // Has the number but no alias, so it matches no object even though the number fits.
    Author("Other",
           R"({ "is": "EntityBuilder", "components": [ { "is": "SceneObjectLinkComponent", "number": 2 } ] })");
    Weak<SceneObject> center = Instantiate(Content::Get<Template>("Center")->Root());

    Ref<Entity> yard = general->CreateEntity(NameHash("Yard")), other = general->CreateEntity(NameHash("Other"));
    EXPECT_TRUE(LinkToExistingSceneObject(*yard));
    EXPECT_EQ(WorldObjectOf(*yard)->Name(), "yard");
    // The link goes both ways: the entity knows its object, and the object holds the entity's ID.
    EXPECT_EQ(WorldObjectOf(*yard)->Get<SceneObjectId>()->eId.Entity(), yard);
    EXPECT_FALSE(LinkToExistingSceneObject(*other));
    // The failed search returned false and also logged exactly one error.
    EXPECT_EQ(TakeErrors().size(), 1u);

    center->Find("yard")->SetActive(false);
    int id = CalculateSceneObjectId(TypeAlias::YardController, 2);
    // With "yard" switched off, the next active object with the same ID takes its place.
    // Duplicates therefore have to be remembered, not dropped.
    EXPECT_EQ(SceneObjectsLinkController::Instance()->FindSceneObject(id)->Owner().Name(), "same");
}

TEST_F(SceneObjectLinksTest, TheStarterLoadsTheProjectSceneBesideItsOwn) {
    Author("Project", "{}");
    Author("Start", R"({ "Starter": { "projectScene": "Project" } })");
    Instantiate(Content::Get<Template>("Start")->Root());
    RunFrames(2);
    // Stops the test here if the scene is missing, as the next line reads the second root.
    ASSERT_EQ(SceneObject::Roots().size(), 2u);
    EXPECT_EQ(SceneObject::Roots()[1]->Name(), "Project");
}

}  // namespace
