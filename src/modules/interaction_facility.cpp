/*
 * Lets agents use the places of a piece of equipment and shows what comes of it. Interact picks a
 * place and builds the visit, whose start, completion and interruption come back through the
 * handlers registered on that place. The equipment itself deals with indicators and needs, while
 * an InteractionTier, made anew for each loaded model, passes starts and ends on to the particles,
 * tweens and objects that show the visit. Those handlers keep a list of visitors, so their effects
 * end with the last one.
 */
#include "modules/interaction_facility.h"

#include "agents/agent.h"
#include "core/util/collections.h"
#include "engine/base/error.h"
#include "engine/canvas/particles.h"
#include "modules/progress_effect.h"
#include "patients/patient.h"
#include "ui/tween_elements.h"

namespace {
constexpr float shortestVisit = 0.2f;
}

void InteractionFacilityBehaviour::OnAwake() {
    // Places assigned beforehand take precedence; only an empty list is filled, and only from
    // direct children.
    if (interactionInfos.empty())
        for (const Ref<SceneObject>& child : Owner().Children())
            if (Weak<InteractionInfo> spot = child->Get<InteractionInfo>()) interactionInfos.push_back(spot);
    for (size_t i = 0; i < interactionInfos.size(); i++) {
        // Equal to the position in the list, so an index means the same place in Interact, in
        // IsInteractionAvailable and in ForceFree.
        interactionInfos[i]->Index = int(i);
        interactionInfos[i]->AddHandler(this);
    }
}

bool InteractionFacilityBehaviour::IsInteractionAvailable(int index) const {
    // An index past the end is answered with false, whereas a negative one asks for any free
    // place.
    if (index >= 0) return size_t(index) < interactionInfos.size() && !interactionInfos[index]->IsOccupied();
    return std::ranges::any_of(interactionInfos, [](const auto& spot) { return !spot->IsOccupied(); });
}

InteractionInfo& InteractionFacilityBehaviour::Choose(IAgent& agent, int index) {
    // A given index isn't tested for being occupied, and one past the end makes at() throw.
    // Without an index, a random free place is taken.
    Weak<InteractionInfo> spot = index >= 0
                                     ? interactionInfos.at(index)
                                     : RandomElement(interactionInfos, [](auto& one) { return !one->IsOccupied(); });
    if (!spot) throw Error("{} has no free place. Ask IsInteractionAvailable() first.", Owner().Name());
    agent.lastInteraction = *this;
    return *spot;
}

Ref<IStackState> InteractionFacilityBehaviour::Interact(IAgent& agent, float seconds, int index) {
    if (seconds <= 0) seconds = CurrentTierInfo().time;
    // Anything under 0.2 becomes a full second: 0.1 turns into 1, while 0.5 stays. This also
    // covers a tier whose own time is 0.
    return InteractionBuilder(Choose(agent, index)).Build(agent, seconds < shortestVisit ? 1 : seconds);
}

void InteractionFacilityBehaviour::ForceFree(int index) {
    for (const Weak<InteractionInfo>& spot : interactionInfos)
        if (index < 0 || spot->Index == index) spot->ForceFree();
}

void InteractionFacilityBehaviour::OnStarted(IAgent& agent, InteractionInfo& spot) {
    if (!agent.IsPatient()) return ShowProgress(agent, spot);
    auto& patient = static_cast<PatientController&>(agent);
    patient.SetIndicatorsMode(IndicatorMode::Interaction);
    ShowNeedsProgress(patient, spot, EffectOn(agent));
}

void InteractionFacilityBehaviour::OnCompleted(IAgent& agent, InteractionInfo& spot) {
    if (!agent.IsPatient()) return;
    // Needs change only here, so an interrupted visit gives the patient nothing; the call below
    // merely resets his indicators.
    ApplyNeedsEffect(static_cast<PatientController&>(agent), EffectOn(agent));
    OnInterrupted(agent, spot);
}

void InteractionFacilityBehaviour::OnInterrupted(IAgent& agent, InteractionInfo&) {
    if (agent.IsPatient()) static_cast<PatientController&>(agent).SetIndicatorsMode(IndicatorMode::Default);
}

