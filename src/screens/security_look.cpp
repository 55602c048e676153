/*
 * Picks the sectors of the current center whose patients live under one given security level.
 */
#include "screens/security_look.h"

#include "app/game.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "world/center_controller.h"

std::vector<Ref<SectorController>> SectorsUnder(SecurityLevel level) {
    // A copy, so erasing leaves the center's own list alone.
    std::vector<Ref<SectorController>> sectors = Game::CurrentCenter->Sectors();
    std::erase_if(sectors, [level](const Ref<SectorController>& sector) {
        return sector->PatientsCommunity()->Settings().securityLevel != level;
    });
    return sectors;
}
