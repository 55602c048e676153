#pragma once
#include <functional>

#include "core/state_machines/states.h"
#include "progression/tutorial_type.h"

class Dimension;
class Entity;

// What the lessons have opened to the player so far. Without a game nothing is completed.
namespace TutorialHelper {
bool IsTutorialCompleted(AuxiliaryTutorialType type);
bool IsTutorialRunning(AuxiliaryTutorialType type);
bool IsTutorialCompletedOrRunning(AuxiliaryTutorialType type);

// One holds the player's hand. One that only waits, for its turn or for a tap, keeps him neither from the store nor
// from buying.
bool IsLessonSeen();

bool IsWelcomeTutorialFinished();
bool IsPatronUnlocked();
bool IsCollectorUnlocked();  // the cards
bool IsPeriodicQuestsUnlocked();
bool IsSpecialPatientsGenerationUnlocked();
bool IsOutbreakUnlocked();
bool IsEvent_1RelocationPanelUnlocked();
bool IsEventsStuffUnlocked();

// Each speaks once; never for what was completed before.
Observable<> OnTutorialCompleted(AuxiliaryTutorialType type);
Observable<> OnWelcomeTutorialFinished();
Observable<> OnPatronUnlocked();
Observable<> OnFirstCenterTutorialCompleted(AuxiliaryTutorialType type);  // at once, if it is or the player is beyond
Observable<> OnEventsStuffUnlocked();                                     // the same

// The one-shot lessons of a center.
std::vector<AuxiliaryTutorialType> LessonsOf(const Entity& center);

// For games without these lessons. Nobody is told.
void MarkOneShotTutorialAsCompleted(Dimension& dimension, const std::vector<AuxiliaryTutorialType>& types);
void MarkNewGameTutorialsAsCompleted(Dimension& dimension);
}  // namespace TutorialHelper

// A game that begins without lessons knows them all.
class ResolveNewGameTutorials : public InstantState {
public:
    explicit ResolveNewGameTutorials(bool isTutorialMode) : isTutorialMode(isTutorialMode) {}
    void Enter(SequenceSSM& machine) override;

private:
    bool isTutorialMode;
};