NavigationDestinations InteractionFacilityBehaviour::Destination() const {
    NavigationDestinations all;
    for (const Weak<InteractionInfo>& spot : interactionInfos)
        all.push_back(NavigationExtensions::PointDestination(spot->Owner()));
    return all;
}

// ---- its model

void InteractionFacilityBehaviour::OnPostLoadedTier() {
    interactionTier = Make<InteractionTier>(Owner(), *Model(), interactionInfos);
}
// Dropping the tier detaches its handlers and animators from the places, which outlive the model.
void InteractionFacilityBehaviour::OnPreReleaseTier() { interactionTier = nullptr; }

InteractionTier::InteractionTier(const SceneObject& equipment, const SceneObject& model,
                                 std::vector<Weak<InteractionInfo>> at)
    : spots(std::move(at)), handlers(equipment.Below<InteractionHandler>(true)) {
    Weak<Animator> animator = model.Get<Animator>();
    for (const Weak<InteractionInfo>& spot : spots) {
        // A place gets the animator only if the model has a clip for its target state; otherwise
        // it goes without one.
        if (animator && animator->clips && animator->clips->Find(NameHash(spot->targetState)))
            spot->SetMachine(animator);
        spot->AddHandler(*this);
        // The start was reported before this tier existed, so it is repeated for the new handlers.
        if (spot->visitor) OnStarted(*spot->visitor, *spot);  // he was there before the new model
    }
}

InteractionTier::~InteractionTier() {
    for (const Weak<InteractionInfo>& spot : spots) {
        // The places are weak references and may be gone before the tier is.
        if (!spot) continue;
        spot->targetAnimator = nullptr;
        spot->RemoveHandler(*this);
    }
}

void InteractionTier::OnStarted(IAgent& agent, InteractionInfo& spot) {
    for (const Weak<InteractionHandler>& handler : handlers)
        if (handler && handler->Heeds(spot)) handler->Begin(agent);
}
void InteractionTier::OnCompleted(IAgent& agent, InteractionInfo& spot) {
    for (const Weak<InteractionHandler>& handler : handlers)
        if (handler && handler->Heeds(spot)) handler->End(agent);
}

void InteractionHandler::Begin(IAgent& agent) {
    // OnBegin runs for every visitor but OnEnd only after the last: if two come and one leaves,
    // the effect goes on.
    visitors.push_back(&agent);
    OnBegin(agent);
}

void InteractionHandler::End(IAgent& agent) {
    // Someone who isn't in the list removes nothing and so can't set off OnEnd, even if the list
    // is already empty.
    if (std::erase(visitors, &agent) > 0 && visitors.empty()) OnEnd();
}

void InteractionHandler::OnDisable() {
    // The list is emptied before OnEnd, so an End that arrives later finds nobody and doesn't end
    // the effect twice.
    if (!std::exchange(visitors, {}).empty()) OnEnd();
}

void ParticlesInteractionHandler::OnBegin(IAgent&) {
    for (const Weak<Particles>& particles : Owner().Below<Particles>(true)) {
        // Needed before Play, since OnDisable leaves the particles switched off.
        particles->SetEnabled(true);
        particles->Play();
    }
}
void ParticlesInteractionHandler::OnEnd() {
    for (const Weak<Particles>& particles : Owner().Below<Particles>(true)) particles->Stop();
}

// Or they would begin again with the object.
void ParticlesInteractionHandler::OnDisable() {
    // First ends a visit still going on, which stops the particles; then they are switched off.
    InteractionHandler::OnDisable();
    for (const Weak<Particles>& particles : Owner().Below<Particles>(true)) particles->SetEnabled(false);
}

void TweenInteractionHandler::OnBegin(IAgent&) {
    // Each further visitor starts the movement from the beginning again, even while others are
    // still there.
    for (const Weak<TweenElement>& part : Owner().Below<TweenElement>(true)) part->Moving().Restart();
}
void TweenInteractionHandler::OnEnd() {
    for (const Weak<TweenElement>& part : Owner().Below<TweenElement>(true)) part->Moving().Rewind();
}

void ToggleWorldObjectHandler::OnBegin(IAgent&) {
    for (const Weak<SceneObject>& object : worldObjects) object->SetActive(true);
}
void ToggleWorldObjectHandler::OnEnd() {
    for (const Weak<SceneObject>& object : worldObjects) object->SetActive(false);
}
