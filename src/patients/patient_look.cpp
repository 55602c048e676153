/*
 * Switches a patient's body between its looks: parts named after a state are active only in that
 * state, then the renderer is repainted.
 */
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
    // Kept before the first repaint, so that later calls still have the body's own colours to go
    // back to.
    if (own.empty()) own = body.Colors();
    std::map<std::string, Color> colors;
    if (state != PatientState::Cured) colors = state == PatientState::Dirty ? dirty : ill;
    colors.insert(own.begin(), own.end());  // what differs stays
    body.Paint(std::move(colors));
}
