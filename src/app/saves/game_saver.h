#pragma once
#include "core/state_machines/states.h"
#include "engine/base/date.h"
#include "engine/flow/subscription.h"
#include "ui/element_handlers.h"

// On the game's broker, right before each save.
struct BeforeSaveMessage {
    DateTime currentTime;
};

ENUM(SaveResult, Written, NotNow, Failed);

// A sale or a claim, whole: price, goods and the mark that they were taken reach the disk together, or none of them.
//     OneAct sale;  // saves that others ask for wait from here on
//     if (!Game::GemsController->TrySpendGems(cost)) return;
//     Game::Chests->OpenTheChest(type, false);
//     if (sale.End() == SaveResult::Written) Confirm();  // who needs no answer leaves this out: it ends by itself
// Within one frame, so never over a `co_await`. One may lie in another: the outermost writes.
class OneAct {
public:
    OneAct() { open++; }
    ~OneAct() { End(); }
    OneAct(const OneAct&) = delete;
    OneAct& operator=(const OneAct&) = delete;

    SaveResult End();  // writes the game; `NotNow` inside another act, or when it has ended before
    void Drop();       // nothing has happened, so nothing is written
    static bool IsOpen() { return open > 0; }

private:
    static inline int open = 0;
    bool hasEnded = false;
};

// Writes the running game every 15.37 seconds, and whenever somebody has changed what is worth keeping.
class GameSaver {
public:
    void EnablePeriodicalSaves();
    void DisablePeriodicalSaves() { sub.End(); }
    bool ShouldSave() const;  // there is a game, and nobody forbids it

    // The last call counts, however often the other was made.
    void ForbidSave() { isSaveForbidden = true; }
    void AllowSave() { isSaveForbidden = false; }
    void ForbidSaveDuring(Weak<SequenceSSM> lesson) { untilEndOf = std::move(lesson); }  // none: no longer

    // `Written`: from now on a kill can't lose it. `NotNow`: there is no game, a lesson or a journey forbids it, or an
    // act isn't whole yet and writes soon. The first failure is reported, and shown until the player has answered; the
    // game and the old file stay.
    // Who is leaving waits for the disk, too, and hears of a failure from the caller.
    SaveResult TryCreateAutoSave(bool createCloudSave, bool isLeaving = false);
    bool HasFailed() const { return hasFailed; }

private:
    void TellOfFailure();
    bool isSaveForbidden = false, hasFailed = false, isFailureKnown = false;
    Weak<SequenceSSM> untilEndOf;
    Subscription sub;
};

class ForbidSave : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class AllowSave : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
// The same for designers: no save is made until a later step of the lesson allows it, or the lesson ends.
class ForbidSaveStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
class AllowSaveStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Saves soon after its element was closed.
class SaveGameHideHandler : public ElementHideHandler {
public:
    bool saveToCloud = true;
    MORE_FIELDS(ElementHideHandler, saveToCloud);
    void OnHide(UIElement&, TransitionMode) override;
};
