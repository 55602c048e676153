/*
 * Follows an entity from its blueprint through initialization, saving, loading and its end, with
 * small controllers that write each step into a shared diary. Initialize brings in the controllers
 * and the scene object, then calls the hooks for a first visit or a return. Disable undoes this in
 * a fixed order, also when it comes in the middle of loading. The tests compare the whole diary,
 * so a step that is missing, doubled or out of order fails them. Diary and switches are static,
 * and the fixture resets them before a test begins.
 */
#include "core/core_test.h"
#include "core/ecs/ecf.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/main_controller.h"
#include "core/register_type.h"
#include "core/scene/scene_object_links.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"

using testing::ElementsAre;

namespace {

// These classes take numbers that no class of the game has.
std::vector<std::string> diary;

// The blueprint below sets 39.5 and the tests change it to 38, so the value tells whether it came
// from the default, the blueprint or a save.
struct Fever : Component {
    TYPE_ALIAS(TestComponent);
    SAVED(degrees);
    FIELDS(degrees);
    float degrees = 37;
};

// Two controllers of one priority.
struct Nurse : EntityController {
    TYPE_ALIAS(InAppsController);
    void OnAfterCreated() override {
        diary.push_back("nurse says hello");
        // Ends the entity from inside one of its own hooks, while others are still waiting for
        // their turn.
        if (sendsHome) Entity().Disable();
    }
    // A static switch, because the tests have no nurse in hand before her hook runs.
    static inline bool sendsHome = false;
    void Disable() override {
        // Changes a component on the way out and announces it, to show that listeners still hear
        // changes while controllers leave.
        Entity().GetComponent<Fever>()->degrees = 36.6f;
        PublishChanged(Entity().GetComponent<Fever>(), Entity());
        diary.push_back("nurse leaves");
    }
};
struct Doctor : EntityController {
    TYPE_ALIAS(RateAppController);
    // With a delay of 0 the whole initialization can end within the call to Initialize; a longer
    // one keeps it open, so that a test can step in.
    Task<> Initialize() override { return Delay(delay); }
    static inline double delay = 0;
    static inline bool slips = false;
    void Disable() override {
        diary.push_back("doctor leaves");
        // Thrown after the diary entry, so the test sees both that he left and that he failed.
        if (slips) throw Error("The doctor slipped.");
    }
};

// Tells being new to an entity from having been saved with it. The nurse has a hook for the first
// case alone, so she is silent after a load.
struct Cook : EntityController {
    TYPE_ALIAS(OffersController);
    void OnAfterCreated() override { diary.push_back("a cook is hired"); }
    void OnAfterLoaded() override { diary.push_back("the cook is back"); }
};

// Sits on the scene object, not in the list of controllers of the blueprint. Its two entries tell
// being disabled from being destroyed.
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
    Task<Weak<SceneObject>> CustomWorldObjectInit() override {
        // Takes a frame, so that the patient can be disabled before its body exists.
        co_await Frames(1);
        co_return Instantiate(Content::Get<Template>("PatientBody")->Root());
    }
    bool CustomWorldObjectDisabling(SceneObject& object) override {
        Destroy(object);
        return true;
    }
};

// Behaves as a patient but has an alias of its own, so an entity whose blueprint changed can be
// seen to get another main controller.
struct Guest : Patient {
    TYPE_ALIAS(ProjectController);
};

// Lends out bodies a frame late and destroys them when they are given back.
struct Morgue : IWorldObjectSource {
    Task<Weak<SceneObject>> GetWorldObjectAsync(InstantiationInfo at) override {
        co_await Frames(1);
        co_return Instantiate(Content::Get<Template>("PatientBody")->Root(), at);
    }
    void Release(SceneObject& object) override { Destroy(object); }
};

