#pragma once
#include <string>

#include "engine/base/date.h"
#include "engine/base/enum.h"
#include "engine/base/object.h"

// What the parts of the game tell each other, on the game's broker unless said otherwise.
// Types that are only named here belong to whoever publishes the message.

enum class CenterType : int;
enum class FinancialManagerType : int;
enum class IdleManagerType : int;
enum class OutbreakState : int;

// Rooms; what becomes of them is told by their controllers
struct FoodServedMessage {};
struct RadiationTreatmentMessage {};

// Patients and staff
struct CuredMessage {
    int amount;
};
struct MedsTakenMessage {};
struct SpecialPatientGenerated {
    int config;
};
struct TruckMessage {
    TimeSpan truckTime;  // the time of day at which the next patients arrive
};
struct OutbreakStartedMessage {};
struct OutbreakFinishedMessage {
    OutbreakState result;
};

// Money and rewards
ENUM(IncomeContext, Balance, NewPatient, PatientFree);
struct IncomeMessage {
    IncomeContext context;
    int amount;           // whole cash units
    std::string special;  // the name of the special patient who came, if one did
};

struct ManagerPurchasedMessage {  // on the application's broker
    bool isIdle;
    IdleManagerType idleManagerType{};
    FinancialManagerType financialManagerType{};

    static ManagerPurchasedMessage Idle(IdleManagerType type) { return {true, type}; }
    static ManagerPurchasedMessage Financial(FinancialManagerType type) { return {false, {}, type}; }
};

struct ManagersCongratulationsMessage {};  // they have been welcomed

struct RewardTakenMessage {  // on both brokers
    CenterType centerType;
    bool isContract;  // else for one quest of it
    int contractIndex;
    int questIndex = -1, questsCompleted = -1;

    static RewardTakenMessage Contract(CenterType center, int contract) { return {center, true, contract}; }
    static RewardTakenMessage Quest(CenterType center, int contract, int quest, int completed) {
        return {center, false, contract, quest, completed};
    }
};
