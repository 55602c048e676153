/*
 * Carries out a visit to a spot as an inner sequence: walk, begin, wait, put away. The spot is
 * booked when the state is built, and the booking is given back when the sequence ends in whatever
 * way. Each visit that waits draws a number from the spot, and it may clean up the spot's sound,
 * machine and effects only while that number is the latest, so somebody displaced cannot silence
 * his successor. Handlers are told along the way, and the builder at the end merely fills in the
 * plan that the state follows.
 */
#include "world/interaction.h"

#include "agents/agent.h"
#include "app/time/time_scale.h"
#include "core/state_machines/waiting_states.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/sound/sounds.h"
#include "world/animation_commands.h"

namespace {
constexpr float resetFade = 0.2f;
constexpr float exactly = 0.1f;  // units from the spot
}  // namespace

// ---- a spot

// Moves a machine as long as anybody holds such a booking: four may sit around one fire.
static Ref<Booking> Move(Weak<Animator> machine, int32_t state) {
    static std::vector<Weak<Animator>> moved;  // once for each of them
    moved.push_back(machine);
    AnimationCommandBuffer::PlayState(machine, state);
    return Make<Booking>([machine] {
        moved.erase(std::ranges::find(moved, machine));
        if (!std::ranges::count(moved, machine))
            AnimationCommandBuffer::PlayState(machine, AnimHashes::Idle, {.fadeTime = resetFade});
    });
}

// The spot keeps only a weak reference, so the caller must hold on to the result for as long as he
// wants the place.
Ref<Booking> InteractionInfo::Occupy(std::function<void()> whenFree) {
    if (IsOccupied())
        throw Error("{} of {} is taken. Ask IsOccupied() first.", Owner().Name(), Owner().Parent()->Name());
    auto taken = Make<Booking>([spot = Weak(this), whenFree = std::move(whenFree)] {
        if (spot && whenFree) whenFree();
    });
    booking = taken;
    return taken;
}

void InteractionInfo::ForceFree() {
    // The local Ref keeps the booking alive while its callback runs.
    if (Ref<Booking> taken(booking.Get()); taken) taken->GiveBack();
}

void InteractionInfo::Rest() {
    visitor = nullptr;
    moving = nullptr;
    if (Ref<SoundInstance> last = std::exchange(sounding, nullptr)) last->Stop(true);
}

void InteractionInfo::StopWork() {
    Rest();
    for (const Shown<VisualEffect>& effect : std::exchange(effects, {}))
        if (effect) effect->Stop();
}

void InteractionInfo::AddHandler(Weak<IInteractionHandler> handler) {
    if (std::ranges::find(handlers, handler) == handlers.end()) handlers.push_back(handler);
}

void InteractionInfo::RemoveHandler(Weak<IInteractionHandler> handler) { std::erase(handlers, handler); }

void InteractionInfo::SetMachine(Weak<Animator> machine) {
    targetAnimator = machine;
    // The new booking is made before the old one is dropped. If the same machine is set again, its
    // count goes from 1 to 2 and back to 1, and Idle is not played.
    if (moving) moving = Move(machine, NameHash(targetState));
}

void InteractionInfo::Tell(IAgent& agent, void (IInteractionHandler::*what)(IAgent&, InteractionInfo&)) {
    // A handler may drop the spot or change the list of handlers while it is told, so both the
    // spot and a copy of the list are held until the end.
    Ref<InteractionInfo> alive(this);
    for (const Weak<IInteractionHandler>& handler : std::vector(handlers))
        if (handler) ((*handler).*what)(agent, *this);
}

// ---- a visit

