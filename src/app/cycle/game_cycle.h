#pragma once
#include "app/cycle/load_failures.h"
#include "app/saves/game_saver.h"
#include "core/state_machines/sequence_ssm.h"
#include "engine/flow/observable.h"

class CloudChoice;
class SaveMeta;
enum class CenterType : int;
enum class SessionState : int;

ENUM(GameCycleState, None, SessionClosed, SessionActive);

// Continues, loads and begins games, moves the player between centers, and ends the program. Each of these is one
// sequence, and one runs at a time: what is asked for meanwhile is dropped.
class GameCycleController : public Object {
public:
    GameCycleController();
    GameCycleState State() const { return state; }
    Observable<>& OnSessionStart() { return onSessionStart; }      // the player sees a game
    Observable<>& OnSessionClosed() { return onSessionClosed; }    // it still lives, and is taken apart now
    Observable<>& OnNewGameStarted() { return onNewGameStarted; }  // or could not be
    ::GameSaver& GameSaver() { return gameSaver; }

    void Continue(bool resetLoading = false);            // the preferred save, or a new game without one
    void HotLoadGame(Ref<SaveMeta> save);                // and what comes after it when it can't be loaded
    void NewGame(bool tutorialMode = BeginWithLessons);  // with lessons, or as if they were over
    static inline bool BeginWithLessons = true;          // unless developers say otherwise
    bool CanSwitchToCenter(bool force = false) const;    // forced: also out of an outbreak
    void SwitchToCenter(CenterType to, bool force = false);

    // Saves, closes the game and ends the program; at once while there is nothing to save. When it can't be saved the
    // player is asked first.
    void QuitGame();
    static DateTime PlayerWasHere();  // now, or when he left, until what ran then is over
    void DontLoadOnFocus();           // an ad or a purchase is about to take the focus

private:
    bool Run(SequenceSSM::States steps, SequenceSSM::Callback whenOver,
             std::source_location place = std::source_location::current());
    bool IsRunning() const { return sequence && !sequence->IsFinished(); }
    bool IsInGame() const;
    Ref<IStackState> Become(GameCycleState to);
    Ref<IStackState> Close();
    static Ref<IStackState> Open(Ref<IStackState> fill, bool tutorialMode = false, SequenceSSM::States begin = {});
    Ref<IStackState> Enter(std::optional<int> firstView);

    void OnLoaded(const SequenceSSM& load, const Ref<SaveMeta>& save);
    void OnNewGame(const SequenceSSM& newGame);

    Task<> AskCloudAgain();
    void OnFocus(bool focused);
    Task<> LoadOnceOver(double leftAt);  // the running sequence, if one does

    GameCycleState state = GameCycleState::SessionClosed;
    Subject<> onSessionStart, onSessionClosed, onNewGameStarted;
    ::GameSaver gameSaver;
    LoadFailures failures;
    Ref<CloudChoice> cloud;
    Ref<SequenceSSM> sequence;
    Subscriptions subscriptions;
    bool isQuitting = false;

    std::optional<double> lostFocusInGame, awaySince;  // in real seconds since the start
    double overlayClaimTime = -1e9;                    // the same
    bool lostFocusToOverlay = false;
};
