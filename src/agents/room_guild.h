#pragma once
#include "agents/brain.h"
#include "agents/guild_controller.h"
#include "agents/hang_around.h"

// A guild whose workers pass the time in their room while there is nothing to do.
template <::AgentType type, class T, class Settings>
class RoomGuildOf : public GuildOf<type, T, Settings> {
protected:
    void InnerActivate() override {
        hangAround = Make<HangAroundTaskSource>(*this->WorldObject()->template Get<HangAroundBehaviour>(), 2, 10);
    }
    void OnWorkerCreated(T& worker) override { worker.Brain()->AddTaskSource(hangAround); }

private:
    Ref<ITaskSource> hangAround;
};