class LifeOfAnEntity : public CoreTest {
protected:
    LifeOfAnEntity() {
        // The classes are registered once per process, though the fixture is built for each test.
        static bool registered =
            (RegisterType<Fever>(), RegisterType<Nurse>(), RegisterType<Doctor>(), RegisterType<Cook>(),
             RegisterType<Patient>(), RegisterType<Guest>(), Register<Body>(), Register<Morgue>(), true);
        (void)registered;
        diary.clear();
        Doctor::delay = 0;
        Doctor::slips = Nurse::sendsHome = false;
        // Whatever dimension is asked for, messages go through the one broker that the tests
        // listen to.
        Shell::GetDimensionBroker = [this](DimensionName) -> MessageBroker& { return broker; };
        Author("PatientBody", R"({ "Body": {} })");
        Author("FarBody", R"({ "Body": {} })");  // no blueprint has loaded it
        Author("Patient", R"({ "is": "EntityBuilder", "components": [
            { "is": "TypeComponent", "alias": "TestMainController" },
            { "is": "InitializedComponent", "involveWorldObject": true, "mode": "Template",
              "initializedControllers": ["InAppsController", "RateAppController"] },
            { "is": "TemplateComponent", "worldObject": "PatientBody" },
            { "is": "Fever", "degrees": 39.5 } ] })");
    }
    // A patient that gets its body in another way.
    Ref<Patient> Admit(std::string_view mode, std::string_view component = "") {
        // Authors a child of the Patient blueprint whose InitializedComponent replaces the
        // inherited one: another mode, and the doctor without the nurse. The extra component is
        // pasted into a JSON list and must bring its own comma. The patient is returned before
        // Initialize, so a test can still inject a body or end it early.
        std::string name = fmt::format("PatientBy{}", mode);
        Author(name, fmt::format(R"({{ "is": "EntityBuilder", "ancestor": "Patient", "components": [ {}
            {{ "is": "InitializedComponent", "involveWorldObject": true, "mode": "{}",
               "initializedControllers": ["RateAppController"] }} ] }})",
                                 component, mode));
        return MainControllerOf<Patient>(*general->CreateEntity(NameHash(name)));
    }
    MessageBroker broker;
};

TEST_F(LifeOfAnEntity, FromItsBlueprintToItsEnd) {
    // A designer's blueprint makes it, and the hospital gives it a number.
    Ref<Entity> entity = general->CreateEntity(NameHash("Patient"));
    EXPECT_EQ(entity->Guid(), 10000);

    // It gets its controllers and its scene object, and announces itself.
    Weak<Patient> announced;
    // Subscribed before Initialize, because here everything ends within that call and a later
    // listener would miss the message.
    Subscription ready =
        broker.Receive<Initialized<Patient>>().Subscribe([&](auto& message) { announced = message.inited; });
    Ref<Patient> patient = MainControllerOf<Patient>(*entity);
    patient->Initialize().Forget();
    EXPECT_EQ(announced, Weak(*patient));
    EXPECT_EQ(patient->WorldObject()->Name(), "PatientBody");
    EXPECT_EQ(&patient->WorldObject()->Get<Body>()->Entity(), entity.Get());
    EXPECT_THAT(diary, ElementsAre("nurse says hello", "comes for the first time"));

    // Whoever listens hears how it is, and of every change.
    std::vector<float> curve;
    // The second argument asks for the present value too, so 39.5 arrives on subscribing and 38
    // with the change.
    Subscription watch =
        OnChanged<Fever>(*entity, true).Subscribe([&](auto& change) { curve.push_back(change.component->degrees); });
    entity->GetComponent<Fever>()->degrees = 38;
    PublishChanged(entity->GetComponent<Fever>(), *entity);
    EXPECT_THAT(curve, ElementsAre(39.5f, 38));

    // It is saved.
    std::string saved = BinarySerializerRuntime::GetBytes(*general);

    // It is taken apart: first all hear of it, then what is tied to it ends, then its parts leave by priority. Its
    // messages go last.
    diary.clear();
    // Tied to the entity, this subscription must end with it: the loss of focus further down
    // writes nothing.
    AddToEntity(Loop::OnFocus().Subscribe([] { diary.push_back("too late"); }), *entity);
    Subscription end = OnPreDestroy(*entity).Subscribe([&](const PreDestroy& message) {
        EXPECT_EQ(message.destroyable, patient);
        EXPECT_TRUE(patient->WorldObject());
        diary.push_back("says goodbye");
    });
    EntityDisableUtility::DisableAndDestroy(*patient);
    // A second end is allowed and adds nothing to the diary.
    patient->Disable();
    Loop::SetFocus(false);
    EXPECT_THAT(diary, ElementsAre("says goodbye", "body rests", "nurse leaves", "doctor leaves", "body is gone"));
    // The 36.6 is what the nurse published while leaving, so the stream outlived the controllers.
    EXPECT_THAT(curve, ElementsAre(39.5f, 38, 36.6f));
    EXPECT_TRUE(general->GetAllEntities().empty());
    // What is tied to an entity after its end is dropped, and the diary stays at five entries.
    AddToEntity(Loop::OnFocus().Subscribe([] { diary.push_back("too late"); }), *entity);
    Loop::SetFocus(true);
    EXPECT_EQ(diary.size(), 5u);
    EXPECT_THROW(OnChanged<Fever>(*entity), Error);
    EXPECT_TRUE(general->Bindings()->presenters.empty());

    // It comes back from the save as it was, and knows that it has been here.
    diary.clear();
    // The shell's function reads the member general when it is called, so it finds the loaded
    // dimension without being set again.
    general = BinarySerializerRuntime::LoadFromBytes<Dimension>(saved);
    EXPECT_EQ(BinarySerializerRuntime::GetBytes(*general), saved);
    Ref<Entity> again = general->GetEntityById(10000);
    MainControllerOf(*again)->Initialize().Forget();
    // The save was made after the first visit, so the hook for a return is called. The nurse
    // counts as created already and does not say hello again.
    EXPECT_THAT(diary, ElementsAre("comes back"));
    EXPECT_EQ(again->GetComponent<Fever>()->degrees, 38);
    again->Disable();
}

