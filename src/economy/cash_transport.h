#pragma once
#include "app/time/timer.h"
#include "collection/card.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "modules/facilities_module.h"

class ISpecialWorkerCard;

// One trip: cash on its way from a center to the next one.
class CashTransportationData : public IBinarySerializable {
public:
    TYPE_ALIAS(CashTransportationData);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    CenterType targetCenter{};
    CardId agentInCharge{};
    int facilityIndex = 0;
    int32_t cashAmount = 0;  // that arrives
    DateTime startTime, arriveTime;
    bool awaitingForClaim = false;  // has arrived
    Ref<SimpleTimer> timer;         // until then
};

class CashTransportStatusComponent : public Component {
public:
    TYPE_ALIAS(CashTransportStatusComponent);
    SAVED(transportationDatas);
    std::vector<Ref<CashTransportationData>> transportationDatas;
};

class CashTransportSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CashTransportSettings);
    FIELDS(cashWithdrawalPerLevel, commonRatio, rareRatio, epicRatio, legendaryRatio);
    int cashWithdrawalPerLevel = 100000;                                      // of the worker's card, at most
    int commonRatio = 12, rareRatio = 10, epicRatio = 8, legendaryRatio = 6;  // as much leaves for one that arrives
    int GetRatio(Rarity rarity) const;
};

// What a worker would do. Nothing leaves a center that has none before it.
struct CashTransportInfo {
    int cashWithdrawal = -1, ratio = -1, cashToReceive = -1;
    Ref<ISpecialWorkerCard> agentInCharge;
    int facilityIndex = -1;
};

ENUM(TransporterStatus, None, Available, NotPresentInCenter, HasMoreImportantTaskToDo, TransportingToThisCenter,
     TransportingToAnotherCenter);

// Brings cash from the hospital before into the one where the player is. A worker with a name carries it and is busy
// until it is claimed; most of it gets lost on the way.
class CashTransportMechanic : public EntityController {
public:
    TYPE_ALIAS(CashTransportMechanic);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;
    const CashTransportSettings& Settings() const { return *settings; }

    int CashTotalInPreviousCenter() const;  // -1: there is none
    CashTransportInfo GetTransportationInfo(const Ref<ISpecialWorkerCard>& worker, int facilityIndex) const;
    bool StartTransportation(const CashTransportInfo& info);
    void RestartTransportation();  // with the center, once its staff is at work
    void ClaimAllTransportation();

    TransporterStatus Status(const ISpecialWorkerCard& worker) const;
    bool IsInCenter(CardId worker, CenterType center) const;                // not on his way to another one
    Ref<CashTransportationData> TransportationOf(CardId worker) const;      // none: he is free
    Ref<CashTransportationData> TransportationAt(int facilityIndex) const;  // to the current center; none: it is free
    int RewardIn(CenterType center) const;                                  // waits there to be claimed

private:
    void SendOff(const CashTransportationData& data);
    void Await(CashTransportationData& data);
    Ref<CashTransportSettings> settings;
    Ref<CashTransportStatusComponent> status;
};

// The room that cash is sent to: each piece of its equipment is one trip at a time.
class HeadquartersController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(HeadquartersController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Headquarters; }
};

// On the game's broker.
struct CashTransportationCompletedMessage {
    Ref<CashTransportationData> data;
};
struct CashTransportationClaimedMessage {
    int cashAmount;
};
