/*
 * Builds the small world in which tests about people take place: a floor to walk on, people with a
 * body and a running brain, spots to approach and walls in the way. The constructor starts tweens,
 * motion, types and content before anybody is made, since a person's body is loaded from that
 * content. People are kept by the fixture until it ends.
 */
#include "agents/people_test.h"

#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_builder.h"
#include "engine/content/content.h"
#include "engine/flow/task.h"
#include "engine/tween/tween.h"
#include "engine/world/motion.h"
#include "engine/world/renderer.h"
#include "stage/test_content.h"
#include "start/all_types.h"

namespace {
// Has no behaviour of its own beyond a type, so what such a person does comes from the tasks a
// test gives him.
class TestPerson : public BaseAgentController {
public:
    TYPE_ALIAS(TestMainController);
    ::AgentType AgentType() const override { return ::AgentType::Builder; }
};
}  // namespace

Ref<BaseAgentController> MakePerson(Dimension& dimension, vec3 at, const std::string& look) {
    Weak<SceneObject> body = Instantiate(Content::Get<Template>(look)->Root(), {.world = Pose{at}});
    Ref<BaseAgentController> person = Make<TestPerson>();
    // The entity, the link to it and the body have to be there before initialising, and the brain
    // starts last.
    person->SetEntity(dimension.CreateEntity(NameHash("Agent")));
    LinkMainController(person);
    person->InjectWorldObject(*body);
    person->Initialize().Forget();
    person->Brain()->StartBrain();
    return person;
}

PeopleTest::PeopleTest() {
    StartTweens();
    Motion::Start();
    RegisterAllTypes();
    Content::SetFolders({TestsFolder().parent_path() / "content"});
    Weak<SceneObject> ground = SceneObject::New("ground");
    ground->Add<Shapes>()->shapes = {{.size = {60, 0.1f, 60}}};
    ground->Add<NavFloor>();
}

PeopleTest::~PeopleTest() {
    // Their entities are disabled while the world they stand in still exists.
    for (const Ref<BaseAgentController>& person : people) person->Entity().Disable();
}

BaseAgentController& PeopleTest::Somebody(vec3 at) {
    people.push_back(MakePerson(*general, at, "Builder"));
    return *people.back();
}

InteractionInfo& PeopleTest::Spot(vec3 approach, std::optional<Pose> warp) {
    // The spot sits on a child of the bench, so code that asks for the parent of a spot finds one.
    Weak<SceneObject> object = SceneObject::New("Approach0", SceneObject::New("Bench").Get());
    object->SetPosition(approach);
    Weak<InteractionInfo> spot = object->Add<InteractionInfo>();
    if (warp) {
        spot->warp = SceneObject::New("Warp0");
        spot->warp->SetLocal(*warp);
    }
    return *spot;
}

SceneObject& PeopleTest::Wall(vec3 at, vec3 size) {
    Weak<SceneObject> wall = SceneObject::New("wall");
    wall->SetPosition(at);
    wall->Add<NavObstacle>()->size = size;
    return *wall;
}
