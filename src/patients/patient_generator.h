#pragma once
#include "core/ecs/component.h"

// When trucks bring new patients, and how many. Minutes are those of the center's clock, unless said otherwise.
class PatientsGenerationSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(PatientsGenerationSettings);
    FIELDS(minInterval, maxInterval, freeBedsFactor, cap, spawnInterval, minMinutesToCure, maxMinutesToCure,
           truckNotificationBefore, addToArriveTimer);
    int minInterval = 300, maxInterval = 500;  // from one truck to the next, without the end
    float freeBedsFactor = 0.5f;               // as many as this part of the free beds come at least,
    int cap = 12;                              // and never more than this
    float spawnInterval = 0.6f;                // seconds until the next one gets off
    float minMinutesToCure = 24.5f, maxMinutesToCure = 26.5f;  // real ones, from the arrival in the cell
    int truckNotificationBefore = 60;                          // a truck is announced so early,
    int addToArriveTimer = 10;                                 // for so much later than it drives in
};
