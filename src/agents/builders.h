#pragma once
#include "agents/guild_controller.h"
#include "modules/module_controller.h"

class BuildersSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(BuildersSettings);
    FIELDS(staffInfo, maxBuildersInModule, constructionSpeed);
    StaffInfo staffInfo;
    int maxBuildersInModule = 7;
    // By the number of builders; more are no faster
    std::vector<float> constructionSpeed{0, 1, 1.4f, 1.8f, 2.1f, 2.3f};
};

class BuilderController : public BaseAgentController {
public:
    TYPE_ALIAS(BuilderController);
    ::AgentType AgentType() const override { return ::AgentType::Builder; }
    Ref<ModuleController> BuildingModule() const;  // none: he is free
};

// Sends builders to the building sites of the center, as evenly as can be. Whoever is free takes the site with the
// fewest; a new site also draws from the fullest.
class BuildersGuild : public GuildOf<AgentType::Builder, BuilderController, BuildersSettings>, public ITaskSource {
public:
    TYPE_ALIAS(BuildersGuild);

    // Oldest first
    const std::vector<Ref<ModuleController>>& ConstructingModules() const { return constructingModules; }
    bool NotEnoughBuildersToConstructAll() const { return CurrentTotal() < int(constructingModules.size()); }
    float ConstructionSpeed(int builders) const;  // how fast the time of a site runs with so many
    float SpeedOfNextSite() const;                // with as many as would come now

    TaskInfo NextTaskInfo(IAgent& builder) override;
    Ref<AgentTask> GetNextTask(IAgent& builder, const TaskInfo&) override;

private:
    void InnerActivate() override;
    void OnWorkerCreated(BuilderController& builder) override;
    void RequestConstructing(const Ref<ModuleController>& site);
    void OnBuilt(const Ref<ModuleController>& site);
    void ReassignBuilders();

    Ref<ITaskSource> hangAround;
    std::vector<Ref<ModuleController>> constructingModules;
    Subscriptions untilUnload;
};

// Houses the builders. There is nothing to buy here.
class BuildersRoomController : public ModuleController {
public:
    TYPE_ALIAS(BuildersRoomController);
    ::ModuleType ModuleType() const override { return ::ModuleType::BuildersRoom; }
    const Ref<::BuildersGuild>& BuildersGuild() const { return guild; }
    static int SpeedUpCost(float minutesLeft, float speedUpPerMinuteCost);  // gems to finish a site now

private:
    void PrimeInitialization() override;
    void FinishInitialization() override;
    Ref<::BuildersGuild> guild;
};
