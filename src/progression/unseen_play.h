#pragma once

// The game runs on, frame after frame, without waiting for the time they stand for. Each minute of play prints a line
// of how the hospital does, with tabs between.
void PlayUnseen(int minutes);
