#pragma once
#include <ranges>

#include "agents/agent.h"
#include "agents/schedule.h"
#include "agents/spawn_points.h"
#include "core/ecs/entity_builder.h"
#include "core/library/object_database_reference.h"

class Dimension;
class ISpecialWorkerCard;
class StaffSkinInstance;

// What a designer decides about the workers of a guild.
struct StaffInfo {
    int startAmount = 0;  // are there when the player comes for the first time
    int cap = 0;
    int salary = 0;    // of each, an hour
    int hireCost = 0;  // before the center's surcharge
    // A new one is any of these
    std::vector<Utilities::ObjectDatabaseReference<EntityBuilder>> configs;
    FIELDS(startAmount, cap, salary, hireCost, configs);
};

// How a guild is shown.
class BasicGuildSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(BasicGuildSettings);
    FIELDS(guildName, description, picture);
    LocalizableText guildName, description;
    SpriteSource picture;
};

class GuildStatusComponent : public Component {
public:
    TYPE_ALIAS(GuildStatusComponent);
    SAVED(everActivated);
    bool everActivated = false;  // it has had its first workers
};

// All workers of one kind in a center. It sits on the room that houses them and lives for one visit of the player: the
// regular workers stay in the save, special ones come anew from their cards. Special ones count neither for the cap nor
// for the wages, and are never fired. A new kind derives from `GuildOf`, below.
class GuildController : public EntityController, public IScheduleHandler {
public:
    using Worker = Ref<BaseAgentController>;
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override { Deactivate(); }

    virtual ::AgentType AgentType() const = 0;
    virtual const ::StaffInfo& StaffInfo() const = 0;
    const BasicGuildSettings& Settings() const { return *settings; }
    const Ref<ScheduleController>& Schedule() const { return schedule; }  // or none
    ModuleController* Module() const override;                            // none for a guild without a room

    // A visit
    virtual Task<> Activate();  // creates the workers, at once or when the room is built
    bool IsActive() const { return isActive; }
    void StartAgentBrains();  // once the patients are there, too
    void Deactivate();

    // Workers
    const std::vector<Worker>& Staff() const { return staff; }  // special ones first
    ::Agents Agents() const override { return {staff.begin(), staff.end()}; }
    int CurrentTotal() const { return int(staff.size()); }
    int CurrentRegular() const;
    Worker Nearest(vec3 position) const;        // none in an empty guild
    Worker GetSpecialAgent(CardId card) const;  // none when he is not here

    // What the regular workers wear here. Special ones have clothes of their own.
    Ref<StaffSkinInstance> Look() const;

    // Hiring and firing
    int Cap() const { return std::max(StaffInfo().cap, CurrentRegular()); }  // nobody goes if it is lowered
    int HireCost() const;
    float Salary() const { return float(StaffInfo().salary); }
    float Expenses() const;  // all wages of an hour
    bool CanHire(bool forFree = false) const;
    Task<bool> Hire(bool forFree = false);  // false: nobody came, and nothing was paid
    bool IsHiring() const { return onTheirWay > 0; }
    bool CanFireSomeone() const { return isActive && WorkerToFire(); }
    Task<> RespawnSpecialWorker(Ref<ISpecialWorkerCard> card);
    bool Fire();  // somebody idle, or else who does what matters least; nobody who is on a trip

protected:
    virtual ::TypeAlias AgentAlias() const = 0;
    virtual bool HasRoom() const;                                   // it stands; until then nobody is there
    virtual void InnerActivate() {}                                 // before anybody is there
    virtual std::vector<PointInfo> InstantiationPoints() const;     // the `SpawnPoints` of the room
    virtual void OnWorkerCreated(BaseAgentController& worker) = 0;  // gets the guild's task sources
    virtual void OnWorkerHired(BaseAgentController& worker);        // came during the visit, and begins to work
    virtual void OnWorkerFired(BaseAgentController&) {}
    virtual Worker WorkerToFire() const;                                 // or none
    virtual bool ForbidFiring(const AgentTask&) const { return false; }  // nobody is fired out of this
    void Dismiss(Worker worker);                                         // he is gone at once

private:
    Task<> Begin(bool duringVisit);
    Task<> ChangeClothes();
    void Dress(BaseAgentController& worker) const;
    Task<> CreateAgents();
    Task<Worker> CreateStaff(Ref<::Entity> entity, std::optional<CardId> card = {});
    Task<> CreateRegular(Ref<::Entity> entity);
    Task<> Join(Ref<::Entity> entity, std::optional<CardId> card = {});
    Ref<::Entity> NewRegularWorker() const;
    Dimension& Home() const;  // regular workers are saved with their room
    void Release(BaseAgentController& worker);

    Ref<BasicGuildSettings> settings;
    Ref<GuildStatusComponent> status;
    Ref<ScheduleController> schedule;
    std::vector<Worker> staff;
    Ref<StaffSkinInstance> worn;
    std::vector<Ref<Template>> clothes;  // of that look: the same faces as in every other one
    int onTheirWay = 0;                  // hired, but not there yet
    bool isActive = false, isOver = false;
    Subscription untilRoomIsBuilt, lookChanges;
};

// On the game's broker.
struct GuildIsActiveMessage {
    Ref<GuildController> guild;
};
struct StaffHiredMessage {
    Ref<BaseAgentController> agent;
};
struct StaffFiredMessage {
    Ref<BaseAgentController> agent;
};

// The guild of one kind of worker. `Settings` is a component of its room and begins with a `staffInfo`.
//
//   class CooksGuild : public GuildOf<AgentType::Cook, CookController, CooksSettings> {
//   public:
//       TYPE_ALIAS(CooksGuild);
//   private:
//       void OnWorkerCreated(CookController& cook) override { cook.Brain()->AddTaskSource(stove); }
//   };
//
// The controller of the room makes it in `PrimeInitialization`: `GetOrCreateController<CooksGuild>(Entity())`.
template <::AgentType type, class T, class Settings_>
class GuildOf : public GuildController {
public:
    void SetEntity(const Ref<::Entity>& to) override {
        GuildController::SetEntity(to);
        numbers = to->GetComponent<Settings_>();
        if (!numbers)
            throw Error("{} houses no {}: its blueprint needs {}.", to->ToString(), type, TypeName<Settings_>());
    }
    ::AgentType AgentType() const final { return type; }
    const ::StaffInfo& StaffInfo() const final { return numbers->staffInfo; }
    const Settings_& Numbers() const { return *numbers; }
    auto Workers() const {  // `Staff` as what they are
        return Staff() | std::views::transform([](const Worker& one) -> T& { return static_cast<T&>(*one); });
    }

protected:
    virtual void OnWorkerCreated(T& worker) = 0;
    virtual void OnWorkerHired(T& worker) { GuildController::OnWorkerHired(worker); }
    virtual void OnWorkerFired(T&) {}

private:
    ::TypeAlias AgentAlias() const final { return T::ClassAlias; }
    void OnWorkerCreated(BaseAgentController& one) final { OnWorkerCreated(static_cast<T&>(one)); }
    void OnWorkerHired(BaseAgentController& one) final { OnWorkerHired(static_cast<T&>(one)); }
    void OnWorkerFired(BaseAgentController& one) final { OnWorkerFired(static_cast<T&>(one)); }
    Ref<Settings_> numbers;
};
