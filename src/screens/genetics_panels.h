#pragma once
#include "screens/room_panels.h"

class BiomaterialsModuleController;
class GeneticsLabModuleController;

// How many samples the room makes of one patient on each bed.
class BiomaterialsPanel : public ElementOf<Ref<BiomaterialsModuleController>> {
public:
    Weak<RoomCardHead> head;
    Weak<StatInfoGroup> biomaterials;
    MORE_FIELDS(UIElement, head, biomaterials);

private:
    void OnShow(const Ref<BiomaterialsModuleController>& room) override;
};

// How many samples a dose takes.
class GeneticsLabPanel : public ElementOf<Ref<GeneticsLabModuleController>> {
public:
    Weak<RoomCardHead> head;
    Weak<StatInfoGroup> biomaterials;
    MORE_FIELDS(UIElement, head, biomaterials);

private:
    void OnShow(const Ref<GeneticsLabModuleController>& lab) override;
};
