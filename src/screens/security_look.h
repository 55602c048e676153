#pragma once
#include <map>

#include "agents/security_level.h"
#include "core/library/services_registry.h"
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/draw/sprite.h"

class SectorController;

// How a level of security is shown everywhere.
struct SecurityLook {
    LocalizableText title;  // "Top security"
    Ref<Sprite> picture;
    Color plate = White;  // behind the picture
    FIELDS(title, picture, plate);
};
class SecurityUiConfig : public Asset {
public:
    std::map<SecurityLevel, SecurityLook> levels;
    FIELDS(levels);
    static const SecurityLook& Of(SecurityLevel level) {
        return Utilities::ServicesRegistry::Get<SecurityUiConfig>()->levels.at(level);
    }
};

// The sectors of the current center under this level: large ones have several.
std::vector<Ref<SectorController>> SectorsUnder(SecurityLevel level);
