/*
 * Leads a patient through lunch: he comes to the entrance, is served at once or queued, fetches
 * soup at the desk or water at the cooler, and eats at a seat reserved beforehand.
 * DinnerTask::States() brings him to AccomodatePatient(), while TryHandleNextPatient() calls in
 * those who wait. Both ask CanServe() before Serve(), which relies on the places that CanServe()
 * found. A cook's index in `cooks` is also the number of his place behind the desk and of the
 * patient's place before him.
 */
#include "modules/dining_hall.h"

#include <algorithm>

#include "agents/cooks.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "modules/queue.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "world/center_controller.h"

// ---- lunch

SequenceSSM::States DinnerTask::States() {
    auto& patient = static_cast<PatientController&>(Agent());
    // The hall is asked only once the patient has reached the entrance, so the choice between
    // serving and queueing reflects that moment. HadDinner comes last, after whatever state the
    // hall returned.
    return {Make<MoveState>(patient, hall->EntrancePoint()),
            Make<FuncState>([this] { return hall->AccomodatePatient(*this); }),
            Make<ActionState>([&patient] { patient.HadDinner = true; })};
}

// The table has no effect of its own: it passes on what Serve() stored in the task. Without a
// current DinnerTask the effect is an empty tier.
FacilityTier DiningTable::EffectOn(IAgent& patient) const {
    auto task = patient.Brain()->CurrentTask<DinnerTask>();
    return task ? task->Dinner : FacilityTier();
}

SequenceSSM::States DiningTable::Eat(DinnerTask& task, const MealManner& manner, std::function<void()> whenFree) {
    IAgent& patient = task.Agent();
    InteractionInfo& seat = Choose(patient, -1);
    // The seat is occupied while the states are being built, before the patient has fetched
    // anything, so nobody else can be given it in the meantime.
    task.Hold(seat.Occupy(std::move(whenFree)));
    MoveState::Options carrying{.animation = NameHash(manner.walking)};
    // The items for walking are put away before those for the table are taken out. The interaction
    // is built with NoOccupation() because the task already holds this seat.
    return {Make<EquipState>(patient, manner.walkingItems), Make<MoveState>(patient, seat.ApproachPoint(), carrying),
            Make<DisarmAllState>(patient), Make<EquipState>(patient, manner.tableItems),
            InteractionBuilder(seat)
                .NoOccupation()
                .SetAgentAnimation(NameHash(manner.eating))
                .Build(patient, CurrentTierInfo().time)};
}

NavigationDestinations DiningDesk::Destination() const {
    NavigationDestinations all = DiningCooler::Destination();
    for (const Weak<InteractionInfo>& place : cooksInfos)
        all.push_back(NavigationExtensions::PointDestination(place->Owner()));
    return all;
}

// ---- the hall

SectorController& DiningHallController::Sector() const { return dynamic_cast<SectorController&>(*Parent()); }
int DiningHallController::Number() const { return Sector().Number(); }
int DiningHallController::PatientsAmount() const { return int(Sector().PatientsCommunity()->Patients().size()); }
float DiningHallController::FacilityCostFactor() const { return Sector().FacilityCostFactor(); }

void DiningHallController::PrimeInitialization() { queue = Ref(WorldObject()->Get<QueueController>().Get()); }

// With directToFacilities off, CanServe() is false, so a seat that frees up during the unload
// calls nobody from the queue.
void DiningHallController::OnPreCenterUnload() {
    ServingRoomController::OnPreCenterUnload();
    directToFacilities = false;
}

template <class T>
Weak<T> DiningHallController::Bought(bool withPlace) const {
    // The typeid check is needed because a DiningDesk is also a DiningCooler: the cast alone could
    // return the desk to someone asking for the cooler.
    for (const Weak<IFacility>& facility : Facilities())
        if (auto* one = dynamic_cast<T*>(facility.Get()))
            if (typeid(*one) == typeid(T) && one->IsBuilt() && (!withPlace || one->IsInteractionAvailable()))
                return *one;
    return nullptr;
}

// ---- its cooks

bool DiningHallController::AssignCook(CookController& cook) {
    auto place = std::ranges::find_if(cooks, [](const Weak<CookController>& one) { return !one; });
    if (place == cooks.end()) return false;
    *place = cook;
    return true;
}

