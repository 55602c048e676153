/*
 * Holds a room's data as components of its entity: its state, its construction and the levels of
 * its equipment, which change in play, and the settings, which are only read. ModuleController
 * adds the state and the construction where they are missing, but refuses an entity without basic
 * and construction settings.
 */
#pragma once
#include "app/time/timer.h"
#include "core/ecs/component.h"
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/flow/observable.h"
#include "modules/facility.h"
#include "ui/sprite_loader.h"

// What rooms save,
class ModuleStateComponent : public Component {
public:
    TYPE_ALIAS(ModuleStateComponent);
    // LoadBinary has to read just what is written here, one ModuleState, or whatever follows in
    // the save is misread.
    void SaveBinary(BinaryWriter& writer) const override { writer.Write(moduleState.Value()); }
    void LoadBinary(BinaryReader& reader) override { moduleState = Known(reader.Read<ModuleState>()); }
    FIELDS();
    Reactive<ModuleState> moduleState;
};

class ConstructingComponent : public Component {
public:
    TYPE_ALIAS(ConstructingComponent);
    // The builders are not saved: a restarted construction begins with none.
    SAVED(IfExists(timer));
    Ref<ManagedTimer> timer;  // none while nothing is being built
    int buildersAmount = 0;   // at work now
};

// The level of each piece of equipment, by its place in the room.
class FacilitiesStatus : public Component {
public:
    TYPE_ALIAS(FacilitiesStatus);
    SAVED(facilityTiers);
    FIELDS(facilityTiers);
    std::vector<int32_t> facilityTiers;

    // Places beyond the list count as level 0: with {1, 3} saved, place 1 gives 3 and place 5
    // gives 0. So equipment may be added to a room that was saved with less.
    int Tier(size_t index) const { return index < facilityTiers.size() ? facilityTiers[index] : 0; }
    void SetTier(size_t index, int tier);
};

// and what their designers decide.
class BasicModuleSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(BasicModuleSettings);
    FIELDS(moduleType, moduleName, moduleDescription, moduleDetailedDescription, modulePicture, primaryStat,
           secondaryStat);
    ModuleType moduleType = ModuleType::Generic;  // of a room without a class of its own
    LocalizableText moduleName, moduleDescription, moduleDetailedDescription;
    SpriteSource modulePicture;
    Stat primaryStat{}, secondaryStat{};
};

class ConstructionSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ConstructionSettings);
    FIELDS(currency, constructionCost, useK2M2, constructionTimeSeconds, energyConsumption, waterConsumption,
           speedUpPerMinuteCost);
    Currency currency{};
    int constructionCost = 0;
    // Matters for prices in cash only; a price in gems is taken as it stands.
    bool useK2M2 = false;
    // SetEntity throws if this is negative.
    float constructionTimeSeconds = 0;
    int energyConsumption = 0, waterConsumption = 0;
    float speedUpPerMinuteCost = 2;  // gems
};

class FacilitiesSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(FacilitiesSettings);
    FIELDS(facilities);
    std::vector<FacilityInfo> facilities;
};
