#pragma once
#include "core/ecs/dimension_name.h"
#include "core/ecs/entity_builder.h"

struct EntityCreationInfo {
    Ref<EntityBuilder> config;
    DimensionName dimensionName{};
    FIELDS(config, dimensionName);
};

// What a new game consists of, in the order in which it is made.
class GameConfig : public Asset {
public:
    std::vector<EntityCreationInfo> entityCreationInfos;
    FIELDS(entityCreationInfos);
};

class AppConfig : public Asset {
public:
    std::string storeUrl;  // where newer versions are
    FIELDS(storeUrl);
};
