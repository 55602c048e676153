#pragma once
#include "agents/brain.h"
#include "agents/guild_controller.h"
#include "agents/hang_around.h"
#include "agents/job_dispatcher.h"
#include "app/game.h"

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

// One whose workers also do what others ask for, until the player leaves.
template <::AgentType type, class T, class Settings, bool nearestFirst = false>
class JobGuildOf : public RoomGuildOf<type, T, Settings> {
public:
    void Request(IJob& job) { jobs->Request(job); }

protected:
    void InnerActivate() override {
        RoomGuildOf<type, T, Settings>::InnerActivate();
        untilUnload = Game::OnFirstUnload().Subscribe([this] { jobs->Close(); });
    }
    void OnWorkerCreated(T& worker) override {
        RoomGuildOf<type, T, Settings>::OnWorkerCreated(worker);
        worker.Brain()->AddTaskSource(jobs);
    }

private:
    Ref<JobDispatcher> jobs = Make<JobDispatcher>([this] { return this->Agents(); }, nearestFirst);
    Subscription untilUnload;
};
