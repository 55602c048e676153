/*
 * Declares the call that registers the types of both events.
 */
#pragma once

void RegisterEventTypes();