// The place is emptied rather than closed up, so the other cooks keep their indices and with them
// their places at the desk.
void DiningHallController::RemoveCook(CookController& cook) { std::ranges::replace(cooks, Weak(cook), nullptr); }

float DiningHallController::CooksRatio() const {
    auto amount = std::ranges::count_if(cooks, [](const Weak<CookController>& one) { return bool(one); });
    // The test for patients also keeps the division below from dividing by zero. With 2 cooks and
    // 8 patients the ratio is 0.25.
    if (amount == MaxCooks || !Bought<DiningDesk>(false) || !PatientsAmount()) return 100;
    return float(amount) / float(PatientsAmount());
}

Ref<IStackState> DiningHallController::StandAtDesk(CookController& cook) {
    // The cook must have got his place from AssignCook() and the desk must be bought; otherwise
    // there is no valid index or desk to use here.
    auto place = size_t(std::ranges::find(cooks, Weak(cook)) - cooks.begin());
    return InteractionBuilder(*Bought<DiningDesk>(false)->cooksInfos.at(place)).MoveAndWarpOnly().Build(cook);
}

// ---- its patients

int DiningHallController::PlaceAtDesk() const {
    Weak<DiningDesk> desk = Bought<DiningDesk>(true);
    for (int place = 0; desk && place < MaxCooks; place++)
        if (cooks[place] && cooks[place]->ArrivedAtDiningHall() && desk->IsInteractionAvailable(place)) return place;
    return -1;
}

// It doesn't ask whether a place at the desk is free. While there is food and a cook, patients
// therefore wait for the desk instead of turning to the cooler.
bool DiningHallController::FoodMode() const {
    return stock.Value() > 0 && Bought<DiningDesk>(false) &&
           std::ranges::any_of(cooks, [](const auto& cook) { return cook && cook->ArrivedAtDiningHall(); });
}

bool DiningHallController::CanServe() const {
    return directToFacilities && Bought<DiningTable>(true) &&
           (FoodMode() ? PlaceAtDesk() >= 0 : bool(Bought<DiningCooler>(true)));
}

Ref<IStackState> DiningHallController::AccomodatePatient(DinnerTask& task) {
    task.Agent().currentModule = *this;
    return CanServe() ? Serve(task) : queue->EnqueueAgent(task.Agent());
}

void DiningHallController::TryHandleNextPatient() {
    // CanServe() is asked again for each patient, since serving one takes a seat and a place that
    // the next would need.
    while (queue->Length() && CanServe()) {
        Ref<AgentInQueue> next = queue->DequeueAgent();
        next->ExitQueue(Serve(*next->Agent().Brain()->CurrentTask<DinnerTask>()));
    }
}

Ref<IStackState> DiningHallController::Serve(DinnerTask& task) {
    task.IsInProgress = true;
    // The choice is made once and captured, so the place, the dinner and the manner of carrying
    // agree even if FoodMode() has changed by the time he is served.
    bool hasSoup = FoodMode();
    Ref<IStackState> getting;
    if (hasSoup) {
        Spend();
        getting = Bought<DiningDesk>(true)->Interact(task.Agent(), -1, PlaceAtDesk());
    } else {
        getting = Bought<DiningCooler>(true)->Interact(task.Agent());
    }
    // This runs when he has got his portion, so the dinner has the quality of that moment. The
    // cooler is looked up without asking for a free place, which it may not have by then. The next
    // patient is tried because this one is done at the counter.
    auto isServed = [this, hasSoup, task = Weak(task)] {
        task->Dinner = hasSoup ? Game::CurrentCenter->GetModule<KitchenController>()->CraftedEffect()
                               : Bought<DiningCooler>(false)->CurrentTierInfo();
        if (hasSoup) Game::MessageBroker.Publish(FoodServedMessage{});
        TryHandleNextPatient();
    };
    SequenceSSM::States states = Bought<DiningTable>(true)->Eat(task, hasSoup ? Scene().soup : Scene().water,
                                                                [this] { TryHandleNextPatient(); });
    // Eat() has already reserved the seat, but its five states come after getting the food and
    // isServed, which makes seven in all.
    states.insert(states.begin(), {getting, Make<ActionState>(isServed)});
    return Make<CompositeState>(states);
}
