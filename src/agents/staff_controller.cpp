/*
 * Gathers the guilds of the current center and keeps totals of their staff, places and wages.
 * Activate must come first, since it fills the list that the other steps of a visit go through;
 * InitStaff then wakes the guilds, and StartStaffBrains sets the active ones going. The totals are
 * counted anew from zero on each message about staff or guilds, so they cannot drift.
 */
#include "agents/staff_controller.h"

#include <algorithm>

#include "app/game.h"
#include "collection/card_collection.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/shell.h"
#include "economy/money.h"
#include "engine/flow/task.h"
#include "world/center_controller.h"

void StaffController::Activate() {
    guilds.clear();
    Ref<Dimension> dimension = Shell::GetDimension(Game::CurrentCenter->BoundedDimension());
    for (const Ref<MainController>& resident : dimension->Bindings()->GetAllMainControllers())
        if (auto guild = GetExistingController<GuildController>(resident->Entity())) guilds.push_back(guild);
    // Sorted by type; guilds of equal type keep the order in which they were found.
    std::ranges::stable_sort(guilds, {}, [](const auto& guild) { return guild->AgentType(); });

    // Activating twice must not leave two sets of subscriptions.
    untilDeactivated.Clear();
    auto count = [this] { Count(); };
    untilDeactivated += Game::MessageBroker.Receive<GuildIsActiveMessage>().Subscribe(count);
    untilDeactivated += Game::MessageBroker.Receive<StaffHiredMessage>().Subscribe(count);
    untilDeactivated += Game::MessageBroker.Receive<StaffFiredMessage>().Subscribe(count);
    // This card also triggers a recount, though no worker comes or goes.
    untilDeactivated += Game::Cards->GetCard(CardId::TemperedWorkers)->OnChanged().Subscribe(count);
}

void StaffController::Deactivate() {
    untilDeactivated.Clear();
    guilds.clear();
}

void StaffController::Count() {
    int cap = 0, staff = 0;
    float expenses = 0;
    for (const Ref<GuildController>& guild : ActiveGuilds()) {
        cap += guild->Cap();
        staff += guild->CurrentRegular();
        expenses += guild->Expenses();
    }
    totalCap = cap;
    totalStaff = staff;
    // Converted once, after adding up, not guild by guild.
    wages = Cents(expenses);
}

// ---- a visit

Task<> StaffController::InitStaff() {
    std::vector<Task<>> activating;
    for (const Ref<GuildController>& guild : guilds) activating.push_back(guild->Activate());
    // The guilds activate side by side, and this ends when all of them are done.
    co_await All(std::move(activating));
}

void StaffController::StartStaffBrains() {
    for (const Ref<GuildController>& guild : ActiveGuilds()) guild->StartAgentBrains();
}

void StaffController::DeactivateStaff() {
    // Goes through all guilds, active or not. Call it before Deactivate, which empties the list.
    for (const Ref<GuildController>& guild : guilds) guild->Deactivate();
}

// ---- guilds

std::vector<Ref<GuildController>> StaffController::ActiveGuilds() const {
    std::vector<Ref<GuildController>> active;
    std::ranges::copy_if(guilds, std::back_inserter(active), [](const auto& guild) { return guild->IsActive(); });
    return active;
}

Ref<GuildController> StaffController::GetGuild(AgentType type) const {
    // Types below Orderly are a caller's mistake and throw; a valid type without a guild here
    // gives null.
    if (type < AgentType::Orderly) throw Error("Nobody is hired as a {}.", type);
    for (const Ref<GuildController>& guild : guilds)
        if (guild->AgentType() == type) return guild;
    return nullptr;
}