class CompositeInteractionState : public InterruptibleState {
public:
    CompositeInteractionState(InteractionBuilder::Plan plan, IAgent& agent) : plan(std::move(plan)), agent(agent) {
        // A taken spot does not throw here: `place` stays empty, and the step fails when its turn
        // comes.
        if (InteractionInfo& spot = *this->plan.spot; this->plan.occupy && !spot.IsOccupied()) place = spot.Occupy();
    }
    ~CompositeInteractionState() override {
        // Dropped in the middle of work, the visit still quiets the spot, but tells no handlers.
        if (IsAtWork()) plan.spot->Rest();
    }

private:
    void PerformState() override;
    void Cancel() override;
    void InterruptAndComplete() override { Cancel(); }

    SequenceSSM::States Steps();
    void Begin();
    void PutAway();
    void Reset();
    // If the first visitor has 1 and is forced out, the next one raises `visits` to 2; the first
    // then no longer matches and leaves the spot alone. A visit of 0 means that work has not begun
    // or is over.
    bool IsAtWork() const { return visit && plan.spot && plan.spot->visits == visit; }

    InteractionBuilder::Plan plan;
    Weak<IAgent> agent;
    Ref<Booking> place;
    Ref<SequenceSSM> ssm;
    int visit = 0;  // among those of the spot, while he works; another may have come who has nothing to do with him
};

void CompositeInteractionState::PerformState() {
    // The booking may have been ended by ForceFree between building the step and its turn.
    if (!plan.spot || (plan.occupy && (!place || place->IsOver()))) {
        Log::Warning("{} finds his place taken or gone.", agent->Transform().Name());
        return Fail();
    }
    ssm = SequenceSSM::Create(Steps(), {this, [this](SequenceSSM& machine) {
                                            // Cleaning up comes before the place is given back, so
                                            // whoever is called by `whenFree` finds the spot at
                                            // rest.
                                            if (machine.IsFailed()) Reset();
                                            if (place) place->GiveBack();
                                            // Giving back the place runs foreign code, which may
                                            // have finished the outer machine; then there is
                                            // nobody left to report to.
                                            if (!stateMachine || stateMachine->IsFinished()) return;
                                            machine.IsFailed() ? Fail() : Complete();
                                        }});
    ssm->Start();
}

SequenceSSM::States CompositeInteractionState::Steps() {
    SequenceSSM::States steps;
    if (plan.move)
        steps.push_back(Make<MoveState>(*agent, plan.spot->ApproachPoint(),
                                        MoveState::Options{.mode = plan.spot->moveMode, .arriveDistance = exactly}));
    steps.push_back(Make<ActionState>([this] { Begin(); }));
    if (plan.wait) {
        // Ten game seconds at a scale of 2 make a wait of 5. The scale is read once, when the
        // visit starts.
        if (plan.seconds) steps.push_back(Make<WaitState>(*plan.seconds / TimeScale::Scale));
        else steps.push_back(Make<WaitForCancellationState>());
        // Only a visit that waits puts things away; without a wait he keeps the pose he was given.
        steps.push_back(Make<ActionState>([this] { PutAway(); }));
    }
    return steps;
}

void CompositeInteractionState::Begin() {
    InteractionInfo& spot = *plan.spot;
    if (plan.wait) {
        spot.StopWork();  // of somebody whose place was freed by force
        // From here on the number of any earlier visit is out of date.
        visit = ++spot.visits;
    }
    // Set before the handlers are told, so they can read how long the visit lasts; an endless one
    // gives 0.
    spot.seconds = plan.wait ? plan.seconds.value_or(0) : 0;
    // Only somebody who walked here is moved onto the warp point; with WaitAndOnwards he stays
    // where he is.
    if (plan.move && spot.warp) agent->MovementBehaviour().PutAt(spot.WarpPoint());
    if (plan.equip)
        for (const Ref<WorldObjectSource>& item : spot.items) agent->EquipmentController()->Equip(item);
    if (plan.tellHandlers) {
        spot.visitor = agent;
        spot.Tell(*agent, &IInteractionHandler::OnStarted);
    }
    if (plan.wait && !spot.sound.empty()) {
        spot.sounding = Sounds::Make(spot.sound);
        spot.sounding->ComeFrom(spot.Owner());
        spot.sounding->Start();
    }
    AnimationStart start{.randomizeTime = spot.randomizeAnimationTime};
    if (plan.agentState) AnimationCommandBuffer::PlayState(agent->Animator(), plan.agentState, start);
    if (plan.animateTarget) spot.moving = Move(spot.targetAnimator, NameHash(spot.targetState));
}

