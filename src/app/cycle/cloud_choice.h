#pragma once
#include <functional>

#include "engine/base/object.h"
#include "engine/flow/task.h"

class IStackState;
class SaveMeta;
struct GameSummary;

// The same game may have been played elsewhere: this machine's copy goes on, or the one in the cloud. Where both may be
// wanted, the player says which.
class CloudChoice : public Object {
public:
    Ref<IStackState> Await();                     // the copy in the cloud, for some seconds
    bool CameInTime() const { return isInTime; }  // or there is none
    static void Continue(const Ref<SaveMeta>& preferred);
    static void CompareWithRunningGame();

private:
    Task<> AskCloud();
    bool hasAnswered = false, isInTime = false;
};
