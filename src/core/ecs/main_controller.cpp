/*
 * Takes an entity from its blueprint's settings to running controllers with a scene object, and
 * back again. SetEntity comes first, as the other steps read the component it fetches. Initialize
 * then waits for the object and for the controllers, and Disable may cut in at either wait; they
 * meet in `isDisabling`. The mode that chose how the object was obtained also decides in
 * ProceedWorldObjectDisabling how it is given back.
 */
#include "core/ecs/main_controller.h"

#include "core/ecs/entity_disable_utility.h"
#include "core/ecs/entity_streams.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"

using Mode = WorldObjectInitializationMode;

void MainController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    to->SetInPlay(true);
    initializedComponent = to->GetOrAddComponent<InitializedComponent>();
    authored = to->GetStaticComponent<InitializedComponent>();
    // The blueprint's settings win over saved ones at every start. Its controller list isn't
    // copied here, since Initialize has yet to compare the two.
    if (!authored) return;
    initializedComponent->involveWorldObject = authored->involveWorldObject;
    initializedComponent->mode = authored->mode;
}

Task<> MainController::Initialize() {
    std::vector<::TypeAlias> known = initializedComponent->initializedControllers;
    std::vector<::TypeAlias> wanted = authored ? authored->initializedControllers : known;
    for (::TypeAlias alias : wanted) GetOrCreateController(Entity(), alias);

    if (initializedComponent->involveWorldObject) {
        Weak<SceneObject> object = co_await GetWorldObject();
        // Disable has already run and found no such object, so one that arrives late is given back
        // here instead of being taken.
        if (object && isDisabling) ProceedWorldObjectDisabling(*object);
        else if (object) TakeWorldObject(*object);
    }
    if (isDisabling) co_return;

    PrimeInitialization();
    // Gathered after the object is taken, so that the behaviours linked in TakeWorldObject can
    // take part.
    std::vector<Ref<IEntityController>> controllers = GetAllControllersExceptMain(Entity());
    std::vector<Task<>> initializing;
    for (const Ref<IEntityController>& controller : controllers) initializing.push_back(controller->Initialize());
    try {
        co_await All(std::move(initializing));
    } catch (const Cancelled&) {
        // Cancellation is an expected end only while disabling; otherwise the caller has to learn
        // of it.
        if (!isDisabling) throw;
    }
    if (isDisabling) co_return;

    for (const Ref<IEntityController>& controller : controllers) {
        ::TypeAlias alias = controller->TypeAlias();
        // If the save lists A and the blueprint lists A and B, a loaded entity gives A
        // OnAfterLoaded and B OnAfterCreated.
        bool cameLater = std::ranges::count(wanted, alias) && !std::ranges::count(known, alias);
        if (FirstTimeInitialization() || cameLater) controller->OnAfterCreated();
        else controller->OnAfterLoaded();
        if (isDisabling) co_return;
    }
    if (FirstTimeInitialization()) OnAfterCreated();
    else OnAfterLoaded();
    // Written after the hooks, which still ask FirstTimeInitialization. An entity disabled before
    // this point keeps its old list and flag.
    initializedComponent->initializedControllers = std::move(wanted);
    initializedComponent->firstTimeInitialization = false;
    FinishInitialization();
}

Task<Weak<SceneObject>> MainController::GetWorldObject() {
    switch (initializedComponent->mode) {
        case Mode::Custom: co_return co_await CustomWorldObjectInit();
        case Mode::LinkToExistingSceneObject: LinkToExistingSceneObject(Entity()); co_return WorldObject();
        case Mode::Injected: co_return WorldObject();
        case Mode::Template:
            co_return Instantiate(Entity().GetComponent<TemplateComponent>()->worldObject->Root(), InstantiationInfo());
        case Mode::Addressable: {
            Ref<Loading> loading = Content::Load(Entity().GetComponent<AddressableAssetComponent>()->asset);
            co_await loading->Wait();
            co_return Instantiate(loading->Result<Template>()->Root(), InstantiationInfo());
        }
        case Mode::WorldObjectSource: {
            auto source = Entity().GetComponent<WorldObjectSourceComponent>()->worldObjectSource;
            ::InstantiationInfo at = InstantiationInfo();
            co_return co_await source->GetWorldObjectAsync(std::move(at));
        }
    }
    throw Error("{} knows no way {} to a scene object.", Entity().ToString(), initializedComponent->mode);
}

Task<Weak<SceneObject>> MainController::CustomWorldObjectInit() { co_return nullptr; }

void MainController::TakeWorldObject(SceneObject& object) {
    if (WorldObject().Get() != &object) LinkWorldObject(Entity(), object);
    for (const Weak<EntityBehaviour>& behaviour : object.All<EntityBehaviour>()) {
        behaviour->SetEntity(Ref(Entity()));
        LinkController(Ref<IEntityController>(behaviour.Get()));
    }
}

// Needs SetEntity before it, which fetches the component and would replace both settings with the
// blueprint's.
void MainController::InjectWorldObject(SceneObject& object) {
    initializedComponent->involveWorldObject = true;
    initializedComponent->mode = Mode::Injected;
    LinkWorldObject(Entity(), object);
}

void MainController::Disable() {
    if (std::exchange(isDisabling, true)) return;
    // Unlinking may drop the last other reference, and this object has to last until the method
    // returns.
    Ref<MainController> alive(this);
    auto guard = [](auto step) { Guard("disabling a controller", std::source_location::current(), step); };
    guard([&] { DisableSendMessages(); });
    EntityDisableUtility::DisableControllersExceptMain(Entity());
    guard([&] { DisableWorldObject(); });
    UnlinkMainController(Entity());
}

void MainController::DisableSendMessages() { PublishPreDestroy(Entity(), Ref(this)); }

void MainController::DisableWorldObject() {
    Weak<SceneObject> object = WorldObject();
    if (!object) return;
    // Unlinked first, so that the entity no longer points at an object being destroyed or
    // released.
    UnlinkWorldObject(Entity());
    ProceedWorldObjectDisabling(*object);
}

void MainController::ProceedWorldObjectDisabling(SceneObject& object) {
    // Here the object is destroyed unless the override answers true. In mode `Custom` below the
    // answer is ignored, so the override has to remove the object itself.
    if (!initializedComponent->involveWorldObject) {
        if (!CustomWorldObjectDisabling(object)) Destroy(object);
        return;
    }
    switch (initializedComponent->mode) {
        case Mode::Custom: CustomWorldObjectDisabling(object); break;
        case Mode::Template:
        case Mode::Addressable: Destroy(object); break;
        case Mode::WorldObjectSource:
            Entity().GetComponent<WorldObjectSourceComponent>()->worldObjectSource->Release(object);
            break;
        case Mode::LinkToExistingSceneObject:
        case Mode::Injected: break;
    }
}
