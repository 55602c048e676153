#include "patients/patient_look.h"

#include "engine/world/renderer.h"

static void ShowParts(SceneObject& body, PatientState state) {
    for (const Ref<SceneObject>& part : body.Children()) {
        if (auto shownIn = FromName<PatientState>(part->Name())) part->SetActive(*shownIn == state);
        if (part->Name() == "Top") part->SetActive(state != PatientState::Cured);  // of the hair: a hat is there
        ShowParts(*part, state);
    }
}

void PatientLook::Show(PatientState state) {
    ShowParts(Owner(), state);
    Renderer& body = *Owner().Get<Renderer>();
    if (own.empty()) own = body.colors;
    body.colors = own;
    const std::map<std::string, Color> none;
    for (const auto& [name, color] : state == PatientState::Dirty ? dirty : state == PatientState::Ill ? ill : none)
        body.colors[name] = color;
}
