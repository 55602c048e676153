#pragma once
#include <map>

#include "modules/module_type.h"
#include "screens/schedule_screen.h"

class OrderliesRoomController;
class PatientsCommunity;
class ProductionRoomController;
class StatInfoGroup;
class WorkshopController;

// What a room tells about itself behind its i: what it is, and a card for whatever there is to say about its kind.
// A new card is an element for that kind of room, and a line in its list.
class ModuleInfoPanel : public UiElementsRoot {
public:
    Weak<Label> descriptionText;
    MORE_FIELDS(UiElementsRoot, descriptionText);

private:
    void ShowSelf(const UiContext& context, TransitionMode) override;
    void HideSelf(TransitionMode) override {}
};

// When something goes on there.
struct RoomPhase {
    Ref<SchedulePhaseCreator> phase;
    Ref<SchedulePhaseCreator> shownAs;  // if it is something else to this room
    FIELDS(phase, shownAs);
};
class RoomPhasesPanel : public PhasesPanel {
public:
    std::map<::ModuleType, std::vector<RoomPhase>> rooms;
    MORE_FIELDS(PhasesPanel, rooms);
    bool CanShow(const UiContext& context) const override { return !PhasesIn(context).empty(); }

private:
    std::vector<SchedulePhaseInfo> PhasesIn(const UiContext& context) const;
    void OnShow(const UiContext& context, TransitionMode) override { ShowPhases(PhasesIn(context)); }
};

// At the top of such a card: which room it is.
class RoomCardHead : public Behaviour {
public:
    Weak<Image> plate;
    SpriteLoader picture;
    Weak<Label> roomName;
    FIELDS(plate, picture, roomName);
    void Show(const ModuleController& room);

private:
    void OnDisable() override { picture.Purge(); }
};

// What a meal or a dose does to whoever gets it.
class AdditionalModulePanel : public ElementOf<Ref<ProductionRoomController>> {
public:
    Weak<RoomCardHead> head;
    Weak<Label> title;
    LocalizableText food, meds;
    std::vector<Weak<StatInfoGroup>> stats;
    MORE_FIELDS(UIElement, head, title, food, meds, stats);

private:
    void OnShow(const Ref<ProductionRoomController>& room) override;
};

// How much faster its mentors make a workshop, and what it brings.
class MentorsPanel : public ElementOf<Ref<WorkshopController>> {
public:
    Weak<RoomCardHead> head;
    Weak<Label> mentors;
    LocalizableText mentorsText;
    Weak<StatInfoGroup> effect, production;
    MORE_FIELDS(UIElement, head, mentors, mentorsText, effect, production);

private:
    void OnShow(const Ref<WorkshopController>& room) override;
    void ShowValues(const WorkshopController& room);
};

// What the equipment of their room makes of orderlies.
class OrderliesSkillsPanel : public ElementOf<Ref<OrderliesRoomController>> {
public:
    Weak<StatInfoGroup> hp, damage, speed, perception;
    MORE_FIELDS(UIElement, hp, damage, speed, perception);

private:
    void OnShow(const Ref<OrderliesRoomController>& room) override;
};

// How strong a patient under one level of security is, and all of them together.
class SectorPatientsStatsPanel : public Behaviour {
public:
    Weak<ProgressBar> force;
    Weak<Label> hpText, damageText;
    FIELDS(force, hpText, damageText);
};

// Who would win an outbreak. All bars have one scale: the strongest side at full strength fills its own.
class ForcesBalancePanel : public ElementOf<Ref<OrderliesRoomController>> {
public:
    Weak<Label> orderlyCountText;
    Weak<ProgressBar> orderlyPb;
    std::vector<Weak<SectorPatientsStatsPanel>> levels;  // by level of security: the strongest sector of each
    float k1 = 10, k2 = 1;                               // what damage and speed count beside hit points
    float k3 = 0;                                        // what an orderly counts besides
    float k4 = 3;                                        // for so many patients stands a special one
    MORE_FIELDS(UIElement, orderlyCountText, orderlyPb, levels, k1, k2, k3, k4);

private:
    struct Force {
        float now = 0, most = 0;
    };
    void OnShow(const Ref<OrderliesRoomController>&) override;
    void SetProgressBars();
    float OrderliesForce() const;
    Force CalculatePatientForce(const PatientsCommunity& community) const;
};
