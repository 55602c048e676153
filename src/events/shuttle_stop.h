#pragma once
#include "agents/booking.h"
#include "events/transport.h"

class ShuttleStopStatusComponent : public TransportStatusComponent {
public:
    TYPE_ALIAS(ShuttleStopStatusComponent);
    SAVED(status, tripFinish, passengers);
    int32_t passengers = 0;
};

// Where the cured get into a shuttle, and pay in gems when it leaves.
class ShuttleStopController : public TransportModule {
public:
    TYPE_ALIAS(ShuttleStopController);
    ::ModuleType ModuleType() const override { return ::ModuleType::ShuttleStop; }
    int Passengers() const { return stop->passengers; }
    int Filled() const override { return Passengers(); }
    int Capacity() const override;  // seats
    int SeatCost() const;           // gems of each passenger
    int Reward() const override { return Passengers() * SeatCost(); }

    // A patient is on his way, until the booking ends. None: it is away, or full.
    Ref<Booking> BookSeat();
    int SeatsLeftForBooking() const { return Capacity() - Passengers() - seatsBooked; }
    bool EnterShuttleOnline();  // false: it has left, or is full by now
    vec3 PassengerEntrance() const;
    int DistributePassengersOffline(int amount);  // answers how many found no seat

private:
    Ref<TransportStatusComponent> StatusOf(::Entity& entity) override;
    void AddPassengers(int amount);
    void OnSent(int minutes) override;
    TransportStatus OnBack() override;
    Ref<ShuttleStopStatusComponent> stop;
    int seatsBooked = 0;
};

class ShuttleFacility : public TransportFacility {
public:
    Weak<SceneObject> passengerEntrancePoint;
    MORE_FIELDS(TransportFacility, passengerEntrancePoint);
    NavigationDestinations Destination() const override;
};

// Of the current center: where the next passenger is worth most, and of several such the fullest.
Ref<ShuttleStopController> TopPriorityShuttle();  // none has a seat
int DistributePassengersOffline(int amount);      // answers how many found no seat

// On the game's broker.
struct ShuttleSendToTripMessage {};
