#pragma once
#include <string>

#include "engine/base/date.h"

// What we ask of the player's desktop besides a window.

DateTime MachineTime();  // by the machine's own clock, in UTC; the game takes its time from servers where it can
void TurnMachineClock(TimeSpan ahead);  // of the true time, as a player might; for tests
void LeaveMachineClock(DateTime at);    // from then on frames alone move it, the same way each time
double ProgramAge();                    // seconds since somebody started this program
bool AnyNetwork();                      // some connection besides the machine to itself
void PretendNetwork(bool isThere);      // for tests

// Shows a web page in the player's browser; only says so where nobody watches the game. False when it can't, and for
// whatever is no web address.
bool OpenAddress(const std::string& address);
// For what has to be said while the game can't draw. Waits until it was read, where there is a desktop.
void ShowMessageBox(const std::string& text);
bool CopyToClipboard(const std::string& text);
