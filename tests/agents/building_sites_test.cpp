/*
 * Puts up each listed center alone, adds the construction models its rooms would show, and
 * collects the interaction spots they bring. The navigation mesh must then give a complete path
 * from the first spawn point to the approach point of each spot.
 */
#include "agents/people_test.h"
#include "agents/spawn_points.h"
#include "app/assets/world_object_source.h"
#include "modules/module_scene.h"

struct BuildingSitesTest : PeopleTest {};

// Nothing would ever be finished where no builder can go.
TEST_F(BuildingSitesTest, BuildersGetToAllOfThem) {
    for (std::string name : {"Center1", "Center2", "Center3", "Center4", "Center5", "Center6", "Event1", "Event2"}) {
        Weak<SceneObject> center = Instantiate(Content::Get<Template>(name)->Root());
        std::vector<Weak<SpawnPoints>> home = center->Below<SpawnPoints>(false);
        ASSERT_FALSE(home.empty()) << name << " has no builders' room";
        std::vector<Weak<ConstructionBehaviour>> rooms = center->Below<ConstructionBehaviour>(false);
        std::vector<Weak<InteractionInfo>> spots;
        for (const auto& room : rooms) {
            if (room->Owner().Name() == "Orderlies") continue;  // stands from the start
            // The builders' own room is looked at in its built model, other rooms in the one shown
            // during construction. A room without such a model adds no spots.
            auto model = room->Owner().Name() == "Builders" ? room->built : room->constructing;  // stands, too
            if (!model) continue;
            Weak<SceneObject> shown =
                Instantiate(model->worldObject->Root(), {.parent = &room->Owner(), .asleep = true});
            if (SceneObject* sign = shown->Find("Indicator")) Destroy(*sign);  // it asks for the room's entity
            shown->SetActive(true);
            for (const auto& spot : shown->Below<InteractionInfo>(false)) spots.push_back(spot);
        }
        // The models were added just now, so frames pass before paths are asked for.
        RunFrames(2);
        vec3 from = home.front()->Points().front().position;
        // Without this lower bound the loop below would pass even if no spot were found.
        EXPECT_GT(spots.size(), 20u) << name;
        for (const auto& spot : spots)
            EXPECT_EQ(NavMesh::FindPath(from, spot->ApproachPoint(), 1).status, PathStatus::Complete)
                << name << " " << spot->Owner().Parent()->Parent()->Parent()->Name() << " " << spot->Owner().Name();
        Destroy(*center);
        RunFrames(1);
    }
}
