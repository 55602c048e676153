#include "app/cycle/game_state.h"

#include "app/saves/versions.h"

GameState::GameState() {
    using enum DimensionName;
    for (DimensionName name : {General, Center1, Center2, Center3, Center4, Center5, Center6, Event1, Event2, GameTemp})
        dimensions.push_back(Make<Dimension>(name));
}

void GameState::SaveBinary(BinaryWriter& writer) const {
    for (const Ref<Dimension>& dimension : dimensions)
        if (dimension->DimensionName() != DimensionName::GameTemp) writer.Write(dimension);
}

void GameState::LoadBinary(BinaryReader& reader) {
    for (Ref<Dimension>& dimension : dimensions) {
        DimensionName name = dimension->DimensionName();
        bool isNewer = name == DimensionName::Center6 && reader.context.version < ProjectVersion::Camel;
        if (name == DimensionName::GameTemp || isNewer) continue;
        reader.Read(dimension);
        if (dimension->DimensionName() != name)
            throw SerializationError("Expected the dimension {} here, found {}.", name, dimension->DimensionName());
    }
}

Ref<Dimension> GameState::Get(DimensionName name) const {
    for (const Ref<Dimension>& dimension : dimensions)
        if (dimension->DimensionName() == name) return dimension;
    return nullptr;
}
