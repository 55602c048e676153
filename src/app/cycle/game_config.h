#pragma once
#include "core/ecs/dimension_name.h"
#include "core/ecs/entity_builder.h"
#include "core/library/object_database_reference.h"

struct EntityCreationInfo {
    Utilities::ObjectDatabaseReference<EntityBuilder> config;
    DimensionName dimensionName{};
    FIELDS(config, dimensionName);
};

// What a new game consists of, in the order in which it is made. Older games get what they lack when they are loaded.
class GameConfig : public Asset {
public:
    std::vector<EntityCreationInfo> entityCreationInfos;
    FIELDS(entityCreationInfos);
    void OnLoaded() override {
        if (entityCreationInfos.empty()) throw Error("A new game needs the blueprints that it is made of.");
    }
};

class AppConfig : public Asset {
public:
    std::string storeUrl;  // where newer versions are
    FIELDS(storeUrl);
};
