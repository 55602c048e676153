#pragma once
#include <map>

#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "modules/facility_type.h"

class IFacility;
class Sprite;

// What equipment is called and how it is pictured.
struct FacilityViewEntry {
    Ref<Sprite> picture;
    LocalizableText title, description;
    LocalizableText another{"{facilities.another}"};  // instead, for the second and third in one room
    LocalizableText time{"{stat.time.go}"};           // what takes the time that it says
    FIELDS(picture, title, description, another, time);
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
    Ref<Sprite> PictureOf(const IFacility& piece) const;  // as it looks at its level
};
