#pragma once
class IEventParameters;

// How the game stands, at the head of most events: where the player is, and with how much. Nothing between games.
void AppendGameParameters(IEventParameters& parameters);
