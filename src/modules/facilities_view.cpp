#include "modules/facilities_view.h"

#include "engine/base/error.h"

void FacilitiesViewConfig::OnLoaded() {
    for (const auto& [name, entry] : entries) {
        std::optional<FacilityType> type = FromName<FacilityType>(name);
        if (!type) throw Error("FacilitiesViewConfig: there is no equipment '{}'.", name);
        byType[*type] = entry;
    }
}

const FacilityViewEntry& FacilitiesViewConfig::Of(FacilityType type) const {
    auto found = byType.find(type);
    return found != byType.end() ? found->second : placeHolder;
}
