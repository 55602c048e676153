#pragma once
#include <map>

#include "app/localization/localizable_text.h"
#include "engine/content/content.h"
#include "modules/facility_type.h"

class Sprite;

// What equipment is called and how it is pictured.
struct FacilityViewEntry {
    Ref<Sprite> picture;
    LocalizableText title, description;
    LocalizableText another{"{facilities.another}"};  // instead, for the second and third in one room
    FIELDS(picture, title, description, another);
};

class FacilitiesViewConfig : public Asset {
public:
    std::map<FacilityType, FacilityViewEntry> entries;
    FacilityViewEntry placeHolder;  // for those without an entry
    FIELDS(entries, placeHolder);
    const FacilityViewEntry& Of(FacilityType type) const {
        auto found = entries.find(type);
        return found != entries.end() ? found->second : placeHolder;
    }
};
