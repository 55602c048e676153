#pragma once

// How often a day the player comes, and for how many minutes. In between time passes as it does for a closed game.
struct Visits {
    int aDay = 0;  // none: he never leaves
    int minutes = 0;
};

// The game runs on, frame after frame, without waiting for the time they stand for. Each minute of play, or each visit,
// prints a line of how the hospital does, with tabs between.
void PlayUnseen(int minutes, const Visits& visits = {});
