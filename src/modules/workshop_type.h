#pragma once
#include "core/ecs/component.h"
#include "engine/base/enum.h"

ENUM(WorkshopType, TrollFactory, Studio, AmmunitionFactory);

class WorkshopSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(WorkshopSettingsComponent);
    FIELDS(workshopType);
    ::WorkshopType workshopType{};
};
