/*
 * Defines the janitors, their guild and the maintenance room that houses them. The room creates
 * the guild in PrimeInitialization, and JanitorsSettings supplies the guild's staff numbers. The
 * room's own JunkSettings and its facilities decide how long cleaning takes.
 */
#pragma once
#include "agents/room_guild.h"
#include "core/ecs/entity_bindings.h"
#include "modules/junk.h"

class JanitorsSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(JanitorsSettings);
    FIELDS(staffInfo);
    // `GuildOf` reads this member by its name, so it cannot be renamed here alone.
    StaffInfo staffInfo;
};

class JanitorController : public BaseAgentController {
public:
    TYPE_ALIAS(JanitorController);
    ::AgentType AgentType() const override { return ::AgentType::Janitor; }
    float WalkSpeed() const override { return BaseAgentController::WalkSpeed() * SpeedFactor(); }
    float RunSpeed() const override { return BaseAgentController::RunSpeed() * SpeedFactor(); }

private:
    float SpeedFactor() const;
};

// Whoever is free cleans away what lies nearest to him.
class JanitorsGuild : public JobGuildOf<AgentType::Janitor, JanitorController, JanitorsSettings, true> {
public:
    TYPE_ALIAS(JanitorsGuild);
};

// Houses the janitors. Better equipment cleans faster.
class MaintenanceController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(MaintenanceController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::ModuleType ModuleType() const override { return ::ModuleType::MaintenanceRoom; }
    const ::JunkSettings& JunkSettings() const { return *settings; }
    float CleaningTime() const;  // seconds
    // Empty until PrimeInitialization has run.
    const Ref<::JanitorsGuild>& JanitorsGuild() const { return guild; }

private:
    void PrimeInitialization() override { guild = GetOrCreateController<::JanitorsGuild>(Entity()); }
    // Set in SetEntity, which throws if the component is missing, so later calls can rely on it.
    Ref<::JunkSettings> settings;
    Ref<::JanitorsGuild> guild;
};
