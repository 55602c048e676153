#pragma once
#include <optional>

#include "agents/booking.h"
#include "engine/world/animator.h"
#include "ui/visual_effect.h"
#include "world/equipment.h"
#include "world/movement.h"

class InteractionInfo;
class SoundInstance;

// Hears what becomes of the people at a spot.
class IInteractionHandler {
public:
    virtual void OnStarted(IAgent&, InteractionInfo&) {}
    virtual void OnCompleted(IAgent&, InteractionInfo&) {}
    virtual void OnInterrupted(IAgent&, InteractionInfo&) {}

protected:
    ~IInteractionHandler() = default;
};

// A place at a bed, a table or a machine where one person does something. It sits on the point where people walk to;
// its owner names it in a field of its own.
//   { "name": "Approach0", "position": [0, 0, 2], "InteractionInfo": { "warp": "/../Warp0", "agentState": "Sleep" } }
class InteractionInfo : public Behaviour {
public:
    MoveMode moveMode{};
    Weak<SceneObject> warp;  // where he is put after the walk: onto the chair, facing the table. None: he stays
    std::string agentState = "Idle";  // his movement there; "" for none
    bool randomizeAnimationTime = false;
    Weak<Animator> targetAnimator;  // of the object, which moves along
    std::string targetState = "Action";
    ItemSources items;  // in his hands meanwhile
    std::string sound;  // as long as he is at it; it fades when he leaves
    FIELDS(moveMode, warp, agentState, randomizeAnimationTime, targetAnimator, targetState, items, sound);

    int Index = 0, Context = 0;  // for its owner: the number of a seat, what is eaten there
    vec3 ApproachPoint() const { return Owner().World().position; }
    Pose WarpPoint() const { return warp ? warp->World() : Owner().World(); }

    // Taken while somebody holds the booking, see `agents/booking.h`. `Build` below takes a spot for its visitor by
    // itself.
    bool IsOccupied() const { return booking && !booking->IsOver(); }
    Ref<Booking> Occupy(std::function<void()> whenFree = {});  // throws when it is taken
    void ForceFree();                                          // whoever held it has no claim any more

    void AddHandler(Weak<IInteractionHandler> handler);  // once each
    void RemoveHandler(Weak<IInteractionHandler> handler);
    void SetMachine(Weak<Animator> machine);  // a better one goes on as the last one did
    void Tell(IAgent& agent, void (IInteractionHandler::*what)(IAgent&, InteractionInfo&));

    // Of the present visit
    float seconds = 0;                         // that it lasts; 0: nobody knows
    std::vector<Shown<VisualEffect>> effects;  // that show how far it is; stopped when it is interrupted
    Weak<IAgent> visitor;                      // who is at it now, after his walk

private:
    friend class CompositeInteractionState;
    void Rest();
    void StopWork();
    int visits = 0;  // the last one has the sound, the machine and the effects
    Ref<SoundInstance> sounding;
    Ref<Booking> moving;  // the machine
    Weak<Booking> booking;
    std::vector<Weak<IInteractionHandler>> handlers;
};

// Turns a spot into one step that is the whole visit: walk there, take the place, pick up the tools, work, put them
// away.
//   InteractionBuilder(spot).Build(agent, 5)
//   InteractionBuilder(spot).MoveAndWarpOnly().Build(patient)
//
// The spot is taken for him from `Build` on, and free again when the step is over, cancelled or dropped. Where
// something else holds it, such as a task that keeps the bed for longer, say `NoOccupation`.
class InteractionBuilder {
public:
    explicit InteractionBuilder(InteractionInfo& spot);

    InteractionBuilder& MoveAndWarpOnly();              // he stays there in his movement; nobody is told
    InteractionBuilder& WaitAndOnwards(float seconds);  // he is there already
    InteractionBuilder& WaitForever();                  // until somebody cancels it
    InteractionBuilder& SetAgentAnimation(int32_t state);
    InteractionBuilder& NoAgentAnimation() { return SetAgentAnimation(0); }
    InteractionBuilder& NoOccupation();
    InteractionBuilder& NoEquip();
    InteractionBuilder& NoTargetAnimation();

    Ref<IStackState> Build(IAgent& agent) const;           // lasts a second, unless said above
    Ref<IStackState> Build(IAgent& agent, float seconds);  // game seconds: a faster game waits shorter

private:
    friend class CompositeInteractionState;
    struct Plan {
        Weak<InteractionInfo> spot;
        bool move = true, occupy = true, equip = true, wait = true, animateTarget = true, tellHandlers = true;
        std::optional<float> seconds = 1;  // none: without an end
        int32_t agentState = 0;
    };
    Plan plan;
};

// Something that people use. Ask for a free place first. -1 stands for any place, and for as long as it takes.
class IInteractable {
public:
    virtual bool IsInteractionAvailable(int index = -1) const = 0;
    virtual Ref<IStackState> Interact(IAgent& agent, float seconds = -1, int index = -1) = 0;
    virtual void ForceFree(int index = -1) = 0;

protected:
    ~IInteractable() = default;
};
