#pragma once
#include <map>

#include "app/game_test.h"
#include "patients/discharge.h"
#include "progression/tutorial_type.h"
#include "world/center_controller.h"

// A new player who reads everything once, does what he is told, and follows the contract. All by taps.
class Newcomer : public GameTest {
protected:
    explicit Newcomer(ivec2 window = {540, 960});

    void Pass(double seconds);  // he only watches
    void Act();                 // the next thing he would do
    bool PlaysUntil(const std::function<bool()>& happens, double minutes);
    void Signs();

    // Starts a game of somebody who knows all lessons but this one, and does what makes it begin. False: it doesn't.
    bool ComesTo(AuxiliaryTutorialType lesson);
    std::vector<AuxiliaryTutorialType> Lessons();  // all that he can come to
    void KnowsAllBut(AuxiliaryTutorialType lesson, CenterType center);
    static bool Knows(AuxiliaryTutorialType lesson);
    std::string Diary() const;

    std::map<AuxiliaryTutorialType, double> took;  // seconds of each lesson
    double now = 0;                                // seconds he has played
    bool isTellingAll = false;                     // keeps a picture of each message
    bool TapIfThere(const char* thing);

private:
    struct Occasion {
        std::function<void()> happens;  // again and again until the lesson begins
        CenterType center = CenterType::Center1;
    };
    std::map<AuxiliaryTutorialType, Occasion> Occasions();
    void LooksIntoWard();
    void CuresSomebody();
    const Ref<CuredTaskSource> discharge = Make<CuredTaskSource>();

    void Read();
    void LookIntoRoom(const char* button);
    std::string diary, lastMessage;
    int messages = 0;
};
