/*
 * Makes junk appear again and again at the spots of a room and clears it away once a janitor has
 * cleaned. A controller waits until its room is built outside the tutorial, then starts its spots.
 * Each spot goes round in a circle: a timer runs out, a random model fills the slot, the janitors'
 * guild gets a request, and the finished cleaning sets the timer anew. While the junk lies there,
 * a second timer keeps applying the hygiene effect to the patients in the room.
 */
#include "modules/junk.h"

#include "agents/janitors.h"
#include "app/game.h"
#include "app/time/time_system.h"
#include "core/util/collections.h"
#include "engine/flow/task.h"
#include "modules/progress_effect.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial.h"
#include "world/center_controller.h"
#include "world/center_time.h"

static Ref<MaintenanceController> Maintenance() { return Game::CurrentCenter->GetModule<MaintenanceController>(); }

// ---- a room's

Task<> JunkController::Initialize() {
    Weak<ModuleController> room = MainControllerOf<ModuleController>(Entity());
    auto isNews = [](auto) { return Unit(); };
    // News from either stream only prompts a look at both present values, so it doesn't matter
    // whether the building or the tutorial ends first. Take(1) keeps a later change from adding
    // the handlers a second time.
    untilBuilt = Merge<Unit>({room->State().Map(isNews), Tutorial::TutorialMode.Map(isNews)})
                     .Filter([room](Unit) { return room->IsBuilt() && !Tutorial::TutorialMode.Value(); })
                     .Take(1)
                     .Subscribe([this, room] {
                         if (!Maintenance()) return;  // nobody cleans here
                         for (const Weak<JunkBehavior>& junk : junks) junk->OnBuilt(*room);
                     });
    return EntityBehaviour::Initialize();
}

void JunkController::Disable() {
    untilBuilt.End();
    for (const Weak<JunkBehavior>& junk : junks)
        if (junk) junk->OnPreDisable();
}

// ---- a spot's

void JunkBehavior::OnBuilt(ModuleController& room) {
    module = room;
    info->AddHandler(*this);
    // The first wait starts from 1 and not from minCooldownSeconds: with the default settings it
    // lasts 1 to 500 seconds, later ones 300 to 500.
    WaitForNext(Chance().Float(1, Maintenance()->JunkSettings().maxCooldownSeconds));
}

void JunkBehavior::OnPreDisable() {
    StopWaiting();
    effectTimer.End();
    junk.Clear();
}

void JunkBehavior::StopWaiting() {
    if (spawnTimer) spawnTimer->Cancel();
}

void JunkBehavior::WaitForNext(float seconds) {
    // One timer for a spot: an older one left running would spawn as well.
    StopWaiting();
    spawnTimer = Game::TimeSystem->AddTimer(seconds, [this](ITimer&) { Spawn().Forget(); });
}

Task<> JunkBehavior::Spawn() {
    Weak<SceneObject> model = co_await junk.Fill(RandomElement(sources), Owner());
    // Nothing came, or the slot was cleared during the loading: then neither the effect nor a
    // request for a janitor may begin.
    if (!model) co_return;
    model->SetRotation(glm::angleAxis(glm::radians(Chance().Float(0, 360)), vec3(0, 1, 0)));
    ScheduleEffect();
    Maintenance()->JanitorsGuild()->Request(*this);
}

void JunkBehavior::ScheduleEffect() {
    const JunkSettings& settings = Maintenance()->JunkSettings();
    effectTimer = Subscription(Game::CurrentCenter->CenterTimeController()->ScheduleOnceAfterTime(
        Seconds(60 * settings.effectIntervalMinutes), [this, &settings](auto&) {
            Game::CurrentCenter->PatientsFellowship()->ApplyEffectsInModule(*module,
                                                                            {{Stat::Hygiene, settings.hygieneEffect}});
            // The schedule fires once, so it has to be renewed each time, until effectTimer is
            // ended.
            ScheduleEffect();
        }));
}

SequenceSSM::States JunkBehavior::StatesFor(IAgent& janitor) {
    return {InteractionBuilder(*info).Build(janitor, Maintenance()->CleaningTime()),
            Make<ActionState>([this] { OnCleaningCompleted(); })};
}

void JunkBehavior::OnStarted(IAgent& janitor, InteractionInfo& spot) { ShowProgress(janitor, spot); }

void JunkBehavior::OnCleaningCompleted() {
    // IsOpen asks the slot for its model, so this closes the job before anybody hears the message.
    junk.Clear();
    effectTimer.End();
    Game::MessageBroker.Publish(JunkCleanedMessage{});
    const JunkSettings& settings = Maintenance()->JunkSettings();
    WaitForNext(Chance().Float(settings.minCooldownSeconds, settings.maxCooldownSeconds));
}
