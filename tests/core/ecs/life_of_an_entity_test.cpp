#include "core/core_test.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/main_controller.h"
#include "core/register_type.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> diary;

struct Fever : Component {
    TYPE_ALIAS(TestComponent);
    SAVED(degrees);
    FIELDS(degrees);
    float degrees = 37;
};

// Two controllers of one priority.
struct Nurse : EntityController {
    TYPE_ALIAS(StaffController);
    void OnAfterCreated() override { diary.push_back("nurse says hello"); }
    void Disable() override {
        Entity().GetComponent<Fever>()->degrees = 36.6f;
        PublishChanged(Entity().GetComponent<Fever>(), Entity());
        diary.push_back("nurse leaves");
    }
};
struct Doctor : EntityController {
    TYPE_ALIAS(TherapistController);
    void Disable() override { diary.push_back("doctor leaves"); }
};

struct Body : EntityBehaviour {
    TYPE_ALIAS(CellBehaviour);
    void Disable() override { diary.push_back("body rests"); }
    void OnDestroy() override { diary.push_back("body is gone"); }
};

struct Patient : MainController {
    TYPE_ALIAS(TestMainController);
    void OnAfterCreated() override { diary.push_back("comes for the first time"); }
    void OnAfterLoaded() override { diary.push_back("comes back"); }
    void FinishInitialization() override { PublishInitialized(*this); }
};

class LifeOfAnEntity : public CoreTest {
protected:
    LifeOfAnEntity() {
        static bool registered = (RegisterType<Fever>(), RegisterType<Nurse>(), RegisterType<Doctor>(),
                                  RegisterType<Patient>(), Register<Body>(), true);
        (void)registered;
        diary.clear();
        Shell::GetDimensionBroker = [this](DimensionName) -> MessageBroker& { return broker; };
        Author("PatientBody", R"({ "Body": {} })");
        Author("Patient", R"({ "is": "EntityBuilder", "components": [
            { "is": "TypeComponent", "alias": "TestMainController" },
            { "is": "InitializedComponent", "involveWorldObject": true, "mode": "Template",
              "initializedControllers": ["StaffController", "TherapistController"] },
            { "is": "TemplateComponent", "worldObject": "PatientBody" },
            { "is": "Fever", "degrees": 39.5 } ] })");
    }
    MessageBroker broker;
};

TEST_F(LifeOfAnEntity, FromItsBlueprintToItsEnd) {
    // A designer's blueprint makes it, and the hospital gives it a number.
    Ref<Entity> entity = general->CreateEntity(NameHash("Patient"));
    EXPECT_EQ(entity->Guid(), 10000);

    // It gets its controllers and its scene object, and announces itself.
    Weak<Patient> announced;
    Subscription ready = broker.Receive<Initialized<Patient>>().Subscribe([&](auto& message) { announced = message.inited; });
    Ref<Patient> patient = MainControllerOf<Patient>(*entity);
    patient->Initialize().Forget();
    EXPECT_EQ(announced, Weak(*patient));
    EXPECT_EQ(patient->WorldObject()->Name(), "PatientBody");
    EXPECT_EQ(&patient->WorldObject()->Get<Body>()->Entity(), entity.Get());
    EXPECT_THAT(diary, ElementsAre("nurse says hello", "comes for the first time"));

    // Whoever listens hears how it is, and of every change.
    std::vector<float> curve;
    Subscription watch = OnChanged<Fever>(*entity, true).Subscribe([&](auto& change) {
        curve.push_back(change.component->degrees);
    });
    entity->GetComponent<Fever>()->degrees = 38;
    PublishChanged(entity->GetComponent<Fever>(), *entity);
    EXPECT_THAT(curve, ElementsAre(39.5f, 38));

    // It is saved.
    std::string saved = BinarySerializerRuntime::GetBytes(*general);

    // It is taken apart: first all hear of it, then what is tied to it ends, then its parts leave by priority. Its
    // messages go last.
    diary.clear();
    AddToEntity(Loop::OnFocus().Subscribe([] { diary.push_back("too late"); }), *entity);
    Subscription end = OnPreDestroy(*entity).Subscribe([&](const PreDestroy& message) {
        EXPECT_EQ(message.destroyable, patient);
        EXPECT_TRUE(patient->WorldObject());
        diary.push_back("says goodbye");
    });
    EntityDisableUtility::DisableAndDestroy(*patient);
    patient->Disable();
    Loop::SetFocus(false);
    EXPECT_THAT(diary, ElementsAre("says goodbye", "body rests", "nurse leaves", "doctor leaves", "body is gone"));
    EXPECT_THAT(curve, ElementsAre(39.5f, 38, 36.6f));
    EXPECT_TRUE(general->GetAllEntities().empty());
    EXPECT_TRUE(general->Bindings()->presenters.empty());

    // It comes back from the save as it was, and knows that it has been here.
    diary.clear();
    general = BinarySerializerRuntime::LoadFromBytes<Dimension>(saved);
    EXPECT_EQ(BinarySerializerRuntime::GetBytes(*general), saved);
    Ref<Entity> again = general->GetEntityById(10000);
    MainControllerOf(*again)->Initialize().Forget();
    EXPECT_THAT(diary, ElementsAre("comes back"));
    EXPECT_EQ(again->GetComponent<Fever>()->degrees, 38);
    again->Disable();
}

}  // namespace