TEST_F(LifeOfAnEntity, ComesBackAsItsBlueprintSaysByThen) {
    Ref<Patient> patient = MainControllerOf<Patient>(*general->CreateEntity(NameHash("Patient")));
    patient->Initialize().Forget();
    patient->Entity().GetComponent<Fever>()->degrees = 38;
    std::string saved = BinarySerializerRuntime::GetBytes(*general);
    patient->Disable();

    // The old blueprint has to go, so that the saved entity has nothing but the new name to
    // follow.
    ForgetContent();
    Author("RenamedBlueprints", R"({ "is": "RenamedBlueprints", "names": { "Patient": ["Guest"] } })");
    Author("Guest", R"({ "is": "EntityBuilder", "components": [
        { "is": "TypeComponent", "alias": "ProjectController" },
        { "is": "InitializedComponent", "initializedControllers": ["InAppsController", "OffersController"] },
        { "is": "Fever", "degrees": 39.5 } ] })");
    // The first save knows no cook, so one is hired. The second round loads what the first one
    // saved, and there the cook is already known.
    for (std::string_view cook : {"a cook is hired", "the cook is back"}) {
        diary.clear();
        general = BinarySerializerRuntime::LoadFromBytes<Dimension>(saved);
        // Must come before the controllers are asked for: it makes the saved patient a guest,
        // still numbered 10000.
        general->FollowBlueprints();
        ASSERT_EQ(general->GetEntitiesByType(Guest::ClassAlias).size(), 1u);
        Ref<Guest> guest = MainControllerOf<Guest>(*general->GetEntityById(10000));
        guest->Initialize().Forget();
        EXPECT_THAT(diary, ElementsAre(cook, "comes back"));  // the nurse was there
        // The new blueprint does not list the doctor, so he is not brought back.
        EXPECT_FALSE(GetExistingController<Doctor>(guest->Entity()));
        // The saved 38 wins over the 39.5 of the new blueprint.
        EXPECT_EQ(guest->Entity().GetComponent<Fever>()->degrees, 38);
        saved = BinarySerializerRuntime::GetBytes(*general);
        guest->Disable();
    }
}

