#pragma once
#include "core/ecs/entity_builder.h"

class GameState;

// Changes in a game from an older release what a later one sees differently, right after it was read. Named after that
// release. What merely came later needs none: see GameConfig and `Dimension::ClaimEntity`.
class Patch : public Object {
public:
    int32_t patchVersion = 10002;  // saves of this version have it already
    FIELDS(patchVersion);
    virtual void PatchGameState(GameState& gameState) const = 0;

protected:
    static void ExpectCenter(const Ref<EntityBuilder>& blueprint);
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
    void OnRead() const { ExpectCenter(center3); }
    void PatchGameState(GameState& gameState) const override;
};
class MatreshkaPatch : public Patch {  // from here on a game knows how far the player got
public:
    Ref<EntityBuilder> center4;
    MORE_FIELDS(Patch, center4);
    void OnRead() const { ExpectCenter(center4); }
    void PatchGameState(GameState& gameState) const override;
};
class NapalmPatch : public Patch {
public:
    Ref<EntityBuilder> center5;
    MORE_FIELDS(Patch, center5);
    void OnRead() const { ExpectCenter(center5); }
    void PatchGameState(GameState& gameState) const override;
};
class CamelPatch : public Patch {
public:
    Ref<EntityBuilder> center6;
    MORE_FIELDS(Patch, center6);
    void OnRead() const { ExpectCenter(center6); }
    void PatchGameState(GameState& gameState) const override;
};

// Equipment is known by its place, and new pieces go to the end. In one room the last has to stay last.
class PeoplePatch : public Patch {
public:
    NameId room;
    int32_t newPieces = 0;  // before the last
    MORE_FIELDS(Patch, room, newPieces);
    void PatchGameState(GameState& gameState) const override;
};

// Who has played without lessons knows what those of his hospitals teach.
class LessonsPatch : public Patch {
public:
    void PatchGameState(GameState& gameState) const override;
};

// Between the levels of some equipment there are more now. Who had a higher one keeps what it gives.
class WholePatch : public Patch {
public:
    std::vector<NameId> rooms;
    std::vector<int32_t> newLevels;  // from the lowest up
    MORE_FIELDS(Patch, rooms, newLevels);
    void PatchGameState(GameState& gameState) const override;
};
