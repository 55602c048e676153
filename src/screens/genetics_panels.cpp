/*
 * Fills the panels of two rooms: each shows the head of its card and one stat without a delta.
 */
#include "screens/genetics_panels.h"

#include "events/genetics_rooms.h"
#include "modules/stat_widgets.h"

static void Write(StatInfoGroup& group, int biomaterials) {
    group.Show(StatInfo::NoDelta(Stat::Biomaterials, float(biomaterials)));
}

void BiomaterialsPanel::OnShow(const Ref<BiomaterialsModuleController>& room) {
    head->Show(*room);
    Write(*biomaterials, room->BiomaterialsProductionDisplayed());
}

void GeneticsLabPanel::OnShow(const Ref<GeneticsLabModuleController>& lab) {
    head->Show(*lab);
    // This amount may change while the panel is open, so it is followed.
    untilPurge += lab->BiomaterialsInDose().Subscribe([this](int amount) { Write(*biomaterials, amount); });
}
