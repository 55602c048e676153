#pragma once
#include "engine/scene/singleton.h"
#include "ui/ui_manager.h"

// Lets people play. What sells something or asks for it comes when the player has had some time in the game, was left
// alone since the last one, and has his hands free. A screen is of that kind by `wants` in Interface.json: then it
// waits for this by itself, unless he taps for it. What is no screen asks here. Gifts and results only wait for his
// hands.
class Calm : public SingletonBehaviour<Calm>, public IPatience {
public:
    float firstMinutes = 20;   // of a new player: nothing at all
    float minutesOfPlay = 3;   // after a greeting, or a look at something else than the game
    float minutesBetween = 5;  // of play, too
    float minutesAfterLesson = 2;
    float secondsOfRest = 1.5;  // since the last touch
    float restBeforeOffer = 3;  // the same for what wants something: a lesson must not wait for ever
    FIELDS(firstMinutes, minutesOfPlay, minutesBetween, minutesAfterLesson, secondsOfRest, restBeforeOffer);

    bool IsTime() const;                 // for something that comes in a moment
    bool AreHandsFree() const override;  // the player neither touches anything, nor is he in a room
    bool MayAsk() const override { return IsTime() && AreHandsFree() && sinceTouch >= restBeforeOffer; }
    void HasAsked() { LeaveAlone(minutesBetween), sinceAsked = 0; }
    float SecondsSinceAsked() const { return sinceAsked; }  // or told him something

private:
    void OnAwake() override;
    void OnUpdate(float) override;
    void LeaveAlone(float minutes);
    float secondsLeft = 0, sinceTouch = 0, sinceAsked = 1e9f;
    bool isTouched = false, wasInGame = false;
};
