#pragma once
#include "app/time/time_values.h"
#include "collection/card.h"
#include "collection/chest_config.h"
#include "economy/chain_of_offers.h"
#include "economy/managers.h"
#include "engine/content/content.h"

// For developers: brings the game into a situation once it runs. `./play --preset Name`
class PresetActionConfig : public Object {
public:
    virtual void Apply() = 0;
};

class LaunchPreset : public Asset {
public:
    std::vector<Ref<PresetActionConfig>> actions;
    FIELDS(actions);
    static Task<> ApplyOnceInGame(const std::string& name);  // an unknown one throws at once
};

// Moves there; every center up to it can be reached. 11 and 12 are those of events, which begin whatever day it is.
class LoadCenter : public PresetActionConfig {
public:
    int number = 1;
    FIELDS(number);
    void Apply() override;
};

class SetGems : public PresetActionConfig {
public:
    int amount = 0;
    FIELDS(amount);
    void Apply() override;
};

class AddCash : public PresetActionConfig {
public:
    float amount = 0;
    FIELDS(amount);
    void Apply() override;
};

// Brings cards to these levels.
struct CharacterInfo {
    Ref<CardConfig> config;
    int level = 1;
    FIELDS(config, level);
};
class SetCharacters : public PresetActionConfig {
public:
    std::vector<CharacterInfo> characters;
    FIELDS(characters);
    void Apply() override;
};

// Engages these, as if they had been bought.
class HireManagers : public PresetActionConfig {
public:
    std::vector<IdleManagerType> idle;
    std::vector<FinancialManagerType> financial;
    FIELDS(idle, financial);
    void Apply() override;
};

// As if it had been bought.
class UnlockPremium : public PresetActionConfig {
public:
    void Apply() override;
};

// Begins that chain of boxes anew, in place of one that runs.
class BeginChain : public PresetActionConfig {
public:
    Ref<ChainOfOffersConfig> chain;
    FIELDS(chain);
    void Apply() override;
};

// Begins these live offers, whatever their conditions say.
class BeginOffers : public PresetActionConfig {
public:
    std::vector<std::string> offers;
    FIELDS(offers);
    void Apply() override;
};

class ResetCards : public PresetActionConfig {
public:
    void Apply() override;
};

class OpenChests : public PresetActionConfig {
public:
    std::vector<ChestType> chests;
    FIELDS(chests);
    void Apply() override;
};

// Moves the game's clock on to the next such day and time.
class SetCustomTime : public PresetActionConfig {
public:
    DayOfWeek targetDay{};
    IntradayTime targetTime;
    FIELDS(targetDay, targetTime);
    TimeSpan ShiftFrom(DateTime now) const;
    void Apply() override;
};
