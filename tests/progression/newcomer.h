#pragma once
#include <map>

#include "app/game_test.h"
#include "progression/tutorial_type.h"

// A new player who reads everything once, does what he is told, and follows the contract. All by taps.
class Newcomer : public GameTest {
protected:
    explicit Newcomer(ivec2 window = {540, 960});

    void Pass(double seconds);                // he only watches
    void Act();                               // the next thing he would do
    bool PlaysUntil(const std::function<bool()>& happens, double minutes);
    void Signs();
    static bool Knows(AuxiliaryTutorialType lesson);
    std::string Diary() const;

    std::map<AuxiliaryTutorialType, double> took;  // seconds of each lesson
    double now = 0;                                // seconds he has played
    bool isTellingAll = false;                     // keeps a picture of each message
    bool TapIfThere(const char* thing);

private:
    void Read();
    void LookIntoRoom(const char* button);
    std::string diary, lastMessage;
    int messages = 0;
};
