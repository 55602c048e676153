#pragma once
#include "agents/guild_controller.h"
#include "agents/labor.h"
#include "core/ecs/entity_bindings.h"

class WorkshopController;

class MentorsSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(MentorsSettings);
    FIELDS(staffInfo, mentorFactors, stepsInTool, productionOfflineFactor);
    StaffInfo staffInfo;
    std::vector<float> mentorFactors;      // of the time that a piece takes, by the mentors of the workshop from 0 up
    int stepsInTool = 5;                   // levels of a tool that look alike
    float productionOfflineFactor = 0.1f;  // of what workshops make, while the player is away
};

class MentorController : public BaseAgentController {
public:
    TYPE_ALIAS(MentorController);
    ::AgentType AgentType() const override { return ::AgentType::Mentor; }
    const Weak<WorkshopController>& Workshop() const { return workshop; }
    void AssignTo(WorkshopController& to);

private:
    Weak<WorkshopController> workshop;
};

// Teach in the workshops of a center. They are shared out evenly, and anew whenever another workshop is built.
class MentorsGuild : public GuildOf<AgentType::Mentor, MentorController, MentorsSettings> {
public:
    TYPE_ALIAS(MentorsGuild);
    int MentorsIn(const WorkshopController& workshop) const;

private:
    bool HasRoom() const override;
    void InnerActivate() override;
    std::vector<PointInfo> InstantiationPoints() const override;
    void OnWorkerCreated(MentorController& mentor) override;
    Worker WorkerToFire() const override;
    void ShareOut();
    Ref<WorkshopController> Emptiest() const;
    Ref<ITaskSource> teaching;
    Subscription newWorkshops;
};

// All workshops of a center together.
class WorkshopsMechanicController : public MainController, public LaborSource {
public:
    TYPE_ALIAS(WorkshopsMechanicController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::ModuleType LaborModuleType() const override { return ::ModuleType::Workshop; }
    const Ref<::MentorsGuild>& MentorsGuild() const { return guild; }
    float OfflineProduction() const;  // cash an hour of the center's clock, before its factor

private:
    void PrimeInitialization() override { guild = GetOrCreateController<::MentorsGuild>(Entity()); }
    std::vector<const FacilitiesModuleController*> LaborRooms() const override;
    bool IsOpenForWork(const FacilitiesModuleController& workshop) const override;
    Ref<::MentorsGuild> guild;
};