TEST_F(LifeOfAnEntity, DisabledWhileItsObjectLoadsItGivesItBackAndCallsNoHooks) {
    struct {
        std::string_view mode, component;
    } cases[] = {
        {"Custom", ""},
        {"Addressable", R"({ "is": "AddressableAssetComponent", "asset": "FarBody" },)"},
        {"WorldObjectSource", R"({ "is": "WorldObjectSourceComponent", "worldObjectSource": { "is": "Morgue" } },)"},
    };
    for (const auto& [mode, component] : cases) {
        for (bool early : {true, false}) {
            diary.clear();
            Ref<Patient> patient = Admit(mode, component);
            patient->Initialize().Forget();
            // Three frames are enough for the body to arrive in each of the modes.
            if (!early) RunFrames(3);
            EXPECT_EQ(SceneObject::Roots().size(), early ? 0u : 1u) << mode;
            patient->Disable();
            // Gives a body that is still on its way the time to arrive, so that it can be seen to
            // go again.
            RunFrames(3);
            EXPECT_TRUE(SceneObject::Roots().empty()) << mode;
            // Without "body rests": the body came too late to be tied to the entity and was just
            // destroyed. The hook of the patient is missing as well.
            if (early) EXPECT_THAT(diary, ElementsAre("doctor leaves", "body is gone")) << mode;
            else
                EXPECT_THAT(diary,
                            ElementsAre("comes for the first time", "body rests", "doctor leaves", "body is gone"));
        }
    }
}

TEST_F(LifeOfAnEntity, DisabledWhileItsControllersInitializeItCallsNoHooks) {
    Doctor::delay = 1;
    Ref<Patient> patient = Admit("Template");
    Task<> initializing = patient->Initialize();
    // Stops halfway through the doctor's second. The body is there by now, which is why it rests
    // before it goes.
    RunSeconds(0.5);
    patient->Disable();
    RunSeconds(1);
    // The task still runs to its end, so whoever waits for it does not hang.
    EXPECT_TRUE(initializing.Done());
    EXPECT_THAT(diary, ElementsAre("body rests", "doctor leaves", "body is gone"));
    // No hook was called, so the next start still counts as the first.
    EXPECT_TRUE(patient->FirstTimeInitialization());
}

TEST_F(LifeOfAnEntity, DisabledByOneOfItsHooksItCallsNoMoreAndAnErrorKeepsNobody) {
    Nurse::sendsHome = Doctor::slips = true;
    Ref<Entity> entity = general->CreateEntity(NameHash("Patient"));
    MainControllerOf(*entity)->Initialize().Forget();
    // The patient's own hook is missing, since the nurse ended the entity before its turn. The
    // doctor's error stops neither the destruction of the body nor the cleaning of the bindings.
    EXPECT_THAT(diary, ElementsAre("nurse says hello", "body rests", "nurse leaves", "doctor leaves", "body is gone"));
    EXPECT_TRUE(general->Bindings()->presenters.empty());
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("The doctor slipped.")));
}

TEST_F(LifeOfAnEntity, ThoseOfAnEarlierGameTakeNothingFromTheNext) {
    Ref<Patient> old = Admit("Template");
    Ref<Entity> oldEntity(old->Entity());
    // The old dimension stays alive in before, while the shell now answers with the new one.
    Ref<Dimension> before = std::exchange(general, Make<Dimension>(DimensionName::General));
    Ref<Patient> patient = Admit("Template");
    // Both dimensions count from 10000, so the number alone cannot tell the two patients apart.
    // Ending the old one must not take away the controllers of the new one.
    ASSERT_EQ(patient->Entity().Guid(), old->Entity().Guid());
    patient->Initialize().Forget();
    old->Disable();
    oldEntity->Disable();
    EXPECT_EQ(ExistingMainController(patient->Entity()), patient);
    EXPECT_EQ(general->GetAllEntities().size(), 1u);

    // The shell now has no dimension to offer, and ending an entity has to work without it.
    general = nullptr;  // the game was closed
    patient->Disable();
    patient->Entity().Disable();
}

TEST_F(LifeOfAnEntity, WhatComesAfterItsEndLastsNotToTheNextGame) {
    Ref<Patient> patient = Admit("Template");
    Ref<Entity> entity(patient->Entity());
    patient->Disable();
    // The entity has ended, so this is dropped at once and not kept for the main controller it
    // gets below.
    AddToEntity(Loop::OnFocus().Subscribe([] { diary.push_back("too late"); }), *entity);
    Loop::SetFocus(false);
    EXPECT_THAT(diary, ElementsAre());

    // A new main controller starts another life for the same entity, and from here on
    // subscriptions are kept again.
    MainControllerOf(*entity);  // its center is loaded again
    AddToEntity(Loop::OnFocus().Subscribe([] { diary.push_back("in time"); }), *entity);
    Loop::SetFocus(true);
    EXPECT_THAT(diary, ElementsAre("in time"));
    entity->Disable();
}

