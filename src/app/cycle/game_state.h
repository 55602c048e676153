#pragma once
#include "core/ecs/dimension.h"

// All that is saved of one game: its worlds of entities.
class GameState : public IBinarySerializable {
public:
    TYPE_ALIAS(GameState);
    GameState();
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    Ref<Dimension> Get(DimensionName name) const;  // none for those of the application

private:
    std::vector<Ref<Dimension>> dimensions;  // in the order of the save; the last one is not saved
};