void CompositeInteractionState::PutAway() {
    // Must be asked before `visit` is cleared, since 0 never counts as being at work. Clearing it
    // also keeps the destructor from quieting the spot a second time.
    bool wasAtWork = IsAtWork();
    visit = 0;
    if (plan.equip) agent->EquipmentController()->DisarmAndReleaseAll();
    if (plan.agentState)
        AnimationCommandBuffer::PlayState(agent->Animator(), AnimHashes::Idle, {.randomizeTime = true});
    // The agent has been put in order by now, which works even when the spot is gone.
    if (!plan.spot) return;
    if (wasAtWork) {
        plan.spot->effects.clear();  // they end by themselves
        plan.spot->Rest();
    }
    if (plan.tellHandlers) plan.spot->Tell(*agent, &IInteractionHandler::OnCompleted);
}

void CompositeInteractionState::Reset() {
    // If he was still walking, `visit` is 0 and whatever goes on at the spot is left as it is.
    if (IsAtWork()) plan.spot->StopWork();
    visit = 0;
    if (agent) {
        agent->MovementBehaviour().InterruptMovement();
        if (plan.equip) agent->EquipmentController()->DisarmAndReleaseAll();
        AnimationCommandBuffer::PlayState(agent->Animator(), AnimHashes::Idle,
                                          {true, plan.animateTarget ? resetFade : -1});
    }
    if (!plan.spot) return;
    if (agent) plan.spot->Tell(*agent, &IInteractionHandler::OnInterrupted);
}

void CompositeInteractionState::Cancel() {
    // Before the start there is no inner sequence and nothing to undo, so failing is enough.
    if (ssm) ssm->Cancel();
    else Fail();
}

// ---- the plan of one

InteractionBuilder::InteractionBuilder(InteractionInfo& spot) {
    // An empty name becomes 0, which Begin and PutAway take as no animation.
    plan = {.spot = spot, .agentState = spot.agentState.empty() ? 0 : NameHash(spot.agentState)};
}

InteractionBuilder& InteractionBuilder::MoveAndWarpOnly() {
    plan.equip = plan.wait = plan.animateTarget = plan.tellHandlers = false;
    return *this;
}

InteractionBuilder& InteractionBuilder::WaitAndOnwards(float seconds) {
    plan.move = false;
    // Zero or less keeps the duration already planned: one second by default, or none after
    // WaitForever.
    if (seconds > 0) plan.seconds = seconds;
    return *this;
}

InteractionBuilder& InteractionBuilder::WaitForever() {
    plan.wait = true;
    plan.seconds.reset();
    return *this;
}

InteractionBuilder& InteractionBuilder::SetAgentAnimation(int32_t state) {
    plan.agentState = state;
    return *this;
}

InteractionBuilder& InteractionBuilder::NoOccupation() {
    plan.occupy = false;
    return *this;
}

InteractionBuilder& InteractionBuilder::NoEquip() {
    plan.equip = false;
    return *this;
}

InteractionBuilder& InteractionBuilder::NoTargetAnimation() {
    plan.animateTarget = false;
    return *this;
}

// The plan is copied, so the builder can be used again; each state tries to book the spot for
// itself.
Ref<IStackState> InteractionBuilder::Build(IAgent& agent) const { return Make<CompositeInteractionState>(plan, agent); }

// This changes the builder as well: waiting is switched on again even after MoveAndWarpOnly, and a
// later Build without seconds uses the same duration.
Ref<IStackState> InteractionBuilder::Build(IAgent& agent, float seconds) {
    plan.wait = true;
    if (seconds > 0) plan.seconds = seconds;
    return Build(agent);
}
