/*
 * Sets parts of the hospital's screens apart for a lesson. `EnableObject` changes a panel, shows a
 * sign or locks guilds, and `DisableObject` takes that back, so the two have to come in pairs. The
 * pointer for equipment only chooses its target and leaves the rest to its base.
 */
#include "screens/lesson_highlights.h"

#include "engine/canvas/image.h"
#include "modules/progress_effect.h"
#include "screens/facility_tiles.h"
#include "screens/patients_screen.h"
#include "screens/staff_screen.h"
#include "ui/input_controller.h"

// The place of hygiene in `needStats`. It indexes both the rates and the panel's `needs`, so all
// three must keep the same order.
static constexpr size_t hygiene = std::ranges::find(needStats, Stat::Hygiene) - needStats.begin();

void NeedProgressTutorialObject::EnableObject(int) {
    NeedRates rates;
    rates.fill(normalRate);
    rates[hygiene] = hygieneRate;
    SecurityPanel& panel = *Owner().Get<SecurityPanel>();
    panel.FixNeeds(rates);
    SceneObject& plate = panel.needs[hygiene]->Owner();
    plate.Get<Image>()->color = tutorial;
    lifted.emplace(plate);
}

void NeedProgressTutorialObject::DisableObject() {
    // `lifted` also tells whether the object is enabled; disabling it twice, or before it was
    // enabled, leaves the panel alone.
    if (!lifted) return;
    lifted.reset();
    SecurityPanel& panel = *Owner().Get<SecurityPanel>();
    panel.needs[hygiene]->Owner().Get<Image>()->color = standard;
    panel.FixNeeds({});
}

void SignTutorialObject::EnableObject(int) {
    DisableObject();
    shown = EffectsManager::Instance()->Show(sign, Owner());
}
void SignTutorialObject::DisableObject() {
    if (shown) shown->Stop();
}

void StaffScreenTutorialObject::EnableObject(int) {
    LockOthers(true);
    InputController::Instance()->AddAllowed(*scroll);
}

void StaffScreenTutorialObject::DisableObject() {
    LockOthers(false);
    InputController::Instance()->RemoveAllowed(*scroll);
}

void StaffScreenTutorialObject::LockOthers(bool on) {
    for (const Weak<GuildPanel>& panel : Owner().Below<GuildPanel>(true))
        if (panel->agentType != AgentType::Scientist) panel->SetTutorialMode(on);
}

void FacilityCollectionTutorialObject::EnableObject(int index) {
    pointerRoot = Owner().Get<FacilityCollectionPanel>()->Tile(index);
    PointerTutorialObject::EnableObject(index);
}
