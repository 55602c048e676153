/*
 * Seats cured patients in shuttles and pays gems when one leaves. BookSeat holds a seat for a
 * patient on his way and EnterShuttleOnline takes him aboard, while DistributePassengersOffline
 * seats a number of them at once; both ways of boarding go through AddPassengers, which makes the
 * shuttle ready. SendToTrip of the base class then calls OnSent, which empties the seats and pays,
 * and OnBack begins the next round. Passengers are saved, bookings are not.
 */
#include "events/shuttle_stop.h"

#include <algorithm>

#include "agents/agent.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "economy/interstitial_message.h"
#include "economy/money.h"
#include "events/event_helper.h"
#include "modules/rising_effect.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"
#include "world/center_controller.h"

// The base class keeps the same component under its base type, so both pointers share one status.
Ref<TransportStatusComponent> ShuttleStopController::StatusOf(::Entity& entity) {
    return stop = entity.GetOrAddComponent<ShuttleStopStatusComponent>();
}

int ShuttleStopController::Capacity() const { return IsBuilt() ? Vehicle().CurrentTierInfo().seats : 0; }
int ShuttleStopController::SeatCost() const { return IsBuilt() ? Vehicle().CurrentTierInfo().gems : 0; }

vec3 ShuttleStopController::PassengerEntrance() const {
    return static_cast<const ShuttleFacility&>(Vehicle()).passengerEntrancePoint->World().position;
}

NavigationDestinations ShuttleFacility::Destination() const {
    NavigationDestinations all = TransportFacility::Destination();
    all.push_back(NavigationExtensions::PointDestination(*passengerEntrancePoint));
    return all;
}

// ---- passengers

Ref<Booking> ShuttleStopController::BookSeat() {
    // With 6 seats, 3 passengers and 2 bookings one seat is left; once that is booked, the next
    // caller gets null.
    if (!IsInTheRoom() || SeatsLeftForBooking() <= 0) return nullptr;
    seatsBooked++;
    return Make<Booking>([stop = Weak(this)] {
        if (stop) stop->seatsBooked--;
    });
}

// Bookings are not looked at here, just who is aboard. The caller has to end his own booking
// afterwards, or it goes on holding a second seat.
bool ShuttleStopController::EnterShuttleOnline() {
    bool isOver = EventHelper::IsOver(Game::CurrentCenter->CenterType());
    if (isOver || !IsInTheRoom() || Passengers() >= Capacity()) return false;
    AddPassengers(1);
    return true;
}

// Both callers make sure first that the shuttle is in the room, or the status set here would
// overwrite that of a trip.
void ShuttleStopController::AddPassengers(int amount) {
    stop->passengers += amount;
    SetStatus(Passengers() > 0 ? TransportStatus::ReadyForTrip : TransportStatus::Preparing);
}

int ShuttleStopController::DistributePassengersOffline(int amount) {
    // std::clamp needs an upper bound that is not below the lower one, hence the max. Of 5
    // patients and 3 free seats, 3 are seated and 2 returned.
    int seated = IsInTheRoom() ? std::clamp(SeatsLeftForBooking(), 0, std::max(amount, 0)) : 0;
    if (seated) AddPassengers(seated);
    return amount - seated;
}

// ---- a trip

void ShuttleStopController::OnSent(int minutes) {
    OneAct sale;
    // The order within this line matters: Reward multiplies by the passengers, so it is read
    // before the exchange sets them to 0. 4 passengers at 5 gems pay 20.
    int gems = Reward(), passengers = std::exchange(stop->passengers, 0);
    Changed();
    Game::GemsController->AddGems(gems, CurrencyAccrualType::Earned);
    ShowCraftFinishedEffect(Vehicle().Owner().World().position, Stat::Gems, gems);
    Game::MessageBroker.Publish(ShuttleSendToTripMessage{});
    Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::EventModuleGemClaimed});
    QelAnalytics::Log(
        GameEvent("shuttle_sent", {{"raid_minutes", minutes}, {"passengers", passengers}, {"Gems", gems}}));
}

TransportStatus ShuttleStopController::OnBack() {
    stop->passengers = 0;
    return TransportStatus::Preparing;
}

// ---- all stops

static std::vector<Ref<ShuttleStopController>> ShuttlesByPriority() {
    std::vector<Ref<ShuttleStopController>> stops;
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(ModuleType::ShuttleStop))
        stops.push_back(As<ShuttleStopController>(room));
    // The minus puts the dearest seat first, and at equal cost the fewest free seats win. Stops of
    // 5 gems with 3 free, 8 with 6 and 5 with 1 come out as 8, then 5 with 1 free, then 5 with 3.
    std::ranges::stable_sort(stops, {}, [](const Ref<ShuttleStopController>& stop) {
        return std::pair(-stop->SeatCost(), stop->SeatsLeftForBooking());
    });
    return stops;
}

Ref<ShuttleStopController> TopPriorityShuttle() {
    if (EventHelper::IsOver(Game::CurrentCenter->CenterType())) return nullptr;
    for (const Ref<ShuttleStopController>& stop : ShuttlesByPriority())
        if (stop->IsInTheRoom() && stop->SeatsLeftForBooking() > 0) return stop;
    return nullptr;
}

int DistributePassengersOffline(int amount) {
    for (const Ref<ShuttleStopController>& stop : ShuttlesByPriority())
        amount = stop->DistributePassengersOffline(amount);
    return amount;
}
