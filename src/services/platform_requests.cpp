/*
 * Holds the answering objects behind the update, review and online service requests, one for each,
 * and returns their answers.
 */
#include "services/platform_requests.h"

#include "engine/base/error.h"
#include "engine/flow/task.h"
#include "services/firebase.h"

namespace {
Answering updates{.works = false};  // the desktop's packages bring new versions
Answering reviews{.works = false};  // those are written on the page of the store
Answering onlineServices;
}  // namespace

Task<bool> UpdateManager::RequestUpdate() { co_return co_await updates.Answer(); }
Answering& UpdateManager::Service() { return updates; }

Task<bool> ReviewManager::RequestReview() { co_return co_await reviews.Answer(); }
Answering& ReviewManager::Service() { return reviews; }

Task<bool> OnlineServicesManager::Initialize() {
    bool works = co_await onlineServices.Answer();
    // The failure is reported and the caller still gets false. HandleException drops the report
    // while Firebase isn't initialized, so Firebase has to come first for it to be seen.
    if (!works)
        FirebaseManager::HandleException(std::make_exception_ptr(Error("The online services did not answer.")),
                                         "не удалось инициализировать Online Services");
    co_return works;
}
Answering& OnlineServicesManager::Service() { return onlineServices; }
