#pragma once
#include "core/ecs/entity_builder.h"

class GameState;

// Adds to a game from an older release what a later one brought, right after it was read. Named after that release.
class Patch : public Object {
public:
    int32_t patchVersion = 10002;  // saves of this version have it already
    FIELDS(patchVersion);
    virtual void PatchGameState(GameState& gameState) const = 0;
};

// All patches, in the order in which they run.
class PatchesConfig : public Asset {
public:
    std::vector<Ref<Patch>> patches;
    FIELDS(patches);
    void PatchGameState(GameState& gameState, int32_t saveVersion) const;
};

// Each brings a center that can't be reached yet.
class SobakiPatch : public Patch {
public:
    Ref<EntityBuilder> center3;
    MORE_FIELDS(Patch, center3);
    void PatchGameState(GameState& gameState) const override;
};
class MatreshkaPatch : public Patch {  // from here on a game knows how far the player got
public:
    Ref<EntityBuilder> center4;
    MORE_FIELDS(Patch, center4);
    void PatchGameState(GameState& gameState) const override;
};
class NapalmPatch : public Patch {
public:
    Ref<EntityBuilder> center5;
    MORE_FIELDS(Patch, center5);
    void PatchGameState(GameState& gameState) const override;
};
class CamelPatch : public Patch {
public:
    Ref<EntityBuilder> center6;
    MORE_FIELDS(Patch, center6);
    void PatchGameState(GameState& gameState) const override;
};
