#pragma once

class CenterController;
class OfflineSettingsComponent;
class SectorController;

// What a center does while nobody looks, as it stands now. Before its factor.
namespace CenterByItself {
float SectorIncome(const CenterController& center, const SectorController& sector,
                   const OfflineSettingsComponent& settings);                                // cash an hour
float DailyCured(const SectorController& sector, const OfflineSettingsComponent& settings);  // patients
}  // namespace CenterByItself
