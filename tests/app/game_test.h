#pragma once
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/time/network_time.h"
#include "app/whole_acts.h"
#include "engine/base/date.h"
#include "stage/stage.h"

// The whole program, from its start on, with a clock and services that a test can break.
class GameTest : public Stage {
protected:
    explicit GameTest(ivec2 window = {270, 480});
    ~GameTest() override;

    void Start();                   // a new process; the data folder stays
    bool EntersGame();              // false: it never does. Whoever comes back leaves the greeting at once,
    bool staysForGreeting = false;  // or else looks at it
    bool offersOpen = false;        // by themselves, as soon as one is in the game
    bool handsRest = false;         // on: what comes by itself waits for quiet hands
    bool isSeen = true;             // off: nothing is drawn, for long games
    static bool IsInGame();
    static void KnowAllLessons();  // so that none begins in a later hospital
    void LookIntoRoom();           // who is at work may be offered boxes
    void Quit();                   // by the question that the back key asks
    void SaveWith(int gems);       // the running game; the number tells it from others
    static int Gems();             // of the running game
    static std::filesystem::path SavePath(std::string_view name = "autosave");
    static std::string WithVersion(std::string_view save, char major, char minor);

    Ref<ServerTimeSettings> timeSettings = Make<ServerTimeSettings>();
    DateTime webTime = Date(2024, 1, 1, 12);  // what the time servers say; `DateTime{}`: they do not answer

private:
    Subscription greetings, offers;
    std::optional<WholeActs> wholeActs;
};
