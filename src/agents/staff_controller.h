#pragma once
#include "agents/guild_controller.h"
#include "world/center_life.h"

// All guilds of a center, what their workers cost, and their turns when the player comes and goes. It finds them by
// itself on the rooms and mechanics that are awake.
class StaffController : public EntityController, public ICenterLife {
public:
    TYPE_ALIAS(StaffController);
    void Disable() override { Deactivate(); }

    // A visit
    void Activate() override;
    Task<> InitStaff();       // before the patients come
    void StartStaffBrains();  // after them
    void DeactivateStaff();
    void Deactivate() override;

    // Guilds, in the order of `AgentType`
    const std::vector<Ref<GuildController>>& AvailableGuilds() const { return guilds; }
    std::vector<Ref<GuildController>> ActiveGuilds() const;  // their room stands
    Ref<GuildController> GetGuild(AgentType type) const;     // none when the center has no such guild
    template <class T>
    Ref<T> GetGuild() const;

    // Of the active guilds
    const Reactive<int>& TotalStaff() const { return totalStaff; }  // regular workers
    const Reactive<float>& Wages() const { return wages; }          // cash an hour
    int TotalCap() const { return totalCap; }

private:
    void Count();
    std::vector<Ref<GuildController>> guilds;
    Reactive<int> totalStaff;
    Reactive<float> wages;
    int totalCap = 0;
    Subscriptions untilDeactivated;
};

template <class T>
Ref<T> StaffController::GetGuild() const {
    for (const Ref<GuildController>& guild : guilds)
        if (Ref<T> found = As<T>(guild)) return found;
    return nullptr;
}
