/*
 * Makes the classes around patients known to the type registry in a single call: the patient
 * himself, the communities and the generation with their settings, the phase creators, and the
 * steps of the truck. The includes are there because the templates need the types themselves.
 */
#include "patients/types.h"

#include "core/register_type.h"
#include "patients/hysteria.h"
#include "patients/patient_generator.h"
#include "patients/patient_look.h"
#include "patients/patient_phases.h"
#include "patients/patient_steps.h"
#include "patients/patients_fellowship.h"

void RegisterPatientTypes() {
    RegisterType<PatientController>();
    RegisterType<PatientStatusComponent>();
    RegisterType<PatientSettingsComponent>();
    RegisterType<SpecialPatientComponent>();
    Register<PatientLook>();

    RegisterType<PatientsCommunity>();
    RegisterType<PatientsComponent>();
    RegisterType<SectorStatModifiersComponent>();
    RegisterType<CommunityStatusComponent>();
    RegisterType<HysteriaSettingsComponent>();
    Register<HysteriaViewConfig>();
    RegisterType<PatientsFellowship>();
    RegisterType<PatientsGenerationSettings>();
    RegisterType<PatientGeneratorController>();
    Register<PatientGeneratorBehaviour>();
    Register<TruckBehaviour>();

    // The list is kept by hand, so a new phase creator needs its own line here.
    Register<ContainmentPhaseCreator>();
    Register<RecreationPhaseCreator>();
    Register<DinnerPhaseCreator>();
    Register<TakingMedsPhaseCreator>();
    Register<SleepPhaseCreator>();

    RegisterAll<StartTruckStep, WaitForTruckArriving, PrepareSpecialPatientStep>();
}