TEST_F(LifeOfAnEntity, AMainControllerThatFailsAtItsEndIsGoneAllTheSame) {
    struct Clumsy : Patient {
        // Throws without calling the inherited Disable, so what is cleaned up afterwards cannot
        // depend on it.
        void Disable() override { throw Error("It fell."); }
    };
    // The class is not registered, so it is made, given its entity and linked by hand.
    Ref<Patient> patient = Make<Clumsy>();
    patient->SetEntity(general->CreateEntity(NameHash("Patient")));
    LinkMainController(patient);
    patient->Initialize().Forget();
    patient->Entity().Disable();
    EXPECT_TRUE(general->Bindings()->presenters.empty());
    EXPECT_TRUE(SceneObject::Roots().empty());
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("It fell.")));
}

TEST_F(LifeOfAnEntity, AnObjectOfTheSceneOutlivesIt) {
    Weak<SceneObject> body = Instantiate(Content::Get<Template>("PatientBody")->Root());
    // Two rounds, because the second patient can take the body only if the first one really let go
    // of it.
    for (int i = 0; i < 2; i++) {
        Ref<Patient> patient = Admit("Template");
        // Given before Initialize, the body of the scene is used instead of a new one from the
        // template.
        patient->InjectWorldObject(*body);
        patient->Initialize().Forget();
        EXPECT_EQ(body->Get<SceneObjectId>()->eId, patient->Entity().EntityId());
        EXPECT_EQ(GetExistingController<Body>(patient->Entity())->WorldObject(), body);
        patient->Disable();
        // The id is emptied but the object stays: an entity does not destroy a body that it was
        // given.
        EXPECT_EQ(body->Get<SceneObjectId>()->eId, EntityId());
    }
    EXPECT_TRUE(body);
}

TEST_F(LifeOfAnEntity, WhatIsThereAlreadyStays) {
    Ref<Patient> patient = Admit("Template");
    Entity& entity = patient->Entity();
    patient->Initialize().Forget();
    Weak<SceneObject> body = patient->WorldObject(), other = SceneObject::New("other");

    EXPECT_FALSE(LinkMainController(patient));
    EXPECT_FALSE(LinkController(GetExistingController<Doctor>(entity)));
    EXPECT_FALSE(LinkWorldObject(entity, *other));
    // One error for each of the three refused links, none of which changes what was there.
    EXPECT_EQ(TakeErrors().size(), 3u);
    EXPECT_EQ(patient->WorldObject(), body);
    // The refused object carries no id, so it cannot be taken for the body of this entity.
    EXPECT_FALSE(other->Get<SceneObjectId>());

    struct Surgeon : Doctor {};
    Ref<Surgeon> surgeon = Make<Surgeon>();
    surgeon->SetEntity(Ref(entity));
    EXPECT_TRUE(LinkController(surgeon));  // a class of its own
    // Doctor, surgeon and body: a derived class does not count as a duplicate of its base, and
    // behaviours are counted too.
    EXPECT_EQ(GetAllControllersExceptMain(entity).size(), 3u);
}

TEST_F(LifeOfAnEntity, ATypeHasOneEntityOrIsMadeOne) {
    // There is no entity of this type yet, so one is made. The next call finds it and returns the
    // same controller.
    Ref<Patient> patient = ECF::CreateWithExistingOrNewEntity<Patient>();
    EXPECT_EQ(ECF::CreateWithExistingOrNewEntity<Patient>(general), patient);
    ECF::CreateWithNewEntity<Patient>();
    // With two entities of the type the choice would be arbitrary, so it throws and makes no
    // third.
    EXPECT_THROW(ECF::CreateWithExistingOrNewEntity<Patient>(), Error);
    EXPECT_EQ(general->Bindings()->GetAllMainControllers().size(), 2u);
}

}  // namespace
