#pragma once
#include "agents/escort.h"
#include "agents/room_guild.h"
#include "core/ecs/entity_bindings.h"
#include "modules/treatment.h"

class PsychsSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(PsychsSettings);
    FIELDS(staffInfo);
    StaffInfo staffInfo;
};

class PsychController : public BaseAgentController {
public:
    TYPE_ALIAS(PsychController);
    ::AgentType AgentType() const override { return ::AgentType::Psych; }
};

class PsychsGuild : public RoomGuildOf<AgentType::Psych, PsychController, PsychsSettings> {
public:
    TYPE_ALIAS(PsychsGuild);
    void RequestTreatment(TreatmentTask& patient);  // at once, or he goes home without
};

// A couch for a patient and an armchair for whoever listens.
class PsychOffice : public TreatmentFacility {};

// Cheers up the saddest patients. They are chosen when they have to stay at home, as many as there are offices and
// psychologists; each has his office from then on. An orderly brings him and fetches him again.
class PsychotherapyController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(PsychotherapyController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Psychotherapy; }
    void PickUnhappyPatients();  // each sector asks for it, but it happens once
    const Ref<PsychsGuild>& Guild() const { return guild; }

private:
    void PrimeInitialization() override { guild = GetOrCreateController<PsychsGuild>(Entity()); }
    std::vector<Weak<PsychOffice>> FreeOffices() const;
    Ref<PsychsGuild> guild;
    DateTime lastPick;
};
