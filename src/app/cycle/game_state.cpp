#include "app/cycle/game_state.h"

#include <algorithm>

#include "app/saves/versions.h"
#include "world/center_type.h"

GameState::GameState() {
    dimensions.push_back(Make<Dimension>(DimensionName::General));
    for (const EnumMember& center : MembersOf(CenterType{}))
        dimensions.push_back(Make<Dimension>(DimensionName(center.value)));
    dimensions.push_back(Make<Dimension>(DimensionName::GameTemp));
}

void GameState::SaveBinary(BinaryWriter& writer) const {
    writer.Write(int32_t(dimensions.size() - 1));
    for (const Ref<Dimension>& dimension : dimensions)
        if (dimension->DimensionName() != DimensionName::GameTemp) writer.Write(dimension);
}

// Hospitals that came later stay empty.
void GameState::LoadBinary(BinaryReader& reader) {
    int32_t count = reader.context.version < ProjectVersion::Camel ? 8 : 9;
    if (reader.context.version >= ProjectVersion::Whole) reader.Read(count);
    for (int32_t i = 0; i < count; i++) {
        Ref<Dimension> read;
        reader.Read(read);
        auto place = std::ranges::find(dimensions, read->DimensionName(), &Dimension::DimensionName);
        if (place == dimensions.end())
            throw SerializationError("This game has no place for {}.", read->DimensionName());
        *place = read;
    }
}

Ref<Dimension> GameState::Get(DimensionName name) const {
    for (const Ref<Dimension>& dimension : dimensions)
        if (dimension->DimensionName() == name) return dimension;
    return nullptr;
}
