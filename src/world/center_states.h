#pragma once
#include "core/ecs/dimension.h"
#include "core/state_machines/states.h"
#include "world/center_type.h"

// The steps with which the game cycle brings a center into play and takes it out again.

class ResetCenterStatuses : public InstantState {  // of a new game: only the first can be reached
    void Enter(SequenceSSM& machine) override;
};

// Until all that the center needs is on this machine. Without a network the player may try again as often as needed.
class DownloadCenterAssetsState : public InterruptibleState {
public:
    explicit DownloadCenterAssetsState(CenterType centerType) : centerType(centerType) {}

private:
    void PerformState() override;
    void InterruptAndComplete() override { Cancel(); }  // what is not here can't be loaded
    void CompleteOnStart() override { Cancel(); }
    Task<bool> Download();
    Task<> DownloadOrAsk();
    CenterType centerType;
};

// Loads its scene and makes it the current one.
class LoadCenterState : public InterruptibleState {
public:
    explicit LoadCenterState(CenterType centerType) : centerType(centerType) {}

private:
    void PerformState() override;
    Task<> Load();
    CenterType centerType;
};

class LoadLastCenterState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};

// Wakes everything in it, and its clock last.
class PrepareCurrentCenterState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class ActivateMechanicsState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class StartCenterTime : public InstantState {
    void Enter(SequenceSSM& machine) override;
};

// After a move: hands the game back to the player, who is greeted where he has been before.
class ProceedSwitchingToCenter : public InstantState {
public:
    explicit ProceedSwitchingToCenter(bool isFirstLoad) : isFirstLoad(isFirstLoad) {}
    void Enter(SequenceSSM& machine) override;

private:
    bool isFirstLoad;
};

// Its rooms stay in the save.
class UnloadCurrentCenterState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class PreUnloadCenterState : public InstantState {  // the rooms let go of whoever is in them
public:
    explicit PreUnloadCenterState(Ref<Dimension> dimension) : dimension(std::move(dimension)) {}
    void Enter(SequenceSSM& machine) override;

private:
    Ref<Dimension> dimension;
};
