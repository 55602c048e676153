/*
 * Races the start of a service against a timer of patience seconds; Survive reports its failures
 * and ends normally, but lets Cancelled through.
 */
#include "app/cycle/start_service.h"

#include "engine/base/log.h"
#include "engine/flow/loop.h"

static Task<> Survive(Task<> service) {
    try {
        co_await service;
    } catch (const Cancelled&) {
        throw;
    } catch (...) {
        ReportException("the start of a service");
    }
}

void StartService::PerformState() {
    work += After(patience, [this] {
        Log::Warning("{} has not started in {} seconds; the game goes on without it.", name, patience);
        Complete();
    });
    Await(Survive(start()));
}
